#include "practice/social/SmallTalk.h"

#include <algorithm>
#include <array>

#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Chat.h"
#include "practice/social/Friends.h"

namespace practice {

namespace {

constexpr int SecondsBetweenRemarks = 35;
constexpr int SecondsBetweenCalls = 90;
/// Residents ask for friendship until a role has so many friends and applicants.
constexpr std::size_t EnoughCompany = 12;

constexpr std::array Remarks = {
    "有没有人一起下组队副本？就差一个了",
    "刚在竞技场连输三场/13/",
    "三星通关之后能扫荡，我今天才知道/16/",
    "石伯今天又在念叨他年轻时候的事/09/",
    "背包又满了，东西全寄到信箱里了",
    "强化到一半金币没了，谁懂/14/",
    "好友之间记得互相拜访，白给的体力/04/",
    "白狐坡的叶子红了，真好看/03/",
    "迷宫到底有多少层啊/18/",
    "出橙装了！/08//08/",
    "首领抬手的时候别贪刀，先闪开",
    "体力用光了，喝茶去/23/",
    "有公会收人吗？每天都在/26/",
    "今天的日常做完了，收工/02/",
    "被挑到半空就再没落过地/21/",
    "新来的别急着赶路，先把技能升一升",
    "世界首领那一下，我连人带马飞出去了/06/",
};

struct Retort {
    const char* heard;
    const char* said;
};
constexpr std::array<Retort, 8> Retorts{{
    {"你好", "你好呀，少侠/01/"},
    {"在吗", "在呢，刚打完一场。"},
    {"好友", "好啊，你在好友里查我的名字就行/04/"},
    {"组队", "去组队副本开个房间，马上有人来/26/"},
    {"公会", "找个公会吧，人多热闹。"},
    {"体力", "体力一分钟回一点，拜访好友也有。"},
    {"谢", "客气什么/03/"},
    {"再见", "后会有期/25/"},
}};
constexpr std::array Murmurs = {"哈哈，说得是/02/", "此话怎讲？/18/", "等我打完这一场再细说。",
                                "我也这么觉得。", "改天请你喝茶/01/"};

}  // namespace

SmallTalk::SmallTalk(Server& server) : mServer(server) {
    mChance.seed(server.chance().whole(0, INT32_MAX));
}

void SmallTalk::answer(std::int64_t resident, std::int64_t roleId, const std::string& words) {
    constexpr double Seconds = 2;
    const auto apt = std::ranges::find_if(
        Retorts, [&](const Retort& retort) { return words.find(retort.heard) != words.npos; });
    const char* said = apt != Retorts.end() ? apt->said : Murmurs[mAnswers++ % Murmurs.size()];
    mServer.later(Seconds,
                  [this, resident, roleId, said] { whisper(mServer, resident, roleId, said); });
}

void SmallTalk::keepCompany(Role& role) {
    if (isDue(mNextRemark, SecondsBetweenRemarks))
        sayInWorld(mServer, somebody(), Remarks[mRemarks++ % Remarks.size()]);
    if (isDue(mNextCalls[role.id], SecondsBetweenCalls)) callOn(role);
}

bool SmallTalk::isDue(double& due, int seconds) {
    if (mServer.seconds() < due) return false;
    const bool wasSet = due > 0;
    due = mServer.seconds() + static_cast<double>(mChance.whole(seconds / 2, seconds * 3 / 2));
    return wasSet;
}

std::int64_t SmallTalk::somebody() {
    const std::int64_t id = Residents::all()[mChance.whole(0, Residents::Count - 1)];
    return id == Residents::Away ? somebody() : id;
}

/// A friend looks in, and a stranger may ask to become one.
void SmallTalk::callOn(Role& role) {
    std::vector<std::int64_t> friends = friendsOf(role);
    const std::size_t waiting = applicantsOf(role).size();
    if (waiting < 2 && friends.size() + waiting < EnoughCompany)
        askForFriendship(mServer, somebody(), role.id);
    std::erase_if(friends, [](auto id) { return !Residents::has(id) || id == Residents::Away; });
    if (!friends.empty())
        payVisit(mServer, friends[mChance.whole(0, std::ssize(friends) - 1)], role.id);
}

void addSmallTalk(Features& features) {
    features.everySecond([](Role& role) {
        Server& server = role.server();
        if (server.settings().smallTalk) server.shared<SmallTalk>().keepCompany(role);
    });
}

}  // namespace practice

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <map>

#include "bench/Visit.h"
#include "engine/armature/ArmatureCache.h"
#include "engine/base/Background.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "engine/data/Json.h"
#include "engine/play/Seen.h"
#include "engine/widget/ListView.h"
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/social/Mail.h"
#include "src/state/social/CacheFriend.h"
#include "src/ui/arena/ArenaSettlement.h"
#include "src/ui/stack/UIBase.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/story/PlotCartoon.h"
#include "src/ui/story/PlotDialogue.h"
#include "src/world/arena/PVPMgr.h"
#include "tests/support/HeldHttp.h"

// How long each screen takes from being opened to its first picture with the server's answers in
// it: the first time, and again while its pictures are held. The town behind it is hidden.
// Figures that load in the background come later than that first picture: for a screen that has
// such, it also says when the last one is there, and what the worst frame until then costs.
//
// Then the same for the longest lists, and what a frame costs while they roll or chat pours in.
// It fails when a screen does not show, but not when one is slow: it only says so at the end.

using namespace engine;
using namespace game;

namespace {

constexpr double MostAtFirst = 100;
constexpr double MostAgain = 25;

/// What follows a screen's first picture.
struct LateFigures {
    double wait = 0;
    double worstFrame = 0;
};

struct Opening {
    std::string type;
    double first = 0;
    double again = 0;
    LateFigures late;
};

/// For screens that would be empty, or close at once, when they are told nothing.
const std::map<std::string, std::string> Arguments = {
    {"ActiveItem", "7"},
    {"RewardItem", "1"},
    {"UIBagEquip", R"({"itemID": 15090002})"},
    {"UIBagItem", R"({"itemID": 14020401})"},
    {"UIChestShow", R"({"package": 14110101, "items": {"14020401": 5, "15090002": 1}})"},
    {"UIFindNpc", R"({"taskId": 16000019, "npcId": 11000104})"},
    {"UILabyrinthTime", R"({"scene_id": 18025007})"},
    {"UILabyrinthWin", R"({"maze_lev": 5, "point": [190, 100, 60], "reward": [[14020402, 3]]})"},
    {"UILoginListSeat", "3"},
    {"UINpcDialogue", R"({"npc_id": 11000002, "functionType": 1, "text": "看看货"})"},
    {"UIShop", R"({"shop_id": 1, "npc_id": 11000002})"},
    {"UISkillInfo", "[20110100]"},
    {"UISkillQuickSet", "[10053201, 1]"},
    {"UISkillTip", "10050405"},
    {"UITaskNpcDialogue", "16000001"},
    {"UIWearEquipTips", R"({"15090002": {"bag_index": 1, "add_fighting": 120}})"}};

/// The screens that the game does not open by their type.
const std::map<std::string, void (*)()> OtherWays = {
    {"ArenaSettlement",
     [] {
         the<UIMgr>().open<UIBase>("")->add(make<ArenaSettlement>(ArenaResult{true, 100, 5200}));
     }},
    {"PlotCartoon", [] { the<UIMgr>().open<PlotCartoon>(std::vector<std::string>{"cliff"}); }},
    {"PlotDialogue",
     [] { the<UIMgr>().open<PlotDialogue>()->ask("11000002", "山路难行，少侠留步。"); }},
    {"UIConfirm", [] { the<UIMgr>().openConfirm("提示", {.textContent = "真的要离开吗？"}); }},
    {"UILoading", [] {
         // Or it would draw another picture for the second time.
         the<Random>().seed(1);
         the<UIMgr>().openLoading();
     }}};

void open(const std::string& type) {
    if (OtherWays.contains(type)) return OtherWays.at(type)();
    the<UIMgr>().openByType(type,
                            Arguments.contains(type) ? *readJson(Arguments.at(type)) : Value());
}

double millisecondsOf(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
        .count();
}

double millisecondsToOpen(Visit& visit, const std::string& type) {
    const double taken = millisecondsOf([&] {
        open(type);
        visit.settle();
        visit.frame();
    });
    const auto shown = allShown();
    check(std::ranges::find(shown, type, &Node::className) != shown.end(), "it does not show");
    return taken;
}

LateFigures awaitFigures(Visit& visit) {
    LateFigures late;
    while (the<ArmatureCache>().isLoading()) {
        late.wait += millisecondsOf([] { the<Background>().finish(); });
        const double frame = millisecondsOf([&] { visit.frame(); });
        late.wait += frame;
        late.worstFrame = std::max(late.worstFrame, frame);
    }
    return late;
}

/// False when it did not open.
bool measureOpening(Visit& visit, const std::string& type, std::vector<Opening>& openings) {
    auto& screens = the<UIMgr>();
    const bool hasOpened = the<ErrorTrap>().run("opening", [&] {
        const double first = millisecondsToOpen(visit, type);
        const LateFigures late = awaitFigures(visit);
        if (UIBase* top = screens.getTopUI()) top->setVisible(false);
        screens.removeConfirm();
        screens.removeLoading();
        // A picture like the last one would not be drawn at all.
        visit.frame();
        openings.push_back({type, first, millisecondsToOpen(visit, type), late});
        awaitFigures(visit);
    });
    if (!hasOpened) std::printf("%s did not open\n", type.c_str());
    screens.closeAll();
    screens.removeAll();
    visit.frame();
    return hasOpened;
}

void printOpenings(std::vector<Opening> openings) {
    std::ranges::sort(openings, std::greater(), &Opening::first);
    std::printf("\n%-28s %10s %10s %12s %10s\n", "screen", "first, ms", "again, ms", "figures, ms",
                "worst, ms");
    std::string slow;
    for (const auto& [type, first, again, late] : openings) {
        std::printf("%-28s %10.1f %10.1f", type.c_str(), first, again);
        if (late.wait > 0) std::printf(" %12.1f %10.1f", first + late.wait, late.worstFrame);
        std::puts("");
        if (first > MostAtFirst || again > MostAgain) slow += " " + type;
    }
    const Opening& first = openings.front();
    const Opening again = std::ranges::max(openings, {}, &Opening::again);
    std::printf(
        "\nSlowest of %zu screens: at first %s, %.0f of %.0f ms; again %s, %.0f of %.0f ms. "
        "Over:%s.\n",
        openings.size(), first.type.c_str(), first.first, MostAtFirst, again.type.c_str(),
        again.again, MostAgain, slow.empty() ? " none" : slow.c_str());
}

// Long lists

Value chatLine(int number) {
    return Value::table({{"name", "青禾"},
                         {"vip", 6},
                         {"player_id", 1001},
                         {"message", "今晚迷宫门口集合，带足干粮/07/" + std::to_string(number)}});
}

void makeListsLong(Visit& visit) {
    constexpr int Letter = 11;
    auto& guilds = visit.server->shared<practice::Guilds>();
    for (int i = 0; i < 100; ++i) {
        const std::int64_t resident = practice::Residents::all()[i];
        guilds.found("问剑阁" + std::to_string(i), resident);
        the<CacheFriend>().addFriend({resident, "过客" + std::to_string(i), 30, 1, 12000});
        visit.push(protocolno::CHAT_WORLD_PUBLISH, chatLine(i));
    }
    for (int i = 0; i < 250; ++i) {
        practice::sendMail(visit.role(), Letter, {{game::GuildToken, 1}}, {}, {i});
        visit.settle();
    }
}

/// `move` is what happens to the list of that screen before each frame.
void measureList(Visit& visit, const char* title, const char* type, const char* listName,
                 const std::function<void(ListView&, int frame)>& move) {
    constexpr int Frames = 80;
    const double opening = millisecondsToOpen(visit, type);
    ListView& list = *partOf<ListView>(the<UIMgr>().getTopUI(), listName);
    check(list.innerSize().height > 2 * list.contentSize().height, "the list has opened short");
    double all = 0;
    double worst = 0;
    for (int frame = 1; frame <= Frames; ++frame) {
        const double taken = millisecondsOf([&] {
            move(list, frame);
            visit.frame();
        });
        all += taken;
        worst = std::max(worst, taken);
    }
    std::printf("%-28s %10.1f %10.1f %10.1f\n", title, opening, all / Frames, worst);
    the<UIMgr>().closeAll();
    visit.frame();
}

void measureLongLists(Visit& visit) {
    const auto fling = [](ListView& list, int frame) {
        constexpr float PointsAFrame = 60;
        const float range = list.innerSize().height - list.contentSize().height;
        list.jumpToPercent(100 * PointsAFrame * static_cast<float>(frame) / range);
    };
    const auto pour = [&](ListView&, int frame) {
        for (int line = 0; line < 2 + frame % 2; ++line) {
            visit.role().push(protocolno::CHAT_WORLD_PUBLISH, chatLine(3 * frame + line));
        }
        visit.server->step(0);
    };
    makeListsLong(visit);
    std::printf("%-28s %10s %10s %10s\n", "list", "opens, ms", "frame, ms", "worst, ms");
    measureList(visit, "100 guilds", "UISociatyWithoutJoin", "LVSociaty", fling);
    measureList(visit, "250 letters", "UIMail", "Lv_mail", fling);
    measureList(visit, "100 friends", "UIFriend", "listView_friend", fling);
    measureList(visit, "chat, 100 lines a second", "UIChat", "ListViewMsgShow", pour);
}

}  // namespace

int main() {
    Visit visit;
    if (!visit.window) return std::puts("no OpenGL ES"), 0;
    HeldHttp::provide();
    visit.enterTown();
    visit.warmUp();
    for (const auto& layer : the<SceneMgr>().getScene()->children()) layer->setVisible(false);

    std::vector<Opening> openings;
    bool allOpen = true;
    const auto measure = [&](const std::string& type) {
        allOpen &= measureOpening(visit, type, openings);
    };
    for (const std::string& type : screensOfTheTown()) measure(type);
    for (const auto& [type, way] : OtherWays) measure(type);
    measureLongLists(visit);
    for (const std::string& type : the<UIMgr>().screenTypes()) {
        if (comesBeforeTheGame(type)) measure(type);
    }
    printOpenings(openings);
    return allOpen ? 0 : 1;
}

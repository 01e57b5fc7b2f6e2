/*
 * Checks the learned skills and the seats they are cast from, both of which follow the server's
 * messages. A skill has a base number, and adding the level gives its row: First at level 3 is
 * First + 3. Seats hold such rows, so a new level has to reach the seat too. The skill list and
 * the layout may come in either order, and the client sends a layout only once it knows the
 * server's own.
 */
#include <algorithm>

#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "src/state/skills/CacheSkill.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

namespace {

// The hero's first skill, known from the start.
constexpr int First = 10050400;

/// The normal seats as the server keeps them.
std::vector<int> seatsOf(const Value& seats) {
    std::vector<int> rows;
    for (const auto& [seat, row] : seats["normal"].entries()) {
        rows.push_back(static_cast<int>(row.whole()));
    }
    return rows;
}

// The body of a skill message maps the base number to the level; it does not name the row.
Value learned(int skill, int level) {
    return Value::table({{skill, level}});
}

}  // namespace

class SkillsTest : public Played {
protected:
    CacheSkill& skills = the<CacheSkill>();
    CacheSkillQuickSet& seats = the<CacheSkillQuickSet>();

    // The wealth is given at the server, and settle() brings it to the client, whose checks use
    // its own copy.
    void makeRich() {
        practice::earn(role(), Value::table({{"money", 1000000}, {"SP", 1000}, {"exp", 150000}}));
        settle();
    }
};

TEST_F(SkillsTest, ABoughtLevelTakesItsPriceAndTheSeatOfTheOldOne) {
    makeRich();
    Heard updates(CacheSkill::RAISED);
    ASSERT_EQ(skills.getSkillLevelID(First), (CacheSkill::SkillLevel{First + 1, 1}));
    const auto before = seats.getSkillIndex("1011");
    const std::int64_t money = the<DTRole>().money;

    // Two taps on a slow line buy one: nobody has seen yet what the second would cost.
    skills.UpgradeSkillData(First);
    skills.UpgradeSkillData(First);
    settle();
    EXPECT_EQ(skills.getSkillLevelID(First), (CacheSkill::SkillLevel{First + 2, 2}));
    skills.UpgradeSkillData(First);
    settle();
    EXPECT_EQ(skills.getSkillLevelID(First), (CacheSkill::SkillLevel{First + 3, 3}));
    const auto& levels = the<Tables>().TB_skill_lev;
    // The row of a level holds the price of reaching it. Levels 2 and 3 were paid for, and the
    // second of the two quick taps cost nothing.
    const int price = levels.find(First + 2)->money + levels.find(First + 3)->money;
    EXPECT_EQ(the<DTRole>().money, money - price);
    EXPECT_EQ(std::ranges::count(tips->notices, "升级成功"), 2);
    EXPECT_EQ(updates.times, 2);
    EXPECT_EQ(seats.getSkillIndex("1011"), before);
    EXPECT_EQ(seats.getSkillLevelHurtRatio().at("1011_2").fixedHurt, 12);
    // The raised row has replaced the old one in the same seat and the server has been told, so
    // both sides hold the same layout.
    EXPECT_EQ(seatsOf(truth("seats")), seats.getSkillQuickPositon().normal);
}

TEST_F(SkillsTest, ARefusedLevelChangesNothing) {
    const auto before = skills.getAllSkillData();
    EXPECT_FALSE(skills.isSkillCanUpgrade(skills.getSkillLevelID(First)));
    // This hero has not been through makeRich(), so the level is refused and the player reads why.
    skills.UpgradeSkillData(First);
    settle();
    EXPECT_EQ(tips->notices.back(), msgno::get_content(msgno::SKILL_NOT_LEV));
    EXPECT_EQ(skills.getAllSkillData(), before);
    // The code is looked at before the content: level 9 in a failed answer must not be taken over.
    push(protocolno::SKILL_QUERY, learned(First, 9), msgno::SKILL_QUEST_FAL);
    push(protocolno::SKILL_UPDATE, learned(First, 9), msgno::FAILED);
    EXPECT_EQ(skills.getAllSkillData(), before);
}

TEST_F(SkillsTest, WhatCanBeBoughtNowDependsOnTheNextLevel) {
    makeRich();
    EXPECT_TRUE(skills.isSkillCanUpgrade({First + 1, 1}));
    EXPECT_TRUE(skills.isSkillCanUpgrade({First + 1, 0}));
    EXPECT_FALSE(skills.isSkillCanUpgrade({First + 10, 10}));
    // An unknown number answers false instead of failing.
    EXPECT_FALSE(skills.isSkillCanUpgrade({99, 0}));
    EXPECT_TRUE(skills.isHaveSkillCanUpgrade());
    // Higher levels cost a book.
    const auto& levels = the<Tables>().TB_skill_lev;
    // Looks for the first level whose next row needs an item: if First + 4 were the first such
    // row, level would end at 3. The table must have one, as the loop has no other end.
    int level = 1;
    while (levels.find(First + level + 1)->needItem.empty()) ++level;
    EXPECT_FALSE(skills.isSkillCanUpgrade({First + level, level}));
    const ItemCount& book = levels.find(First + level + 1)->needItem.front();
    practice::Belongings items(role());
    items.add(book.id, book.count);
    // The first settle() belongs to the bag at the server, the second to the fixture. Only after
    // that does the client know of the book.
    items.settle();
    settle();
    EXPECT_TRUE(skills.isSkillCanUpgrade({First + level, level}));
    // Set in the client alone. Lack of SP blocks the very level that could be bought above.
    the<DTRole>().SP = 0;
    EXPECT_FALSE(skills.isSkillCanUpgrade({First + 1, 1}));
}

TEST_F(SkillsTest, EveryLearnedSkillHasASeatWhateverTheLayoutSays) {
    constexpr int Dash = First + 100;
    constexpr int Ferry = First + 200;
    constexpr int Ultimate = 10053500;
    const Value levels = Value::table({{First, 3}, {Dash, 1}, {Ferry, 2}, {Ultimate, 4}});
    const auto layout = [](const Value& normal, const Value& ultimate) {
        return Value::table({{"normal", normal}, {"ultimate", ultimate}});
    };
    // A code of 0 means that no layout is pushed at all; normal is the order of seats expected
    // after both messages.
    struct Case {
        const char* name;
        int code;
        Value layout;
        std::vector<int> normal;
    };
    const int told = msgno::PLAYER_GET_KEY_SEAT_SUC;
    // Learned skills that the layout lacks go to the free seats in order. In "empty seats" Ferry
    // keeps seat 2, First + 3 takes seat 1, Dash + 1 takes seat 3, and seat 4 stays 0. In "older
    // levels" First + 1 becomes First + 3 where it stands, and Ferry, for whom no seat is free, is
    // appended.
    const Case cases[] = {
        {"never told", 0, {}, {First + 3, Dash + 1, Ferry + 2}},
        {"not to be had", msgno::FAILED, {}, {First + 3, Dash + 1, Ferry + 2}},
        {"nothing", told, {}, {First + 3, Dash + 1, Ferry + 2}},
        {"empty seats",
         told,
         layout(Value::list({"0", std::to_string(Ferry + 2), "0", "0"}), Value::list({"0"})),
         {First + 3, Ferry + 2, Dash + 1, 0}},
        {"older levels",
         told,
         layout(Value::list({Dash + 1, First + 1}), Value::list({"0", Ultimate + 1, "0"})),
         {Dash + 1, First + 3, Ferry + 2}},
    };
    for (const Case& layoutCase : cases) {
        // List and layout may overtake each other, so both orders must end in the same seats.
        for (const bool isListFirst : {true, false}) {
            const testing::ScopedTrace trace(__FILE__, __LINE__, layoutCase.name);
            // Both stores are emptied, so that no pass inherits the seats of the one before.
            skills.init();
            seats.init();
            if (isListFirst) push(protocolno::SKILL_QUERY, levels, msgno::SKILL_QUEST_SUC);
            if (layoutCase.code != 0) {
                push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, layoutCase.layout, layoutCase.code);
            }
            if (!isListFirst) push(protocolno::SKILL_QUERY, levels, msgno::SKILL_QUEST_SUC);
            EXPECT_EQ(seats.getSkillQuickPositon().normal, layoutCase.normal);
            for (const char* skill : {"1011", "1031", "1101"}) {
                EXPECT_TRUE(seats.getSkillIndex(skill)) << skill;
            }
            const SkillLevRow& ultimate = *the<Tables>().TB_skill_lev.find(Ultimate + 4);
            // at() throws if the ultimate skill was left out, so this also checks that it is
            // there, with the values of level 4.
            EXPECT_EQ(seats.getSkillLevelHurtRatio().at(ultimate.skillDataID).hurtRatio,
                      ultimate.hurtRatio);
        }
    }
}

TEST_F(SkillsTest, TheLayoutOnTheServerIsNeverWrittenOverByOneThatTheClientHasMadeUp) {
    constexpr int Ferry = First + 200;
    // A copy, which is reversed so that the server's layout differs from the order the client
    // would make up by itself.
    CacheSkillQuickSet::Seats arranged = seats.getSkillQuickPositon();
    std::ranges::reverse(arranged.normal);
    seats.saveSkillQuickKey(arranged);
    settle();
    const Value stored = truth("seats");
    int layoutsSent = 0;
    server->overhear([&](const practice::Request& request) {
        layoutsSent += request.message == protocolno::PLAYER_SET_KEY_SEAT_INFOR;
    });
    // Here 0 stands for no layout message. In both cases the new skill gets a seat in the client,
    // but nothing may be sent: the server's order is not known, and a made-up one would replace
    // it.
    for (const int code : {0, static_cast<int>(msgno::FAILED)}) {
        // As after a login whose layout is still to come, or came to nothing.
        seats.init();
        if (code != 0) push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, {}, code);
        push(protocolno::SKILL_UPDATE, learned(Ferry, 1), msgno::SKILL_UPDATE_SUC);
        EXPECT_TRUE(seats.getSkillIndex("1101"));
    }
    server->overhear({});
    EXPECT_EQ(layoutsSent, 0);
    push(protocolno::PLAYER_GET_KEY_SEAT_INFOR, stored, msgno::PLAYER_GET_KEY_SEAT_SUC);
    // When the layout comes at last it wins, and the skill learned meanwhile is put behind it.
    arranged.normal.push_back(Ferry + 1);
    EXPECT_EQ(seats.getSkillQuickPositon(), arranged);
}

TEST_F(SkillsTest, SeatsAreSavedInTheFormTheyStandIn) {
    constexpr int Second = First + 100;
    Value saved;
    server->overhear(
        [&](const practice::Request& request) { saved = request.payload["key_seat"]; });
    // Lists count from 1, so told[2] below is the second seat.
    const Value told = Value::list({std::to_string(First + 1), std::to_string(Second + 1)});
    push(protocolno::PLAYER_GET_KEY_SEAT_INFOR,
         Value::table({{"normal", told}, {"ultimate", Value::list({"0", "10053501"})}}),
         msgno::PLAYER_GET_KEY_SEAT_SUC);
    // First + 2 takes the seat of First + 1 and is saved as a number. The seat left alone goes
    // back as the text it came in, and the ultimate seats are filled up to three.
    seats.setSkillPostion(First + 2);
    settle();
    server->overhear({});
    EXPECT_EQ(saved["normal"], Value::list({First + 2, told[2]}));
    EXPECT_EQ(saved["ultimate"], Value::list({"0", "10053501", "0"}));
}

TEST_F(SkillsTest, WildNumbersStayWithinBounds) {
    // 2147483647 is the largest 32-bit int, so adding it to the base would overflow. The level is
    // held at 99, because First + 100 is already the base of another skill.
    push(protocolno::SKILL_UPDATE, learned(First, 2147483647), msgno::SKILL_UPDATE_SUC);
    // With this base number even level 1 would overflow, so the skill is not taken in.
    push(protocolno::SKILL_UPDATE, learned(2147483647, 1), msgno::SKILL_UPDATE_SUC);
    EXPECT_EQ(skills.getSkillLevelID(First).row, First + 99);
    EXPECT_FALSE(skills.getAllSkillData().contains(2147483647));
    // The server meets the same number in a request and has to answer with a code.
    EXPECT_EQ(ask(protocolno::SKILL_UPGRADE, Value::list({2147483647}))["r"].whole(),
              msgno::SKILL_NOT_ID);
}

TEST_F(SkillsTest, ASkillBehindAnEmptySeatCanBeCast) {
    push(protocolno::PLAYER_GET_KEY_SEAT_INFOR,
         Value::table({{"normal", Value::list({"10050401", "0", "10050501", "77"})}}),
         msgno::PLAYER_GET_KEY_SEAT_SUC);
    // 77 matches no skill and reads as an empty seat. The empty second seat is not closed up, so
    // "1031" stays at seat 3, counted from 1.
    EXPECT_EQ(seats.getNormalSkill(), (std::vector<std::string>{"1011", "0", "1031", "0"}));
    EXPECT_EQ(seats.getSkillIndex("1031"), 3);
    // Seats that the message did not mention are there all the same and read "0".
    EXPECT_EQ(seats.getSkillDataQuickPositon().ultimate[2], "0");
    EXPECT_EQ(seats.getSkillDataQuickPositon().assist[5], "0");
}

TEST_F(SkillsTest, NewSkillsOfHigherLevelsWaitForTheTown) {
    TestScene scene(SCENE_TYPE_ONE);
    Heard reminders("ActivateSkill");
    // The list is shared with the notice that shows it, so what one side takes out is gone for the
    // other.
    const auto list = skills.getActiveSkillList();
    // A row of level 10 is seated without a word, one of level 13 is to be read about.
    push(protocolno::SKILL_UPDATE, learned(First, 4), msgno::SKILL_UPDATE_SUC);
    EXPECT_TRUE(list->empty());
    push(protocolno::SKILL_UPDATE, learned(First, 5), msgno::SKILL_UPDATE_SUC);
    EXPECT_EQ(*list, (CacheSkill::RemindList{{First + 5, 5}}));
    EXPECT_EQ(reminders.times, 0);

    scene.type = SCENE_TYPE_TOWN;
    // The town alone is not enough: without a player in the scene the reminder has to wait.
    scene.hasPlayer = false;
    settle();
    EXPECT_EQ(reminders.times, 0);
    scene.hasPlayer = true;
    settle();
    // The exact count is left open, as a reminder may come again while the list has entries.
    EXPECT_GT(reminders.times, 0);
    // The notice took it out; nobody is reminded any more.
    list->clear();
    // This settle() lets a reminder that is already under way pass before the count is noted.
    settle();
    const int times = reminders.times;
    settle();
    EXPECT_EQ(reminders.times, times);
    // A later list leaves the notice its own.
    skills.cleanData();
    // cleanData() puts a new list in place instead of emptying the old one, which the notice may
    // still be reading.
    EXPECT_NE(skills.getActiveSkillList(), list);
}

TEST_F(SkillsTest, TheBookAnswersWhatASkillIs) {
    EXPECT_EQ(CacheSkill::isInitiativeSkill(First + 1), (CacheSkill::Kind{true, "1011"}));
    EXPECT_FALSE(CacheSkill::isPassiveSkill(First + 1).isSo);
    EXPECT_TRUE(CacheSkill::isCounterattack(10052307));
    EXPECT_EQ(CacheSkill::getSkillIdByOrder(1), First + 1);
    // The order counts from 1, so 0 and a number past the end give nullopt.
    EXPECT_EQ(CacheSkill::getSkillIdByOrder(0), std::nullopt);
    EXPECT_EQ(CacheSkill::getSkillIdByOrder(99), std::nullopt);
    // An unknown name counts as level 1.
    EXPECT_EQ(skills.getSkillLevelBySkillDataId("nobody's"), 1);
}

TEST_F(SkillsTest, ALogoutForgetsThemAndALoginBringsThemBack) {
    // These are copies, as the stores are emptied below. What is there again after logIn() has
    // come from the server.
    const auto before = skills.getAllSkillData();
    const auto layout = seats.getSkillQuickPositon();
    cleanStateAtLogout();
    EXPECT_TRUE(skills.getAllSkillData().empty());
    EXPECT_TRUE(seats.getNormalSkill().empty());
    logIn("小梅");
    EXPECT_EQ(skills.getAllSkillData(), before);
    EXPECT_EQ(seats.getSkillQuickPositon(), layout);
}

}  // namespace game

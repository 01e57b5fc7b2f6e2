/*
 * Checks what a day's goals pay, and what happens to gifts on their way to a role. The tests note
 * deeds straight on the role, fetch rewards through the client, and compare the role's kept values
 * before and after. Goals give vitality once claimed, vitality opens boxes, and a change of date
 * settles and clears the lot. Moving the clock is therefore half of it: setTime chooses the
 * moment, and the step after it lets the server act on it.
 */
#include "practice/bag/Belongings.h"
#include "practice/quests/Goals.h"
#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {
namespace {

class PracticeDayTest : public testing::Test {
protected:
    int code(int message, const Value& payload = {}) {
        return whole(mei.ask(message, payload)["r"]);
    }
    int claim(Goal goal) {
        return code(protocolno::GOAL_GET_GOAL_REWARD,
                    Value::table({{"goal_type", static_cast<int>(goal)}}));
    }
    int openBox(int vitality) {
        return code(protocolno::GOAL_GET_VITALITY_REWARD, Value::table({{"vit_id", vitality}}));
    }
    // Gives back the whole answer, since callers need the calls left in "p" as well as the code in
    // "r".
    Value blowHorn() { return mei.ask(protocolno::CHAT_VOICE, Value::table({{"message", "喂"}})); }
    std::int64_t held(const char* field) { return role.kept("basic")[field].whole(); }

    // Members are built in this order, and each needs the one before: the client joins the server,
    // and the role is the server's own, held by reference. Starting at noon keeps midnight out of
    // the way until a test moves the clock.
    Server server{{.tables = packagedTables(), .now = Calendar::timeOf("2024-05-01 12:00:00")}};
    Client mei{server};
    Role& role = *server.playing(mei.enterAs("小梅"));
};

TEST_F(PracticeDayTest, AGoalPaysOnceADayAndItsVitalityOpensABox) {
    const game::Tables& tables = server.tables();
    // Boxes are asked for by the vitality they need, not by their row number, so these two values
    // are also the vit_id sent later.
    const int first = tables.TB_todaytargetar.find(1)->active_point;
    const int last = tables.TB_todaytargetar.find(3)->active_point;
    const auto offered = [&] { return mei.ask(protocolno::GOAL_GET_DATA)["p"]["data"].size(); };
    EXPECT_LT(offered(), tables.TB_todaytarget.size()) << "some are for higher levels";
    while (role.level() < 35) earn(role, Value::table({{"exp", 50000}}));
    EXPECT_EQ(offered(), tables.TB_todaytarget.size());
    const game::TodaytargetRow& goal = *tables.TB_todaytarget.find(4);
    // Starts at 1 and so stops one short: a goal with an amount of 3 is noted twice here. The
    // single note after the refused claim finishes it.
    for (int time = 1; time < goal.amount; ++time) noteGoal(role, Goal::Strengthened);
    EXPECT_EQ(claim(Goal::Strengthened), msgno::GOAL_NOT_FINISHED);
    noteGoal(role, Goal::Strengthened);
    EXPECT_EQ(mei.hear(protocolno::GOAL_SEND_FINISH_NUM)["p"]["num"].whole(), 1);
    EXPECT_EQ(openBox(first), msgno::GOAL_NOT_VITALITY);

    const auto money = held("money");
    EXPECT_EQ(claim(Goal::Strengthened), msgno::SUCCESS);
    EXPECT_EQ(claim(Goal::Strengthened), msgno::REWARD_TAKEN);
    EXPECT_EQ(held("money"), money + goal.reward);
    EXPECT_EQ(openBox(last), msgno::GOAL_NOT_VITALITY);
    // The results of these claims are ignored, because Strengthened is among them and has already
    // been paid.
    for (const game::TodaytargetRow* other : tables.TB_todaytarget.inOrder()) {
        const auto kind = static_cast<Goal>(other->target_type);
        for (int time = 0; time < other->amount; ++time) noteGoal(role, kind);
        claim(kind);
    }
    // Read only after the goals are claimed, so that the increase below comes from the box alone.
    const auto ingots = held("gold");
    EXPECT_EQ(openBox(first), msgno::SUCCESS);
    EXPECT_EQ(openBox(first), msgno::REWARD_TAKEN);
    EXPECT_GT(held("gold"), ingots) << "nobody has to empty the purse by hand";

    server.setTime(*Calendar::timeOf("2024-05-02 00:00:01"));
    server.step(1.5);
    // With -1 as the fallback, an answer without "num" can't pass for a real 0.
    EXPECT_EQ(mei.hear(protocolno::GOAL_SEND_FINISH_NUM)["p"]["num"].whole(-1), 0);
    const Value day = mei.ask(protocolno::GOAL_GET_DATA)["p"];
    EXPECT_EQ(day["vitality"].whole(), 0);
    EXPECT_EQ(day["reward"][first].whole(), 1);
    EXPECT_EQ(day["data"][4]["finish"].whole(), 0);
}

TEST_F(PracticeDayTest, WhatWasReachedAndNotFetchedIsPaidWhenTheDayIsOver) {
    while (role.level() < 35) earn(role, Value::table({{"exp", 50000}}));
    // Row 4 pays in money and row 5 in energy, so the two rewards can be told apart below.
    const game::TodaytargetRow& strengthening = *server.tables().TB_todaytarget.find(4);
    const game::TodaytargetRow& duels = *server.tables().TB_todaytarget.find(5);
    for (const game::TodaytargetRow* goal : {&strengthening, &duels}) {
        const auto kind = static_cast<Goal>(goal->target_type);
        for (int time = 0; time < goal->amount; ++time) noteGoal(role, kind);
    }
    // Emptied so that the night's rest has everything to fill. The rest must come before the
    // reward: with a maximum of 200 and a reward of 20 he ends at 220, while the other order would
    // lose the 20 in the filling up.
    role.setBasics(Value::table({{"energy", 0}}));
    const auto money = held("money");
    const auto ingots = held("gold");
    server.setTime(*Calendar::timeOf("2024-05-02 08:00:00"));
    server.step(1.5);
    EXPECT_EQ(held("money"), money + strengthening.reward);
    EXPECT_EQ(held("energy"), held("max_energy") + duels.reward) << "the night's rest takes none";
    EXPECT_GT(held("gold"), ingots) << "they open a box, too";
    // Nothing was reached on the second day, so another change of date must not pay the first
    // day's goals again.
    server.setTime(*Calendar::timeOf("2024-05-03 08:00:00"));
    server.step(1.5);
    EXPECT_EQ(held("money"), money + strengthening.reward);
}

TEST_F(PracticeDayTest, ARewardMayBeASoul) {
    const game::SoulRow& soul = *server.tables().TB_soul.begin();
    const auto before = role.kept("souls")["owned"][soul.id].whole();
    give(role, {{soul.id, 2}}, {});
    EXPECT_EQ(role.kept("souls")["owned"][soul.id].whole(), before + 2);
    EXPECT_EQ(game::ItemCatalogue(server.tables()).getName(soul.id), soul.name);
}

TEST(PracticeGoalTest, AGoalMayPayInExperienceOrBoundIngots) {
    // Replaces the goals with two that need a single deed each, so one noteGoal finishes them. The
    // rewards 7 and 9 differ, which shows that each goes to its own field; boundGold arrives in
    // lock_gold.
    const ChangedTables tables;
    tables.write("data/TB_todaytarget.txt", R"(
id | target_type | amount | reward | reward_type
1  | 5           | 1      | 7      | exp
2  | 8           | 1      | 9      | boundGold
)");
    Server server({.package = tables});
    Client mei(server);
    Role& role = *server.playing(mei.enterAs("小梅"));
    const auto gainOf = [&](Goal goal, const char* field) {
        const auto before = role.kept("basic")[field].whole();
        noteGoal(role, goal);
        mei.ask(protocolno::GOAL_GET_GOAL_REWARD,
                Value::table({{"goal_type", static_cast<int>(goal)}}));
        return role.kept("basic")[field].whole() - before;
    };
    EXPECT_EQ(gainOf(Goal::Strengthened, "exp"), 7);
    EXPECT_EQ(gainOf(Goal::HornBlown, "lock_gold"), 9);
}

TEST_F(PracticeDayTest, StaminaIsSoldForIngotsAFewTimesADay) {
    // One ingot short of the price: two purchases later take 500 down to 400, so each costs 50.
    // The refused attempt doesn't count towards the daily limit, and the third is refused with 400
    // ingots still in the purse.
    role.keep("basic", role.kept("basic").set("gold", 49));
    EXPECT_EQ(code(protocolno::PLAYER_BUY_ENERGY), msgno::SCENE_NOT_GOLD);
    role.keep("basic", role.kept("basic").set("gold", 500));
    const auto stamina = held("energy");
    for (int time = 0; time < 2; ++time) EXPECT_EQ(code(protocolno::PLAYER_BUY_ENERGY), 1);
    EXPECT_EQ(code(protocolno::PLAYER_BUY_ENERGY), msgno::PLAYER_BUY_ENERGY_LIMIT);
    EXPECT_EQ(held("gold"), 400);
    EXPECT_EQ(held("energy"), stamina + 200);
}

TEST_F(PracticeDayTest, AfterTheFreeCallAHornIsUsedUp) {
    EXPECT_EQ(blowHorn()["p"]["num"].whole(-1), 0);
    // The free call counts towards goal 1 as well, though no horn was used.
    EXPECT_EQ(mei.ask(protocolno::GOAL_GET_DATA)["p"]["data"][1]["finish"].whole(), 1);
    EXPECT_EQ(blowHorn()["r"].whole(), msgno::CHAT_NOT_HORN);
    give(role, {{14000021, 1}}, {});
    EXPECT_EQ(blowHorn()["r"].whole(), msgno::SUCCESS);
    EXPECT_EQ(mei.hear(protocolno::CHAT_VOICE_PUBLISH)["p"]["name"].text(), "小梅");
    EXPECT_EQ(Belongings(role).count(14000021), 0);
    mei.say(protocolno::COMMON_SCENE_COMPLETE);
    EXPECT_EQ(mei.hear(protocolno::CHAT_SYSTEM_PUBLISH)["p"]["message"].text(),
              "小梅，欢迎来到墨崖。");
    server.setTime(*Calendar::timeOf("2024-05-02 00:00:01"));
    server.step(1);
    EXPECT_EQ(blowHorn()["p"]["num"].whole(-1), 0) << "each day has its free one";
}

TEST_F(PracticeDayTest, GiftsAreWornPaidForOrFusedBeforeTheyFillTheBag) {
    mei.say(protocolno::COMMON_SCENE_COMPLETE);
    role.keep("worn", {});
    role.keep("bag", {});
    // Only one of the two equal pieces can be worn; its twin stays in the bag instead of being
    // sold.
    give(role, {{15090001, 1}, {15090601, 2}}, {});
    EXPECT_EQ(mei.hear(protocolno::PLAYER_AUTO_EQUIP)["p"], Value::list({15090601}));
    EXPECT_EQ(role.kept("worn")[6][1].whole(), 15090601);
    EXPECT_EQ(Belongings(role).count(15090601), 1);
    EXPECT_EQ(Belongings(role).count(15090001), 1);

    // He goes on wearing what he had strengthened; the lesser piece of the two is paid for.
    constexpr int Belts[] = {15090301, 15090302, 15090303};
    Value worn = role.kept("worn");
    role.keep("worn", worn.set(3, Value::list({Belts[0], 1, 0, 7, 0})));
    // Puts him between levels 10 and 19, where the second belt can be worn and the third can't
    // yet.
    role.setBasics(Value::table({{"exp", 50000}}));
    ASSERT_GE(role.level(), 10);
    ASSERT_LT(role.level(), 20);
    const auto money = held("money");
    const int price = server.tables().TB_equipment.find(Belts[0])->sell_money;
    give(role, {{Belts[1], 1}}, {});
    // The 7 in the fourth place is his strengthening. It passes to the new belt, and the old one
    // turns into money without entering the bag.
    EXPECT_EQ(role.kept("worn")[3], Value::list({Belts[1], 1, 0, 7, 0}));
    EXPECT_EQ(mei.hear(protocolno::PLAYER_AUTO_EQUIP)["p"], Value::list({Belts[1]}));
    EXPECT_EQ(held("money"), money + price);
    give(role, {{Belts[0], 1}}, {});
    EXPECT_EQ(held("money"), money + 2 * price);
    EXPECT_EQ(Belongings(role).count(Belts[0]), 0);

    // What is too high waits in the bag until he has the level.
    give(role, {{Belts[2], 1}}, {});
    EXPECT_EQ(Belongings(role).count(Belts[2]), 1);
    // A second copy of the third belt, with strengthening of its own. On reaching level 20 the
    // plain copy is put on and takes over the 7, while this one stays in its cell, which is why
    // the count is still 1 afterwards.
    const Value strengthened = Value::list({Belts[2], 1, 0, 9, 3});
    role.keep("bag", role.kept("bag").set(40, strengthened));
    while (role.level() < 20) earn(role, Value::table({{"exp", 50000}}));
    EXPECT_EQ(role.kept("worn")[3], Value::list({Belts[2], 1, 0, 7, 0}));
    EXPECT_EQ(mei.hear(protocolno::PLAYER_AUTO_EQUIP)["p"], Value::list({Belts[2]}));
    EXPECT_EQ(held("money"),
              money + 2 * price + server.tables().TB_equipment.find(Belts[1])->sell_money);
    EXPECT_EQ(Belongings(role).count(Belts[2]), 1);
    EXPECT_EQ(role.kept("bag")[40], strengthened) << "nobody loses what he has had strengthened";

    // He may need his last three stones of a kind, so they make no room for a new one.
    Value full = Value::table(
        {{1, Value::list({14020342, 3, 0, 0, 0})}, {2, Value::list({14020343, 1, 0, 0, 0})}});
    // Fills the remaining cells, so that the new item could only enter if something made room for
    // it.
    for (int grid = 3; grid <= Belongings::Grids; ++grid) {
        full.set(grid, Value::list({15090101, 1, 0, 0, 0}));
    }
    role.keep("bag", full);
    give(role, {{14010001, 1}}, {});
    EXPECT_EQ(Belongings(role).count(14020342), 3);
    EXPECT_EQ(Belongings(role).count(14010001), 0) << "it comes by mail";
    role.keep("bag", {});

    // Exactly one full cell is left alone. With 6 more there are cell + 6 stones in two cells, and
    // two fusings use 10 of them, 5 each. One fusing would leave cell + 1, still too many for a
    // single cell; two leave cell - 4.
    const int cell = server.tables().TB_propsItem.find(14020301)->count;
    give(role, {{14020301, cell}}, {});
    EXPECT_EQ(Belongings(role).count(14020302), 0);
    give(role, {{14020301, 6}}, {});
    EXPECT_EQ(mei.hear(protocolno::ITEM_AUTO_FUSEITEM)["p"], Value::list({14020302}));
    EXPECT_EQ(Belongings(role).count(14020301), cell - 4);
    EXPECT_EQ(Belongings(role).count(14020302),
              2 * server.tables().TB_hechengdaoju.find(14020302)->num);
}

}  // namespace
}  // namespace practice

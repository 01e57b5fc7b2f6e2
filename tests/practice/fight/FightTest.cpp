/*
 * Fights through a small level of two maps and checks what the server answers, tells the client
 * and writes into the player's record. PracticeFightTest sets up a server on the rows of
 * DrillTables and one player on it: enter leads to the first map, goToTheKeep to the second, and
 * win fells the boss there, so a test calls them in that order. The expected sums follow from the
 * figures in those rows. The PracticeStoryTest cases run on the packaged tables instead and look
 * at the whole story and at quests that count levels and foes.
 */
#include <array>
#include <cmath>
#include <limits>

#include "practice/role/Reward.h"
#include "practice/teams/TeamFight.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

/// Two maps. On the first a wave of two, then one; a jar and a rock; on the second a boss with a
/// guard, and more that come by the clock. A team can fight there, too.
constexpr int Drill = 18019001;
constexpr int Yard = 18029901;
constexpr int Keep = 18029902;
constexpr int Stone = 14020401;

// Monster 12009001 gives 5 experience, 20 money, 2 stones and 30 hit points, and the tests reckon
// with these figures. A foe or wave added here shifts the totals expected of the result and of the
// sweep.
struct DrillTables : ChangedTables {
    DrillTables() {
        add("TB_gamelevel", R"(
18019001
    energy: 7
    dropexp: 1000
    dropSP: 3
    first_through: 14020401, 10
    first_reward: 14020401, 100
    levelID: 18029901, 18029902)");
        add("TB_teamdata", R"(
90
    levelID: 18029901, 18029902)");
        add("TB_scene", R"(
18029901
    scene_type: single
18029902
    scene_type: single
    ectype_over: 5, "", , , , 12009002)");
        add("ScenesGridAndDistributeData", R"(
18029901
    doorDistributeData: (18030103, (1800, 130), 88_5-92_8)
    monsterDistribuiteData: (20_5: (12009001, left), 30_5: (12009001, right)), (40_5: (12009001, left))
    barrierDistributeData: 50_9: (13069001, left), 60_9: (13069002, left)
18029902
    monsterDistribuiteData: (20_5: (12009002, left), 30_5: (12009001, left)))");
        add("TB_timing_monster", R"(
18029902
    timing_monster: 30
    timing_monster_count: 2
    boss: 12009002, left, 0, 80_5
    monster: (12009001, left, 0, 70_5))");
        add("TB_monster", R"(
12009001
    maxHp: 100
    dropExp: 5
    dropMoney: 1000000|20|20
    redMedicine: 30|1000000
    dropRefId: 20009001
12009002
    mosterType: boss
    maxHp: 900
    dropMoney: 0|500|500
    soulId: 12010001
    soulProbability: 2|1000000)");
        add("TB_drop", R"(
9001
    dropRefId: 20009001
    itemRefIds: 14020401|2
    obtainRate: 1000000
9002 like 9001
    itemRefIds: 15090101|1)");
        // The first barrier can be destroyed and pays for it. The second lacks isCanBeDestroy: the
        // client has to load it, but it is not listed among the things with an id and hit points.
        add("TB_barrier", R"(
13069001
    isCanBeDestroy: 1
    maxHp: 10
    dropMoney: 1000000|7|7
    dropIngots: 1000000|3|3
    blueMedicine: 5|1000000
13069002
    maxHp: 10)");
        add("TB_passiveSkillData", R"(
26029001
    startCondition: aboutToDie
    skillCD: 60
    selfBuff: 70000022
    actionParam: 25)");
        add("TB_skill_lev", R"(
990001
    profession: 4
    skill_type: passive
    skillTableType: passive
    skillDataID: 26029001)");
    }
};

class PracticeFightTest : public testing::Test {
protected:
    // With copies empty, Drill counts as never passed, so both first rewards are due; with souls
    // empty, the count of owned souls starts from none.
    PracticeFightTest() { mei.record().set("copies", {}).set("souls", {}); }

    // A failed ASSERT leaves just this helper and the test runs on, so the first failure reported
    // is the one to look at.
    void enter() {
        ASSERT_EQ(mei.triesLevel(Drill), msgno::SUCCESS);
        ASSERT_EQ(mei.arrive(), Yard);
    }
    void goToTheKeep() {
        // The door message is awaited before the map is tried, because the door opens some time
        // after the last foe has fallen.
        mei.clearMap();
        mei.hear(protocolno::COMMON_ACTIVE_DOOR);
        ASSERT_EQ(mei.triesMap(Keep), msgno::SUCCESS);
        ASSERT_EQ(mei.arrive(), Keep);
    }
    Value win() {
        goToTheKeep();
        // The boss is the first of this wave, and the guard falls with it, so one blow ends the
        // level.
        mei.strike(mei.wave()[1][1]);
        return mei.told(protocolno::COMMON_ECTYPE_RESULT);
    }
    Value monsterHp() { return mei.told(protocolno::COMMON_MONSTER_HP)[1]; }
    // No message at all reads as -1, which keeps it apart from the 0 of a dead player.
    double ownHp() { return mei.told(protocolno::COMMON_PLAYER_HP)[1][2].number(-1); }

    // Members are built in this order and destroyed in reverse. The server is built from the
    // tables and the player from the server, so the order must stay.
    DrillTables tables;
    Server server{{.package = tables}};
    Adventurer mei{server, 30};
};

}  // namespace

TEST_F(PracticeFightTest, AVipFindsMoreEvenOnTheFirstFoes) {
    enter();
    // The wave is already there when his rank changes, so the bonus has to be worked out as each
    // foe falls. Without one the same foe gives 5 and 20.
    const Value wave = mei.wave();
    for (const auto& [vip, foe, exp, money] : {std::array{1, 1, 6, 21}, std::array{10, 2, 6, 23}}) {
        mei.hold("vip", vip);
        mei.strike(wave[foe][1]);
        const Value drops = mei.told(protocolno::COMMON_MONSTER_DROP);
        EXPECT_EQ(drops["exp"].whole(), exp);
        EXPECT_EQ(drops["money"].whole(), money);
    }
}

TEST_F(PracticeFightTest, EntryAsksForLevelPreconditionAndStamina) {
    EXPECT_EQ(mei.triesLevel(5), msgno::SCENE_CLOSED);
    EXPECT_EQ(mei.triesLevel(18010012), msgno::SCENE_NOT_LEV);
    EXPECT_EQ(mei.triesLevel(18010002), msgno::SCENE_NOT_PASSED);
    // One short of the 7 that Drill costs.
    mei.hold("energy", 6);
    EXPECT_EQ(mei.triesLevel(Drill), msgno::SCENE_NOT_ENERGY);
    // 14 would pay for two entries. The second try is refused because the first is under way, and
    // the 7 that are left show that one entry was paid.
    mei.hold("energy", 14);
    EXPECT_EQ(mei.triesLevel(Drill), msgno::SUCCESS);
    EXPECT_EQ(mei.triesLevel(Drill), msgno::SCENE_BUSY);
    EXPECT_EQ(mei.has("energy"), 7);
}

TEST_F(PracticeFightTest, WhoeverLosesHisLineBeforeHeSeesTheFightHasPaidForNothing) {
    for (const bool hasSeenIt : {false, true}) {
        // Held by pointer, so that reset can end his connection in the middle of an entry.
        auto fang = std::make_unique<Adventurer>(server, 31);
        const std::int64_t id = fang->id;
        fang->record().set("copies", {});
        fang->hold("energy", 14);
        ASSERT_EQ(fang->triesLevel(Drill), msgno::SUCCESS);
        if (hasSeenIt) {
            fang->arrive();
            // Whoever dies as his line ends harms nobody.
            fang->suffer();
        }
        fang.reset();
        server.step(1);
        // He is gone, so the world's own record is read. Without having arrived he gets his 7 back
        // and has 14 again; once he has arrived they stay spent.
        EXPECT_EQ(server.world().player(id)["basic"]["energy"].whole(), hasSeenIt ? 7 : 14);
    }
    mei.hold("energy", 14);
    ASSERT_EQ(mei.triesLevel(Drill), msgno::SUCCESS);
    // Ending the server while she is still on the way in gives the stamina back as well.
    server.setMood(Server::Mood::Gone);
    EXPECT_EQ(mei.has("energy"), 14) << "the server has ended";
}

TEST_F(PracticeFightTest, TheClientIsToldWhatToLoadAndWhatStandsThere) {
    enter();
    EXPECT_EQ(mei.needs["monster"], Value::list({12009001}));
    EXPECT_EQ(mei.needs["barrier"], Value::list({13069001, 13069002}));
    EXPECT_TRUE(mei.told(protocolno::COMMON_START_GAME)["first_map"].flag());
    EXPECT_EQ(mei.told(protocolno::COMMON_FLASH_BARRIER),
              Value::list({Value::list({1, 13069001, 10, 50, 9, 0})}));
    const Value wave = mei.told(protocolno::COMMON_FLASH_MONSTER);
    EXPECT_EQ(wave["monster_count"].whole(), 1);
    // The jar has id 1 and the first wave ids 2 and 3, so barriers and monsters share one
    // numbering. The last figure is the side from the table, 0 for left and 1 for right.
    EXPECT_EQ(wave["monster"][2], Value::list({3, 12009001, 100, 30, 5, 1}));
    EXPECT_EQ(mei.told(protocolno::COMMON_ECTYPE_OVER_TYPE)["limit_time"].whole(), 900);
}

TEST_F(PracticeFightTest, EquipmentCountsInHitPoints) {
    // Read before entering, since the scene record is a new one afterwards, by then without the
    // equipment.
    const double dressed = mei.sceneRecord[9].number();
    mei.record().set("worn", Value::table());
    enter();
    EXPECT_GT(dressed, mei.sceneRecord[9].number());
    EXPECT_GE(mei.sceneRecord[9].number(),
              server.tables().TB_player_lev.find(10001030)->attributes["maxHp"]);
}

TEST_F(PracticeFightTest, WhatAFightHasPutOnHimIsToldInTheTownAfterIt) {
    constexpr int Belt = 15090301;
    // Nothing is worn, so the belt's place is free and giving it to him also puts it on.
    mei.record().set("worn", Value::table());
    enter();
    give(*server.playing(mei.id), {{Belt, 1}}, {});
    EXPECT_EQ(mei.goBack(), MoyaTown);
    EXPECT_EQ(mei.told(protocolno::PLAYER_AUTO_EQUIP), Value::list({Belt}));
}

TEST_F(PracticeFightTest, HitPointsStayWithinBoundsAndEachDeathCountsOnce) {
    enter();
    const Value first = mei.wave()[1][1];
    mei.strike(first, 30.5);
    EXPECT_EQ(monsterHp(), Value::list({first, 69.5}));
    // A negative blow heals, but not beyond maxHp: 69.5 + 500 ends at 100.
    mei.strike(first, -500);
    EXPECT_EQ(monsterHp(), Value::list({first, 100}));

    const std::int64_t money = mei.has("money");
    const std::int64_t ingots = mei.has("lock_gold");
    mei.strike(first);
    const Value drops = mei.told(protocolno::COMMON_MONSTER_DROP);
    EXPECT_EQ(drops, Value::table({{"monster_system_id", first},
                                   {"exp", 5},
                                   {"money", 20},
                                   {"item", Value::table({{Stone, 2}})},
                                   {"HP", Value::list({30})}}));
    EXPECT_EQ(monsterHp(), Value::list({first, 0}));

    // The dead, the jar as a monster, ids that were never given, and what is no number.
    for (const Value& id : {first, Value(1), Value(77), Value(429496729600001)}) mei.strike(id);
    // A dead monster is not healed back to life.
    mei.strike(first, -50);
    mei.strike(3, std::numeric_limits<double>::quiet_NaN());
    // None of these blows is answered, not even the one on monster 3, which is alive but was
    // struck with NaN. The long id is 100000 times 2^32 plus 1, so cut to 32 bits it would have
    // named the jar.
    EXPECT_TRUE(monsterHp().isNothing());
    EXPECT_EQ(mei.has("money"), money + 20);

    mei.report(protocolno::COMMON_BARRIER_HURT, 1, 10);
    EXPECT_EQ(
        mei.told(protocolno::COMMON_MONSTER_DROP),
        Value::table(
            {{"barrier_system_id", 1}, {"money", 7}, {"lock_gold", 3}, {"MP", Value::list({5})}}));
    EXPECT_EQ(mei.told(protocolno::COMMON_BARRIER_HP)[1][2].whole(-1), 0);
    // 20 from the one monster and 7 from the jar; the repeated blows have added nothing.
    EXPECT_EQ(mei.has("money"), money + 27);
    EXPECT_EQ(mei.has("lock_gold"), ingots + 3);
}

TEST_F(PracticeFightTest, TheDoorOpensAfterTheLastWaveAndWoundsGoThroughIt) {
    enter();
    const double full = mei.sceneRecord[9].number();
    mei.slay(mei.wave());
    const Value second = mei.told(protocolno::COMMON_FLASH_MONSTER);
    EXPECT_EQ(second["monster_count"].whole(), 2);
    // The second wave still stands, so the door is shut even though its map is the right one.
    EXPECT_EQ(mei.triesMap(Keep), msgno::SCENE_CLOSED);
    mei.suffer(40);
    mei.slay(second["monster"]);
    EXPECT_FALSE(mei.hear(protocolno::COMMON_ECTYPE_COMPLETE).isNothing());
    EXPECT_EQ(mei.told(protocolno::COMMON_ACTIVE_DOOR), Value::list({18030103}));
    // An open door leads to the next map of this level and to no other.
    EXPECT_EQ(mei.triesMap(18020004), msgno::SCENE_CLOSED);
    EXPECT_EQ(mei.triesMap(Keep), msgno::SUCCESS);
    EXPECT_EQ(mei.arrive(), Keep);
    EXPECT_EQ(mei.sceneRecord[9].number(), full - 40);
    // The default of true makes a missing field fail here, too.
    EXPECT_FALSE(mei.told(protocolno::COMMON_START_GAME)["first_map"].flag(true));
}

TEST_F(PracticeFightTest, TwoAtOneDoorBothComeIn) {
    Adventurer qing(server, 31);
    // This pointer is gone at the end of the statement, so begin has to leave the fight owned by
    // something else, or it would end at once.
    std::make_shared<TeamFight>(server, *server.tables().TB_teamdata.find(90))
        ->begin({server.playing(mei.id), server.playing(qing.id)}, {});
    for (Adventurer* const one : {&mei, &qing}) one->arrive();
    mei.clearMap();
    for (Adventurer* const one : {&mei, &qing}) EXPECT_EQ(one->triesMap(Keep), msgno::SUCCESS);
    for (Adventurer* const one : {&mei, &qing}) {
        one->say(protocolno::COMMON_SCENE_COMPLETE);
        // Each hears his own id as the first in the scene, whichever of them came through the door
        // before the other.
        EXPECT_EQ(one->told(protocolno::COMMON_FIRST_IN_SCENE)[1].whole(), one->id);
    }
}

TEST_F(PracticeFightTest, NoDoorOpensWhenTheTimeEndsRightAfterTheLastBlow) {
    enter();
    mei.slay(mei.wave());
    const Value last = mei.wave();
    // 899 of the 900 seconds are gone when the last foe falls. The map still counts as cleared,
    // but the time runs out before the door has opened, and then it stays shut.
    pass(server, 899);
    mei.slay(last);
    EXPECT_FALSE(mei.hear(protocolno::COMMON_ECTYPE_COMPLETE).isNothing());
    EXPECT_FALSE(mei.hear(protocolno::COMMON_SCENE_FAIL_UI).isNothing());
    EXPECT_TRUE(mei.hear(protocolno::COMMON_ACTIVE_DOOR).isNothing());
}

TEST_F(PracticeFightTest, TimedMonstersComeAsOftenAsTheirRowSays) {
    enter();
    goToTheKeep();
    EXPECT_EQ(mei.wave().length(), 2u);
    // Beyond the two that stand there from the start, nothing comes until the clock has run.
    EXPECT_TRUE(mei.wave().isNothing());
    pass(server, 100);
    // A timing_monster_count of 2 brings the monster of column 70 twice; the boss of column 80
    // follows, and after it nothing more.
    for (const int column : {70, 70, 80}) EXPECT_EQ(mei.wave()[1][4].whole(), column);
    EXPECT_TRUE(mei.wave().isNothing());
}

TEST_F(PracticeFightTest, TheBossEndsItAndTheResultCountsAllThatWasGained) {
    const std::int64_t exp = mei.has("exp");
    enter();
    goToTheKeep();
    const Value wave = mei.wave();
    mei.strike(wave[1][1]);
    EXPECT_EQ(monsterHp(), Value::list({wave[1][1], 0, true}));
    // The guard was not struck. It falls because the boss has fallen.
    EXPECT_EQ(monsterHp(), Value::list({wave[2][1], 0}));
    const Value result = mei.told(protocolno::COMMON_ECTYPE_RESULT);
    const auto things = [](int id, int count) { return Value::list({Value::list({id, count})}); };
    EXPECT_EQ(result["map_id"].whole(), Keep);
    // 1000 for the level and 5 for each of the three foes on the first map. The guard that fell
    // with the boss adds nothing, which also makes the stones 3 * 2 = 6.
    EXPECT_EQ(result["expGain"].whole(), 1015);
    EXPECT_EQ(result["money"].whole(), 160);
    EXPECT_EQ(result["rewardsTable"], things(Stone, 6));
    EXPECT_EQ(result["soulTable"], things(12010001, 2));
    EXPECT_EQ(result["reward_first"], things(Stone, 10));
    EXPECT_EQ(result["chapter_reward"], things(Stone, 100));
    EXPECT_EQ(mei.told(protocolno::SCENE_STATISTICS_UPDATE)["scene_type_one"][Drill][2].whole(), 3);
    EXPECT_EQ(mei.has("exp"), exp + 1015);
    EXPECT_EQ(mei.record()["souls"]["owned"][12010001].whole(), 2);

    mei.suffer();
    // Once the level is won, blows against him are no longer counted, so no hit points are told.
    EXPECT_EQ(ownHp(), -1);
    // Longer than the whole limit, to show that neither the failure nor the timed monsters come
    // after a victory.
    pass(server, 900);
    EXPECT_TRUE(mei.hear(protocolno::COMMON_SCENE_FAIL_UI).isNothing());
    EXPECT_TRUE(mei.wave().isNothing());
    EXPECT_EQ(mei.goBack(), MoyaTown);
}

TEST_F(PracticeFightTest, GettingUpCostsMoneyAndAStar) {
    enter();
    // Whoever is alive cannot get up.
    EXPECT_TRUE(mei.getUp().isNothing());
    mei.suffer();
    // The second blow meets a dead man, so die_count below stays at 1.
    mei.suffer();
    EXPECT_EQ(ownHp(), 0);
    const Value offer = mei.told(protocolno::COMMON_SCENE_CAN_RESURGENCE);
    EXPECT_TRUE(offer["can_resurgence"].flag());
    EXPECT_EQ(offer["die_count"].whole(), 1);
    // One coin short of the price is refused, and the exact price leaves him with 0.
    mei.hold("money", offer["cost_money"].whole() - 1);
    EXPECT_TRUE(mei.getUp().isNothing());
    mei.hold("money", offer["cost_money"].whole());
    EXPECT_EQ(mei.getUp()[9], mei.sceneRecord[9]);
    EXPECT_EQ(mei.has("money"), 0);
    EXPECT_TRUE(mei.told(protocolno::BUFF_CHANGE_INFOR)[mei.id].has(70000021));
    EXPECT_EQ(mei.told(protocolno::BUFF_REMOVE_INFOR)[mei.id], Value::list({70000021}));

    // The ids of the first wave; 1 belongs to the jar.
    for (const int monster : {2, 3}) mei.strike(monster);
    mei.slay(mei.wave());
    mei.hear(protocolno::COMMON_ACTIVE_DOOR);
    mei.triesMap(Keep);
    mei.arrive();
    mei.strike(mei.wave()[1][1]);
    const Value result = mei.told(protocolno::COMMON_ECTYPE_RESULT);
    EXPECT_EQ(result["dieCount"].whole(), 1);
    // One death costs a star, 2 instead of 3, and the first reward of 100 stones is paid for a
    // flawless pass alone.
    EXPECT_EQ(result["chapter_reward"].size(), 0u);
    EXPECT_EQ(mei.record()["copies"][Drill][2].whole(), 2);
}

TEST_F(PracticeFightTest, GettingUpGrowsDearerUpToTheThirdFall) {
    enter();
    mei.hold("money", 1000000);
    std::vector<std::int64_t> prices;
    for (int fall = 0; fall < 5; ++fall) {
        mei.suffer();
        prices.push_back(mei.told(protocolno::COMMON_SCENE_CAN_RESURGENCE)["cost_money"].whole());
        ASSERT_FALSE(mei.getUp().isNothing());
    }
    const std::int64_t first = prices[0];
    EXPECT_GT(first, 0);
    // The price is the first one times the number of falls, but at most times three: if the first
    // were 100, they would be 100, 200, 300, 300, 300.
    EXPECT_EQ(prices, (std::vector{first, 2 * first, 3 * first, 3 * first, 3 * first}));
}

TEST_F(PracticeFightTest, GettingUpIsNotSoldForTheLastSeconds) {
    enter();
    for (const bool isNearTheEnd : {false, true}) {
        // After 875 of the 900 seconds the offer still comes; 15 seconds later it does not.
        pass(server, isNearTheEnd ? 15 : 875);
        mei.suffer();
        EXPECT_EQ(mei.hear(protocolno::COMMON_SCENE_CAN_RESURGENCE).isNothing(), isNearTheEnd);
        if (!isNearTheEnd) mei.getUp();
    }
}

TEST_F(PracticeFightTest, APassiveSavesOnlyWhoHasItAndThenRests) {
    const auto claim = [&] {
        enter();
        // The client merely claims the skill. The server looks into the record, so without the
        // skill there he dies all the same.
        mei.say(protocolno::COMMON_SCENE_PLAYER_PASSIVE_SKILL,
                Value::list({Value::list({mei.id, "26029001"})}));
        mei.suffer();
    };
    claim();
    EXPECT_EQ(ownHp(), 0);
    mei.goBack();

    // Skill 990000 at level 1 leads to row 990001 of TB_skill_lev, which names the passive.
    mei.record().at("skills").set(990000, 1);
    claim();
    EXPECT_TRUE(mei.told(protocolno::BUFF_CHANGE_INFOR)[mei.id].has(70000022));
    // An actionParam of 25 leaves him a quarter of his full hit points, rounded down.
    EXPECT_EQ(ownHp(), std::floor(mei.sceneRecord[9].number() / 4));
    // Well within the skillCD of 60, so this blow kills.
    mei.suffer();
    EXPECT_EQ(ownHp(), 0);
    EXPECT_EQ(mei.told(protocolno::BUFF_REMOVE_INFOR)[mei.id], Value::list({70000022}));
}

TEST_F(PracticeFightTest, WhenTheTimeIsUpItIsLost) {
    enter();
    const Value wave = mei.wave();
    pass(server, 880);
    EXPECT_TRUE(mei.hear(protocolno::COMMON_SCENE_FAIL_UI).isNothing());
    pass(server, 10);
    EXPECT_FALSE(mei.hear(protocolno::COMMON_SCENE_FAIL_UI).isNothing());
    // The lost fight takes no more blows, so no monster's hit points are told.
    mei.slay(wave);
    EXPECT_TRUE(monsterHp().isNothing());
}

TEST_F(PracticeFightTest, AFightEndsWithItsLastMember) {
    enter();
    // A weak pointer, since a shared one would itself keep the place alive.
    const std::weak_ptr<Place> left = server.playing(mei.id)->where.place;
    mei.goBack();
    EXPECT_TRUE(left.expired());
    enter();
    const std::weak_ptr<Place> cut = server.playing(mei.id)->where.place;
    server.setMood(Server::Mood::Gone);
    EXPECT_TRUE(cut.expired());
    // Longer than a fight can last, so whatever the ended server might still have waiting would
    // come due here.
    pass(server, 1000);
}

TEST_F(PracticeFightTest, AFlawlessLevelCanBeSwept) {
    const auto sweep = [&](int runs) {
        return mei.tries(protocolno::COMMON_SCENE_MOPUP,
                         Value::table({{"chapter_id", Drill}, {"num", runs}}));
    };
    // A sweep needs a flawless pass on record, and there is none yet.
    EXPECT_EQ(sweep(1), msgno::SCENE_NOT_STARS);
    enter();
    win();
    mei.goBack();
    mei.hold("energy", 6);
    EXPECT_EQ(sweep(5), msgno::SCENE_NOT_ENERGY);
    // Five runs would cost 35. 30 pays for four of them, 4 * 7 = 28, so four are made and 2 are
    // left.
    mei.hold("energy", 30);
    EXPECT_EQ(sweep(-1), msgno::FAILED);
    const std::int64_t exp = mei.has("exp");
    EXPECT_EQ(sweep(5), msgno::SUCCESS);
    const Value runs = mei.told(protocolno::COMMON_SCENE_MOPUP_RESULT);
    EXPECT_EQ(runs.length(), 4u);
    // A swept run counts the guard as well: four foes with 2 stones each make 8, and 1000 + 4 * 5
    // makes 1020 experience.
    EXPECT_EQ(runs[4]["goodsTable"][1], Value::list({Stone, 8}));
    EXPECT_EQ(mei.has("exp"), exp + 4 * 1020);
    EXPECT_EQ(mei.has("energy"), 2);
}

TEST(PracticeStoryTest, EveryLevelCanBeFoughtToItsEnd) {
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 130);
    mei.record().set("copies", {});
    // Carried from level to level, because a level without a place of its own to return to sends
    // him to the last town he was in.
    int home = MoyaTown;
    std::vector<int> story;
    for (const game::GamecharpterRow* chapter : server.tables().TB_gamecharpter.byId())
        story.insert(story.end(), chapter->charpterLevelID.begin(), chapter->charpterLevelID.end());
    for (const int id : story) {
        SCOPED_TRACE(id);
        const game::GamelevelRow* level = server.tables().TB_gamelevel.find(id);
        mei.hold("energy", 100);
        ASSERT_EQ(mei.triesLevel(level->fubenID), msgno::SUCCESS);
        for (const int map : level->levelID) {
            // The first map is entered with the level itself; the others each need the door of the
            // map before.
            if (map != level->levelID.front()) {
                ASSERT_EQ(mei.triesMap(map), msgno::SUCCESS);
            }
            ASSERT_EQ(mei.arrive(), map);
            mei.clearMap();
        }
        ASSERT_FALSE(mei.hear(protocolno::COMMON_ECTYPE_RESULT).isNothing());
        if (level->clearBackPosition.x > 0) home = level->clearBackCity;
        EXPECT_EQ(mei.goBack(), home);
    }
    EXPECT_EQ(mei.triesLevel(18110001), msgno::SCENE_CLOSED);
}

TEST(PracticeStoryTest, FoesCountForTheQuestThatAsksForThemFelledOrSwept) {
    constexpr int FewerStitches = 16010011;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 60);
    const int level = server.tables().TB_plotQuest.find(FewerStitches)->follow;
    const auto isDoneBy = [&](const std::function<void()>& clear) {
        mei.accept(FewerStitches);
        clear();
        return mei.hasDone(FewerStitches);
    };
    // The sweep can come first because the record that Adventurer starts with is left alone here,
    // and it already allows one. Setting copies empty, as other tests do, would have it refused.
    EXPECT_TRUE(isDoneBy([&] {
        const Value once = Value::table({{"chapter_id", level}, {"num", 1}});
        EXPECT_EQ(mei.tries(protocolno::COMMON_SCENE_MOPUP, once), msgno::SUCCESS);
    }));
    EXPECT_TRUE(isDoneBy([&] {
        mei.triesLevel(level);
        mei.arrive();
        mei.clearMap();
    }));
}

TEST(PracticeStoryTest, ALevelCountsForTheQuestThatAsksForIt) {
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 1);
    const auto quests = server.tables().TB_plotQuest.byId();
    // The result of find is used unchecked, so the packaged tables must hold a quest that follows
    // this level.
    const int quest = (*std::ranges::find(quests, 18010001, &game::PlotQuestRow::follow))->refid;
    mei.accept(quest);
    mei.triesLevel(18010001);
    mei.arrive();
    mei.clearMap();
    mei.hear(protocolno::COMMON_ECTYPE_RESULT);
    EXPECT_TRUE(mei.hasDone(quest));
}

}  // namespace practice

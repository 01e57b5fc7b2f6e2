/*
 * Plays through elite levels, world events, maze floors and world bosses, and checks who may
 * enter, what counts, and how winners and losers are paid. The fixture gives each test a fresh
 * server, whose clock starts at Noon, and mei, a hero of level 60; some tests add further heroes
 * to the same server. A fight mostly runs in one order: ask to enter, arrive on the map, then
 * clear it, strike or suffer, and go back. Tests move the clock themselves, since rounds, days,
 * weeks and time limits decide much of the outcome, and read what the server tells unasked with
 * told and hear.
 */
#include <algorithm>

#include "practice/quests/Goals.h"
#include "practice/residents/Residents.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {

namespace {

/// A Wednesday.
const game::Time Noon = game::MkTime(2024, 5, 1, 12, 0, 0);
// Times count in seconds, so offsets from Noon read as hours of the clock: Noon + 12 * AnHour is
// midnight and Noon + 17 * AnHour is five in the morning.
constexpr game::Time AnHour = 3600;

class PracticeChallengeTest : public testing::Test {
protected:
    static int triesElite(Adventurer& who) {
        return who.tries(protocolno::CHANLLENGE_CREAM_INSTANCE,
                         Value::table({{"copy_id", 18050001}}));
    }
    int triesEvent() {
        return mei.tries(protocolno::WORLD_EVENTS_CHALLENGE, Value::table({{"id", 16030001}}));
    }
    // Looks at the first event of the list. The tests below expect 0 while it is untried in this
    // round, 2 once it is lost and 1 once it is won.
    int eventState() {
        return whole(mei.ask(protocolno::WORLD_EVENTS_QUERY_LIST)["p"][1]["state"]);
    }
    int triesFloor(int floor) {
        return mei.triesToEnter(protocolno::MAZE_LOGIN_IN_LEV, Value::table({{"maze_lev", floor}}));
    }
    Value answerTimeOut(int answer) {
        return mei.ask(protocolno::MAZE_TIME_OUT_RESPONSE, Value::table({{"ret", answer}}));
    }
    // The request names the boss's map and not the boss, so the map is looked up first. The boss
    // must be in the table, as the row is used unchecked.
    int triesBoss(Adventurer& who, int boss) {
        const int map = server.tables().TB_worldboss.find(boss)->mapID;
        return who.tries(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", map}}));
    }
    // Gives one status for each boss in the order of the answer. The tests expect 2 for the boss
    // about to begin, 1 for one being fought, 0 for one that is over and -1 for one whose turn has
    // not come.
    std::vector<int> bossStatuses() {
        std::vector<int> statuses;
        for (const auto& [boss, state] :
             mei.ask(protocolno::CHECK_WORLDBOSSS_INFO)["p"].entries()) {
            statuses.push_back(whole(state["status"]));
        }
        return statuses;
    }
    int secondsTold() { return whole(mei.told(protocolno::COMMON_ECTYPE_OVER_TYPE)["limit_time"]); }
    // Enters while the boss is still about to begin, waits out the 15 seconds before the fight and
    // returns the boss's row as the 240 seconds start. Field 1 of the row is the target that
    // strike takes, and field 3 is what the tests measure blows by. It uses EXPECT because ASSERT
    // cannot stand in a function that returns a value.
    Value meetBoss(int boss) {
        EXPECT_EQ(triesBoss(mei, boss), msgno::SCENE_ENTER_SUC);
        mei.arrive();
        EXPECT_GT(mei.company(), 2u);
        EXPECT_EQ(secondsTold(), 15);
        pass(server, 15);
        EXPECT_EQ(secondsTold(), 240);
        return mei.wave()[1];
    }

    // Must be declared before mei, who is built on it: members are made in this order and
    // destroyed in the reverse one.
    Server server{{.tables = packagedTables(), .now = Noon}};
    Adventurer mei{server, 60};
};

}  // namespace

TEST_F(PracticeChallengeTest, TheFirstRecordOfAnEliteLevelIsSomebodysWhoMayEnterIt) {
    const auto& residents = server.shared<Residents>();
    const Value levels = mei.ask(protocolno::PUSH_CREAM_INSTANCE_INFO)["p"];
    for (const game::CreamlevelRow& level : server.tables().TB_creamlevel) {
        const std::string holder = levels[level.fubenID]["min_time"][1].text();
        // The record gives only a name, so it is enough that one resident of that name has the
        // level needed.
        EXPECT_TRUE(std::ranges::any_of(Residents::all(), [&](std::int64_t id) {
            return residents.nameOf(id) == holder && residents.levelOf(id) >= level.needLevel;
        })) << level.fubenName;
    }
}

TEST_F(PracticeChallengeTest, EliteLevelsKeepRecordsAndAllowFiveTriesADay) {
    const auto state = [&] { return mei.ask(protocolno::PUSH_CREAM_INSTANCE_INFO)["p"][18050001]; };
    EXPECT_EQ(state()["my_min_time"].whole(), -1);
    ASSERT_EQ(triesElite(mei), msgno::SUCCESS);
    EXPECT_EQ(mei.told(protocolno::CHANGE_SCENE_EXTRA_DATA)["cream_left_times"].whole(), 4);
    mei.arrive();
    pass(server, 20);
    mei.clearMap();
    const Value result = mei.told(protocolno::COMMON_ECTYPE_RESULT);
    EXPECT_NEAR(result["time"].number(), 20, 2);
    EXPECT_EQ(result["chapter_reward"].length(), 1u);
    mei.goBack();
    EXPECT_FALSE(mei.hear(protocolno::OPEN_CREAM_INSTANCE).isNothing());
    EXPECT_EQ(state()["star"].whole(), 3);
    // Qing takes 30 seconds where mei took 20, so the common record must keep mei's name and time.
    Adventurer qing(server, 61);
    triesElite(qing);
    qing.arrive();
    pass(server, 30);
    qing.clearMap();
    EXPECT_EQ(state()["min_time"], Value::list({mei.name(), result["time"]}))
        << "who is slower takes it from nobody";

    // One try is spent, so the loop uses the other four and the sixth entry is refused. These four
    // are lost on purpose: a lost try costs as much as a won one.
    for (int left = 4; left > 0; --left) {
        ASSERT_EQ(triesElite(mei), msgno::SUCCESS);
        mei.arrive();
        mei.suffer();
        // The fallback of true makes a missing field fail the test, so the server has to say
        // outright that there is no getting up.
        EXPECT_FALSE(
            mei.told(protocolno::COMMON_SCENE_CAN_RESURGENCE)["can_resurgence"].flag(true));
        EXPECT_TRUE(mei.getUp().isNothing());
        mei.goBack();
    }
    EXPECT_EQ(triesElite(mei), msgno::SCENE_NOT_TIMES);
    // At midnight the five tries are back, and the hero is told so without asking.
    server.setTime(Noon + 12 * AnHour);
    EXPECT_EQ(mei.told(protocolno::CHANGE_SCENE_EXTRA_DATA)["cream_left_times"].whole(), 5);
    EXPECT_EQ(triesElite(mei), msgno::SUCCESS);
}

TEST_F(PracticeChallengeTest, EachKindOfFightCountsForItsDailyGoalAndAnEliteLevelForItsQuest) {
    constexpr int OldRed = 16010007;
    mei.accept(OldRed);
    // The counters are kept under the number of the Goal, hence the cast.
    const auto timesCounted = [&](Goal goal) {
        return mei.record()["goals"]["done"][static_cast<int>(goal)].whole();
    };
    // Sweeping a chapter counts as clearing it, though the hero does not enter its map.
    mei.ask(protocolno::COMMON_SCENE_MOPUP, Value::table({{"chapter_id", 18010002}, {"num", 1}}));
    EXPECT_EQ(timesCounted(Goal::StoryCleared), 1);

    triesElite(mei);
    mei.arrive();
    mei.clearMap();
    EXPECT_EQ(timesCounted(Goal::EliteEntered), 1);
    EXPECT_TRUE(mei.hasDone(OldRed));
    mei.goBack();

    mei.ask(protocolno::TEAM_CREATE, Value::list({35, 1}));
    mei.told(protocolno::TEAM_CHANGE_READY);
    mei.say(protocolno::TEAM_START_FIGHT);
    mei.arrive();
    // The fight is not won here, because entering with a team is enough for this goal.
    EXPECT_EQ(timesCounted(Goal::TeamEntered), 1);
    mei.goBack();

    const Value rivals = mei.ask(protocolno::ARENA_RANDOM_PEOPLE)["p"]["people"];
    mei.ask(protocolno::ARENA_FIGHT_PEOPLE, rivals[1]);
    EXPECT_EQ(timesCounted(Goal::ArenaFought), 1);
}

TEST_F(PracticeChallengeTest, AnEventIsLostByDyingAndWonOnceARound) {
    EXPECT_EQ(eventState(), 0);
    EXPECT_FALSE(mei.told(protocolno::WORLD_EVENTS_BROADCAST)["name"].text().empty());
    ASSERT_EQ(triesEvent(), msgno::SCENE_ENTER_SUC);
    mei.arrive();
    const game::WorldEventRow& event = *server.tables().TB_worldEvent.find(16030001);
    // Every death but the last lets the hero get up: with a dieCount of 3, deaths 1 and 2 would
    // offer it and death 3 would not.
    for (int death = 1; death <= event.dieCount; ++death) {
        mei.suffer();
        const bool mayGetUp = mei.hear(protocolno::COMMON_SCENE_CAN_RESURGENCE).isTable();
        EXPECT_EQ(mayGetUp, death < event.dieCount);
        // Sent after the last death too, where asking to get up must not avert the loss.
        mei.say(protocolno::COMMON_SCENE_REBIRTH);
    }
    EXPECT_FALSE(mei.hear(protocolno::COMMON_SCENE_FAIL_UI).isNothing());
    mei.goBack();
    EXPECT_EQ(eventState(), 2);

    const std::int64_t boundGold = mei.has("lock_gold");
    // A lost event may be tried again in the same round; only a win closes it.
    ASSERT_EQ(triesEvent(), msgno::SCENE_ENTER_SUC);
    mei.arrive();
    mei.clearMap();
    const Value things = mei.told(protocolno::COMMON_ECTYPE_RESULT)["rewardsTable"];
    EXPECT_TRUE(std::ranges::any_of(things.entries(), [&](const Value::Entry& thing) {
        return thing.second[1].whole() == event.giftId;
    }));
    EXPECT_EQ(mei.told(protocolno::WORLD_EVENTS_BROADCAST)["name"], mei.name());
    EXPECT_GT(mei.has("lock_gold"), boundGold);
    mei.goBack();
    EXPECT_EQ(eventState(), 1);
    EXPECT_EQ(triesEvent(), msgno::WORLD_EVENTS_DONE);
    // Four in the afternoon begins a new round, which opens the event again.
    server.setTime(Noon + 4 * AnHour);
    EXPECT_EQ(eventState(), 0);
}

TEST_F(PracticeChallengeTest, AFightCountsForTheDayOrRoundInWhichItWasBegun) {
    // The fight begins two seconds before the round ends and is won in the next one. The winner
    // still sees the result, but the new round's event stays untried.
    server.setTime(Noon + 4 * AnHour - 2);
    ASSERT_EQ(triesEvent(), msgno::SCENE_ENTER_SUC);
    mei.arrive();
    server.setTime(Noon + 4 * AnHour);
    mei.clearMap();
    EXPECT_FALSE(mei.hear(protocolno::COMMON_ECTYPE_RESULT).isNothing());
    mei.goBack();
    EXPECT_EQ(eventState(), 0);

    // Ten seconds before five in the morning, when the maze's day ends. The sweep passes the first
    // eight floors, without which floor 9 would be refused.
    server.setTime(Noon + 17 * AnHour - 10);
    mei.ask(protocolno::MAZE_AUTO);
    ASSERT_EQ(triesFloor(9), msgno::SUCCESS);
    mei.arrive();
    server.setTime(Noon + 17 * AnHour);
    mei.clearMap();
    pass(server, 3);
    EXPECT_EQ(mei.told(protocolno::MAZE_PASS)["win"].whole(), msgno::SUCCESS);
    const Value maze = mei.told(protocolno::MAZE_UPDATE);
    EXPECT_EQ(maze["history_lev"].whole(), 9);
    // The floor counts for the best ever reached but not for the new day. The fallback of -1 keeps
    // a missing field from passing as 0.
    EXPECT_EQ(maze["today_lev"].whole(-1), 0);
    mei.goBack();
    EXPECT_EQ(mei.ask(protocolno::MAZE_AUTO)["p"].length(), 9u);
}

TEST_F(PracticeChallengeTest, AnEventMayAskForMoreThanItsFoes) {
    Adventurer qing(server, 125);
    const auto enters = [&](int event) {
        EXPECT_EQ(qing.tries(protocolno::WORLD_EVENTS_CHALLENGE, Value::table({{"id", event}})),
                  msgno::SCENE_ENTER_SUC);
        qing.arrive();
    };
    const auto isWon = [&] { return !qing.hear(protocolno::COMMON_ECTYPE_RESULT).isNothing(); };
    const auto isLost = [&] { return !qing.hear(protocolno::COMMON_SCENE_FAIL_UI).isNothing(); };
    const auto standsAt = [&](const engine::Point& place) {
        qing.say(protocolno::COMMON_CHANGE_POS, Value::table({{"x", place.x}, {"y", place.y}}));
    };

    // A letter arrives with whoever stands before the right person.
    const auto& letter = *server.tables().TB_worldEvent.find(16030006);
    // The event's condition holds the person's id as a number, while that table is keyed by text.
    const auto& reader = *server.tables().TB_npc.find(std::to_string(letter.conditionData.front()));
    enters(letter.id);
    // The bounds are tried from both sides: 400 away is too far and 100 is near enough.
    standsAt(reader.position - engine::Point{400, 0});
    EXPECT_FALSE(isWon());
    standsAt(reader.position - engine::Point{100, 0});
    EXPECT_TRUE(isWon());
    qing.goBack();

    // Company must not fall, whatever else is won.
    enters(16030008);
    qing.strike(qing.wave()[1][1]);
    EXPECT_TRUE(isLost());
    qing.goBack();

    // Blood may be lost, but not too much at once.
    enters(16030009);
    const double life = qing.sceneRecord[9].number();
    qing.suffer(life * 0.2);
    EXPECT_FALSE(isLost());
    // A negative amount gives the blood back, so the next loss is 40 percent taken at once from
    // full life and not 60 percent in all. The limit thus lies above 20 and at or below 40
    // percent.
    qing.suffer(-life * 0.2);
    qing.suffer(life * 0.4);
    EXPECT_TRUE(isLost());
    qing.goBack();

    // The end of the night is what one has waited for, and that of a ship's stay is not.
    const auto waits = [&](int event) {
        enters(event);
        // Waits just as long as the event's own row allows, so the same running out of time wins
        // one event and loses the other.
        pass(server, server.tables().TB_worldEvent.find(event)->timeLimit);
    };
    waits(16030010);
    EXPECT_TRUE(isWon());
    qing.goBack();
    waits(16030012);
    EXPECT_TRUE(isLost());
}

TEST_F(PracticeChallengeTest, FloorsOpenOneByOneAndOnlyTheBestOfADayCounts) {
    EXPECT_EQ(triesFloor(2), msgno::SCENE_NOT_PASSED);
    EXPECT_EQ(triesFloor(0), msgno::SCENE_CLOSED);
    // Plays floor 1 once and returns the verdict, which is read after three more seconds. Losing a
    // single point of life is enough to count as hurt.
    const auto passFirst = [&](bool isHurt) {
        EXPECT_EQ(triesFloor(1), msgno::SUCCESS);
        mei.arrive();
        if (isHurt) mei.suffer(1);
        mei.clearMap();
        pass(server, 3);
        return mei.told(protocolno::MAZE_PASS);
    };
    const Value hurt = passFirst(true);
    EXPECT_EQ(hurt["win"].whole(), msgno::SUCCESS);
    EXPECT_EQ(hurt["point"][4].whole(), 0);
    EXPECT_EQ(hurt["reward"].length(), 0u);
    const Value unhurt = passFirst(false);
    EXPECT_GT(unhurt["point"][4].whole(), 0);
    EXPECT_EQ(unhurt["reward"].length(), 1u);
    EXPECT_EQ(passFirst(true)["reward"].length(), 0u);
    const Value maze = mei.told(protocolno::MAZE_UPDATE);
    // Three runs were won, but the day's total is that of the unhurt one alone: results of the
    // same floor are not added up, and the worse run that followed does not lower it.
    EXPECT_EQ(maze["total_point"], unhurt["point"][1]);
    EXPECT_EQ(maze["maze"][1], Value::list({1, 1, unhurt["point"][1]}));

    ASSERT_EQ(triesFloor(2), msgno::SUCCESS);
    mei.arrive();
    // The hero dies first and the foes fall afterwards, before the verdict is told. The order
    // matters, as the death must decide it.
    mei.suffer();
    // What he has thrown still flies.
    mei.clearMap();
    pass(server, 3);
    EXPECT_EQ(mei.told(protocolno::MAZE_PASS)["win"].whole(), msgno::FAILED);
}

TEST_F(PracticeChallengeTest, TimeOnAFloorCanBeBought) {
    const int price = server.tables().TB_maze.find(18025001)->cost_gold;
    triesFloor(1);
    mei.arrive();
    // Time cannot be bought before the floor's 120 seconds have run out.
    EXPECT_EQ(answerTimeOut(1)["r"].whole(), msgno::FAILED);
    pass(server, 120);
    EXPECT_EQ(mei.told(protocolno::MAZE_TIME_OUT)["scene_id"].whole(), 18025001);
    // One gold too few is refused without ending the floor, and the exact price is enough and
    // leaves nothing.
    mei.hold("gold", price - 1);
    EXPECT_EQ(answerTimeOut(1)["r"].whole(), msgno::SCENE_NOT_GOLD);
    mei.hold("gold", price);
    const int bought = whole(answerTimeOut(1)["p"]["add_time"]);
    EXPECT_EQ(mei.has("gold"), 0);
    // The question comes again before the bought time is over: it is there 11 seconds before the
    // end, while the floor is not yet lost. Unanswered for 10 seconds more, it costs the floor.
    pass(server, bought - 11);
    EXPECT_TRUE(mei.hear(protocolno::MAZE_PASS).isNothing());
    EXPECT_FALSE(mei.hear(protocolno::MAZE_TIME_OUT).isNothing());
    pass(server, 10);
    EXPECT_EQ(mei.told(protocolno::MAZE_PASS)["win"].whole(), msgno::FAILED);

    // Who has won in the time that he has bought has won.
    triesFloor(1);
    mei.arrive();
    Value foes = mei.wave();
    pass(server, 120);
    mei.hold("gold", price);
    answerTimeOut(1);
    // Starts with the wave taken on arrival and goes on until no further wave comes, so the floor
    // is won by killing and within the bought time.
    for (; foes.isTable(); foes = mei.wave()) mei.slay(foes);
    pass(server, 10);
    EXPECT_EQ(mei.told(protocolno::MAZE_PASS)["win"].whole(), msgno::SUCCESS);
    EXPECT_TRUE(mei.hear(protocolno::MAZE_PASS).isNothing());
}

TEST_F(PracticeChallengeTest, WhatAFloorPromisesIsInTheBag) {
    const game::MazeRow& floor = *server.tables().TB_maze.find(18025005);
    // The row's reward has three parts, and they are paid at different moments: the second by the
    // daily sweep, the first and third for clearing the floor itself.
    const auto& [forSkin, forTheDay, forHaste] = floor.maze_reward;
    const int bags = mei.carries(forTheDay.at(0).id);
    const int stones = mei.carries(forSkin.at(0).id);
    mei.ask(protocolno::MAZE_AUTO);
    EXPECT_EQ(mei.told(protocolno::MAZE_UPDATE)["today_lev"].whole(), 8);
    EXPECT_EQ(mei.carries(forTheDay[0].id), bags + forTheDay[0].count);
    ASSERT_EQ(triesFloor(floor.lev), msgno::SUCCESS);
    mei.arrive();
    mei.clearMap();
    // Checked before the three seconds pass, because the things must be in the bag as soon as the
    // floor is cleared and not only when the verdict lists them.
    EXPECT_EQ(mei.carries(forSkin[0].id), stones + forSkin[0].count);
    pass(server, 3);
    EXPECT_EQ(mei.told(protocolno::MAZE_PASS)["reward"].length(), forSkin.size() + forHaste.size());

    // An update may take floors that he has passed.
    mei.goBack();
    mei.record().at("maze").set("history_lev", 1000);
    // The record now points far beyond the last floor, so the sweep has to stop at the end of the
    // table. The eight floors already swept today are not swept again.
    EXPECT_EQ(mei.ask(protocolno::MAZE_AUTO)["p"].length(), server.tables().TB_maze.size() - 8);
}

TEST_F(PracticeChallengeTest, TheLabyrinthIsSweptEachDayAndPaysEachWeek) {
    const auto maze = [&] { return mei.ask(protocolno::MAZE_GET_DATA)["p"]; };
    const auto place = [&] {
        return mei.ask(protocolno::MAZE_GET_RANKING)["p"]["myranking"][1].whole();
    };
    EXPECT_EQ(place(), 0);
    // From Wednesday noon, three days and five hours lead to Saturday at five in the afternoon,
    // when the week is paid. A minute's difference is allowed.
    EXPECT_NEAR(maze()["reward_time"].number(), (3 * 24 + 5) * AnHour, 60);
    EXPECT_EQ(mei.ask(protocolno::MAZE_AUTO)["p"].length(), 8u);
    EXPECT_EQ(mei.tries(protocolno::MAZE_AUTO), msgno::MAZE_NOT_AUTO);
    const std::int64_t points = maze()["total_point"].whole();

    // At four in the morning it is still the old day, and at five the sweep is free again and its
    // points are added to those of the day before.
    server.setTime(Noon + 16 * AnHour);
    EXPECT_EQ(maze()["today_lev"].whole(), 8);
    server.setTime(Noon + 17 * AnHour);
    EXPECT_EQ(mei.tries(protocolno::MAZE_AUTO), msgno::SUCCESS);
    EXPECT_EQ(maze()["total_point"].whole(), 2 * points);

    EXPECT_EQ(mei.ask(protocolno::MAZE_GET_RANKING)["p"]["ranking"].length(), 100u);
    // The place is read before the week ends, since its end takes the points away. The text means
    // "place number so-and-so", as the letter words it.
    const std::string reached = "第" + std::to_string(place()) + "名";
    server.setTime(Noon + (3 * 24 + 5) * AnHour);
    const Value letter = mei.told(protocolno::MAIL_SEND_TO_PLAYER)["mail"];
    EXPECT_NE(letter["words"].text().find(reached), std::string::npos);
    EXPECT_GT(letter["money"].whole(), 0);
    EXPECT_EQ(maze()["total_point"].whole(), 0);
}

TEST_F(PracticeChallengeTest, AMazeWeekEndsForEverybodyAtOnceAndGivesEachPlaceOnce) {
    // The best hero lives only inside this lambda, so he is no longer playing when the week ends;
    // his id is kept to find his record. The points are set by hand to fix the order of the first
    // two places.
    const std::int64_t first = [&] {
        Adventurer best(server, 130);
        best.ask(protocolno::MAZE_AUTO);
        best.record().at("maze").set("total_point", 1000000);
        return best.id;
    }();
    mei.ask(protocolno::MAZE_AUTO);
    mei.record().at("maze").set("total_point", 900000);
    server.setTime(Noon + (3 * 24 + 5) * AnHour);
    EXPECT_NE(mei.told(protocolno::MAIL_SEND_TO_PLAYER)["mail"]["words"].text().find("第2名"),
              std::string::npos);
    // A second letter would mean that the place was paid twice.
    EXPECT_TRUE(mei.hear(protocolno::MAIL_SEND_TO_PLAYER).isNothing());
    const Value away = server.world().player(first);
    EXPECT_EQ(away["maze"]["total_point"].whole(), 0);
    EXPECT_TRUE(std::ranges::any_of(away["mail"].entries(), [](const Value::Entry& letter) {
        return letter.second["words"].text().find("第1名") != std::string::npos;
    }));
}

TEST_F(PracticeChallengeTest, ABossIsAlwaysAboutToBeginAndFallsToTheResidents) {
    EXPECT_EQ(bossStatuses(), (std::vector{2, -1, -1, -1}));
    EXPECT_EQ(triesBoss(mei, 2), msgno::SCENE_CLOSED);
    const Value boss = meetBoss(1);
    EXPECT_EQ(bossStatuses(), (std::vector{1, -1, -1, -1}));

    Adventurer qing(server, 20);
    ASSERT_EQ(triesBoss(qing, 1), msgno::SCENE_ENTER_SUC);
    qing.arrive();
    // The same boss shows a smaller figure to a hero of level 20 than to mei at level 60, so the
    // row depends on who looks.
    EXPECT_LT(qing.wave()[1][3].number(), boss[3].number());

    Adventurer fang(server, 61);
    ASSERT_EQ(triesBoss(fang, 1), msgno::SCENE_ENTER_SUC);
    fang.arrive();
    fang.strike(boss[1], boss[3].number() / 5);
    fang.goBack();

    // A blow of nothing does not make qing a fighter: she sees the result later but gets neither
    // money nor things.
    qing.strike(boss[1], 0);
    const std::int64_t money = mei.has("money");
    const std::int64_t skill = fang.has("SP");
    mei.strike(boss[1], boss[3].number() / 2);
    mei.ask(protocolno::COMMON_DO_HEART);
    const Value race = mei.told(protocolno::PUSH_WORLDBOSSS_INFO)["action"];
    EXPECT_EQ(race["rank"][1]["player_name"], mei.name());
    EXPECT_GT(race["total_hurt"].number(), race["self_hurt"].number());

    // No hero strikes during these 70 seconds, so what is left of the boss must fall to the
    // residents.
    pass(server, 70);
    const Value result = mei.told(protocolno::COMMON_ECTYPE_RESULT);
    // Awards are listed by place from 0, so mei as first gets awards[0] and fang as second gets
    // awards[1].
    const auto& awards = (*server.tables().TB_worldbossServer.begin()).boss_awards;
    EXPECT_EQ(result["money"].whole(), 2 * awards[0].third) << "twice that of a boss of level 30";
    EXPECT_GE(mei.has("money"), money + result["money"].whole());
    EXPECT_EQ(result["rewardsTable"].length(), 1u);
    EXPECT_EQ(mei.told(protocolno::ITEM_GIFT_OPEN).size(), 1u) << "no client shows that list";
    EXPECT_FALSE(result["laster_kill_player_name"].text().empty());
    const Value onlookers = qing.told(protocolno::COMMON_ECTYPE_RESULT);
    EXPECT_EQ(onlookers["money"].whole(-1), 0);
    EXPECT_EQ(onlookers["rewardsTable"].length(), 0u);
    const Value letter = fang.told(protocolno::MAIL_SEND_TO_PLAYER)["mail"];
    EXPECT_EQ(letter["money"].whole(), 2 * awards[1].third)
        << "who has struck and gone is paid, too";
    EXPECT_EQ(letter["item"].length(), 1u);
    EXPECT_GT(fang.has("SP"), skill);
    EXPECT_EQ(bossStatuses(), (std::vector{0, 2, -1, -1}));
    // The third one's hour, as the screen names it, begins for those who look on too.
    server.setTime(Noon + 5 * AnHour + AnHour / 2);
    Value news;
    // Skips news of other bosses. It also stops when no news is left, and then the check below
    // fails instead of the loop running on.
    do {
        news = mei.told(protocolno::PUSH_WORLDBOSSS_INFO)["action"];
    } while (news.isTable() && news["wid"].whole() != 3);
    EXPECT_EQ(news["status"].whole(), 2);
    EXPECT_EQ(bossStatuses(), (std::vector{0, 0, 2, -1}));
}

TEST_F(PracticeChallengeTest, ABossFallsAlsoWhenAllPlayersHaveGoneAndPaysThem) {
    const Value boss = meetBoss(1);
    // A single point of damage gives a claim to a share. 220 seconds are fewer than the 240 of the
    // fight, so the boss falls before time is up.
    mei.strike(boss[1], 1);
    mei.goBack();
    pass(server, 220);
    EXPECT_GT(mei.told(protocolno::MAIL_SEND_TO_PLAYER)["mail"]["money"].whole(), 0);
    EXPECT_EQ(bossStatuses(), (std::vector{0, 2, -1, -1}));
}

TEST_F(PracticeChallengeTest, WhoHasFallenBeforeABossAndComesBackCanGetUp) {
    meetBoss(1);
    mei.suffer();
    mei.goBack();
    // Mei comes back still fallen, so the offer to get up has to be made again on arrival; without
    // it she could not go on.
    triesBoss(mei, 1);
    mei.arrive();
    EXPECT_TRUE(mei.told(protocolno::COMMON_SCENE_CAN_RESURGENCE)["can_resurgence"].flag());
    EXPECT_TRUE(mei.getUp().isTable());
}

TEST_F(PracticeChallengeTest, WhoseLineEndsWithTheLastBlowIsPaidOnce) {
    const Value boss = meetBoss(1)[1];
    // Held by pointer so that the line can be cut with reset in the middle of the test, straight
    // after the last blow. The id is copied first, as the stored record is all that remains of
    // her.
    auto qing = std::make_unique<Adventurer>(server, 60);
    ASSERT_EQ(triesBoss(*qing, 1), msgno::SCENE_ENTER_SUC);
    qing->arrive();
    const Value before = qing->record();
    const std::int64_t id = qing->id;
    qing->strike(boss);
    qing.reset();
    server.step(1);
    const Value after = server.world().player(id);
    EXPECT_GT(after["basic"]["money"].whole(), before["basic"]["money"].whole());
    // Her money has grown and no letter has come: she is paid into her record or by mail, but not
    // by both.
    EXPECT_EQ(after["mail"].size(), before["mail"].size());
}

TEST_F(PracticeChallengeTest, TheLastBossComesBackUntilTheTimeIsUp) {
    // The last boss has his turn only after the other three, so each of them is felled with one
    // blow first.
    for (int boss = 1; boss <= 3; ++boss) {
        mei.strike(meetBoss(boss)[1]);
        mei.goBack();
    }
    const Value boss = meetBoss(4)[1];
    // One has struck him, and loads his map again when he falls.
    Adventurer qing(server, 61);
    triesBoss(qing, 4);
    qing.arrive();
    qing.strike(boss, 1);
    qing.goBack();
    // She has asked to enter again but does not arrive until the boss has fallen, so no map of
    // hers can show the result.
    triesBoss(qing, 4);
    mei.strike(boss);
    const Value victory = mei.told(protocolno::COMMON_ECTYPE_RESULT);
    EXPECT_EQ(victory["laster_kill_player_name"], mei.name());
    EXPECT_TRUE(qing.hear(protocolno::COMMON_ECTYPE_RESULT).isNothing()) << "she gets a letter";
    EXPECT_TRUE(qing.told(protocolno::MAIL_SEND_TO_PLAYER).isTable());
    qing.arrive();
    EXPECT_EQ(mei.wave().length(), 1u);
    pass(server, 190);
    Value last;
    // Each return of the boss is a wave of its own, with a new target. Reading on to the newest
    // one makes the next blow land on the boss who stands now.
    for (Value wave = mei.wave(); wave.isTable(); wave = mei.wave()) last = wave[1][1];
    mei.strike(last, 1);
    server.step(1);
    const int trophy = whole(victory["rewardsTable"][1][1]);
    const int trophies = mei.carries(trophy);
    const std::int64_t money = mei.has("money");
    pass(server, 40);
    // Results of bosses felled in the meantime carry a rewardsTable and are skipped; the one told
    // when time runs out has none.
    const auto lastResult = [](Adventurer& who) {
        Value result = who.told(protocolno::COMMON_ECTYPE_RESULT);
        while (result.has("rewardsTable")) result = who.told(protocolno::COMMON_ECTYPE_RESULT);
        return result;
    };
    const Value result = lastResult(mei);
    EXPECT_TRUE(result["world_boss_time_over"].flag());
    EXPECT_GT(result["money"].whole(), 0);
    EXPECT_EQ(mei.has("money"), money + result["money"].whole());
    EXPECT_EQ(mei.carries(trophy), trophies) << "he still stands";
    EXPECT_EQ(lastResult(qing)["money"].whole(-1), 0) << "she has struck none since";
    // After the last boss the round starts over, with the first one about to begin.
    EXPECT_EQ(bossStatuses(), (std::vector{2, -1, -1, -1}));
}

}  // namespace practice

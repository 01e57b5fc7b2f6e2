/*
 * Plays a hero through the daily challenges, elite copies, the world map, world events and world
 * bosses, by taps and server messages written as short scripts. A test logs in first, since the
 * pushes and screens need a hero, then drives the game with play() and reads widgets or the shared
 * managers behind the<...>(). Scripts check both what is shown and which requests went out.
 * Managers are sometimes changed directly, to reach a state that play would take long to bring
 * about.
 */
#include "engine/widget/ListView.h"
#include "src/state/copies/EliteMgr.h"
#include "src/state/copies/WorldEventMgr.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/quests/OpenIconMgr.h"
#include "src/ui/items/Entrances.h"
#include "tests/ui/copies/Challenger.h"

namespace game {
namespace {

class ChallengesTest : public Challenger {};
// Adds nothing to the fixture, but gives the tests that go through a whole fight a suite name of
// their own, by which a test filter can take or leave them.
class ChallengesLongTest : public Challenger {};

TEST_F(ChallengesTest, TheHubOpensOnlyWhatIsUnlocked) {
    logIn("小梅");
    // With this name in the open list img_item_3 leads on to UILabyrinth, while the tap at 205 320
    // must send no request for elite copies.
    the<OpenIconMgr>().insertToOpenList("dixiamigong");
    play(R"(
        server pushes CHANGE_SCENE_EXTRA_DATA {"cream_left_times": 4, "team_left_times": 2}
        wait 0.1
        open UIDailyChallenge
    )");
    // The two counts in the push differ, 4 and 2, so that a tile reading the wrong one would show.
    EXPECT_EQ(partOf(&part("img_item_2"), "lb_leftCount")->shownText(), "2");
    play(R"(
        expect no img_leftBg
        tap 205 320
        expect unsent PUSH_CREAM_INSTANCE_INFO
        tap img_item_3
        wait for UILabyrinth
        tap btn_back
        tap btn_exit
        wait until gone UIDailyChallenge
    )");
}

TEST_F(ChallengesLongTest, AnEliteCopyIsFoughtFromTheMenuAndItsScreenComesBackWithTheRecord) {
    logInAsHero(60);
    play(R"(
        tap meiritiaozhan
        tap img_item_1
        wait for UIEliteCopy
        expect no hasRewardIcon
        tap challengeBtn
        expect sent CHANLLENGE_CREAM_INSTANCE {"copy_id": 18050001}
    )");
    winAndReturn();
    play("wait for UIEliteCopy\n expect hasRewardIcon\n expect hasRewardIcon2\n expect star3");
    // After his first win the best record is his own, so it must read as his name, a space and the
    // same text as his own record.
    EXPECT_EQ(textOf("maxRecord"), the<DTRole>().name + " " + textOf("myRecord"));
}

TEST_F(ChallengesTest, TheEliteScreenBeginsOnTheLevelThatWasAskedForAndShowsTheLastChosenBoss) {
    logInAsHero(20);
    // The level is asked for before the screen exists; the screen must pick it up when it opens,
    // instead of beginning on the first chapter.
    the<EliteEntrance>().goToEliteLevel(18050002);
    play("wait for UIEliteCopy");
    const auto nameOf = [](int id) { return the<Tables>().TB_creamlevel.find(id)->fubenName; };
    EXPECT_EQ(textOf("fubenName"), nameOf(18050002));
    play("tap text 第一章");
    EXPECT_EQ(textOf("fubenName"), nameOf(18050001));
    play("tap text 第二章\n wait 0.5");
    EXPECT_EQ(textOf("fubenName"), nameOf(18050002));
    // The chapter has changed twice by now. A single child shows that the earlier figure was taken
    // out and not left under the new one.
    EXPECT_EQ(part("bgArmature").children().size(), 1u);
    EXPECT_EQ(textOf("myRecord"), "无");
    play("tap item1");
    EXPECT_NE(the<UIMgr>().getTopUIType(), "UIEliteCopy");
    the<UIMgr>().close();
    play("wait 0.1\n tap returnBtn\n wait until gone UIEliteCopy");
    // Leaving the screen puts the choice back to 0, so the level asked for above does not linger
    // in the manager.
    EXPECT_EQ(the<EliteMgr>().selectFubenID, 0);
}

TEST_F(ChallengesTest, AnEliteChallengeNeedsLevelEnergyAndATryInThatOrder) {
    logInAsHero(20);
    play("server sets energy 9\n server pushes OPEN_CREAM_INSTANCE {}\n wait for UIEliteCopy");
    // Level, energy and tries are now all short for the second copy. The script lifts one
    // hindrance at a time, so each text proves its place in the order: the first copy passes on
    // level but fails on energy 9, and energy 10 then uncovers the lack of tries.
    the<EliteMgr>().remain_times = 0;
    play(R"(
        tap KnobbleIcon 2
        tap challengeBtn
        wait for text 等级不足，不能挑战
        tap KnobbleIcon 1
        tap challengeBtn
        wait for text 体力不足，不能挑战
        server sets energy 10
        tap challengeBtn
        wait for text 挑战次数不足，不能挑战
        expect unsent CHANLLENGE_CREAM_INSTANCE
    )");
    // An empty count is not the same as 0: when the number of tries is unknown, the challenge is
    // sent and the server decides.
    the<EliteMgr>().remain_times.reset();
    play("server silent\n tap challengeBtn\n expect sent CHANLLENGE_CREAM_INSTANCE");
}

// The first request gets no answer, and until 12 seconds have passed a second tap sends nothing,
// even though the server answers again. That lock keeps a slow answer from being asked for twice,
// and it must wear off by itself or the tile would stay dead.
TEST_F(ChallengesTest, ATileWhoseAnswerWasLostWorksAgainAfterTheNextHeartbeat) {
    logInAsHero(60);
    play(R"(
        open UIDailyChallenge
        wait 1
        server silent
        tap img_item_1
        expect sent PUSH_CREAM_INSTANCE_INFO
        server good
        tap img_item_1
        expect unsent PUSH_CREAM_INSTANCE_INFO
        wait 12
        tap img_item_1
        wait for UIEliteCopy
    )");
}

TEST_F(ChallengesTest, TheMapLeadsToOpenTownsAfterAQuestion) {
    logInAsHero(20);
    play(R"(
        open UIWorldMap
        expect sign
        # What comes while it is open counts the next time.
        server pushes WORLD_MAP_UPDATE [18029000]
        tap tingchao
        wait for text 是否前往 【听潮港】
        tap text 确定
        expect sent COMMON_SCENE_CHANGE {"map_id": 18029001}
    )");
    ASSERT_TRUE(passUntil([] { return the<SceneMgr>().getSceneId() == 18029001; }));
    // The same update came earlier while the map was open and did not count then. Now it arrives
    // first, with 0.2 seconds to be taken in, and the sign is gone when the map opens.
    play("server pushes WORLD_MAP_UPDATE [18029000]\n wait 0.2\n open UIWorldMap\n expect no sign");
    EXPECT_FALSE(part("tingchao").isBright());
    EXPECT_TRUE(part("moya").isTouchEnabled());
}

TEST_F(ChallengesLongTest, AWorldEventIsWonAndThenStandsLastWithItsStamp) {
    logInAsHero(60);
    play(R"(
        tap meiritiaozhan
        tap img_item_4
        wait for worldRightCellPanel
        expect no we_state
        tap worldRightCellPanel 2
    )");
    // The title is kept now because winning moves the event to another place in the list, where
    // its old index would find a different one.
    const std::string chosen = textOf("title");
    play("tap worldE_start_btn");
    winAndReturn();
    play("open UIWorldEvent\n wait for worldRightCellPanel");
    const auto& cells = static_cast<engine::ListView&>(part("mEventListView")).items();
    std::vector<int> degrees;
    for (const auto& cell : cells) {
        degrees.push_back(the<Tables>().TB_worldEvent.find(std::stoi(cell->name()))->degree);
    }
    // The last cell is the event just won and is left out. Read backwards from the one before it,
    // the degrees must not fall, so from the top they go from high to low: 5, 3, 1 and then the
    // won 4 would pass.
    EXPECT_TRUE(std::is_sorted(degrees.rbegin() + 1, degrees.rend()));
    EXPECT_EQ(partOf(cells.back().get(), "worldRightCell_title")->shownText(), chosen);
    EXPECT_TRUE(partOf(cells.back().get(), "we_state")->isVisible());
}

TEST_F(ChallengesTest, TheLastThreeRumoursRunEvenWhenTheListIsRefused) {
    logInAsHero(60);
    const auto tell = [this](const char* name) {
        push(protocolno::WORLD_EVENTS_BROADCAST,
             Value::table({{"name", name}, {"id", 16030001}, {"item_id", 14020402}}));
    };
    for (const char* name : {"甲", "乙", "丙", "丁"}) tell(name);
    play("server answers WORLD_EVENTS_QUERY_LIST 2\n open UIWorldEvent\n wait 0.2");
    tell("戊");
    EXPECT_EQ(the<WorldEventMgr>().getBroadCastData().size(), 3u);
    const engine::Node& marquee = *part("mLDListView").children().front();
    // The manager keeps three rumours, so the screen opened with 乙, 丙 and 丁. The fifth, 戊, came
    // while it was open and joined the row as a fourth, although the manager had dropped 乙 by
    // then. Hence 丙 stands at index 1.
    ASSERT_EQ(marquee.children().size(), 4u);
    EXPECT_EQ(static_cast<engine::Widget&>(*marquee.children()[1]).shownText(),
              "传闻 丙 在 百妖夜行 里获得 中级强化石");
    passSeconds(marquee.contentSize().width / 100);
    EXPECT_GT(marquee.x(), 0);
    play("tap worldE_start_btn\n expect unsent WORLD_EVENTS_CHALLENGE\n tap worldE_back_btn");
}

TEST_F(ChallengesTest, TheBossScreenGoesToTheLastOpenBossOrTheNextToCome) {
    struct Case {
        std::array<int, 4> states;
        int chosen;
        bool canJoin;
    };
    logInAsHero(60);
    // The server refuses the list, so no boss has a state yet and a tap may choose none.
    play("server answers CHECK_WORLDBOSSS_INFO 2\n open UIWorldBoss");
    play("tap boss_2\n expect no chose_2\n expect no join");
    // A 0 marks a boss who is over and -1 one still to come; both 1 and 2 can be joined. In the
    // last row the first and third are open, and the later one is chosen. Without an open boss the
    // choice falls on the first -1, or on boss 1 when all are over.
    for (const Case& c : {Case{{0, -1, 2, -1}, 3, true},
                          {{0, 0, 0, 0}, 1, false},
                          {{0, -1, -1, -1}, 2, false},
                          {{1, -1, 1, -1}, 3, true}}) {
        Value states = Value::list({});
        for (const int status : c.states) states.append(Value::table({{"status", status}}));
        push(protocolno::CHECK_WORLDBOSSS_INFO, states);
        EXPECT_TRUE(part("chose_" + std::to_string(c.chosen)).isVisible()) << c.chosen;
        EXPECT_EQ(part("join").isVisible(), c.canJoin);
        EXPECT_EQ(part("over_1").isVisible(), c.states[0] == 0);
        // Boss 4 is not open in any row, so join must vanish. The tap also leaves the choice on 4,
        // so the next push has to move it.
        play("tap boss_4\n expect chose_4\n expect no join");
    }
}

TEST_F(ChallengesLongTest, AWorldBossIsJoinedFromTheMenuAndLeftAfterHisFall) {
    logInAsHero(60);
    play("tap shijieboss\n tap join\n expect sent COMMON_SCENE_ENTER_WORLDBOSS");
    slayUntil([] { return the<UIMgr>().isExistConfirm(); });
    // The same comes after a closing cut-scene.
    the<UIMgr>().closeConfirm();
    the<SceneMgr>().plotEndPlayCallback(Plots::END);
    play("wait 0.1\n expect no UILevelClearing\n tap text 确定");
    awaitTown();
}

}  // namespace
}  // namespace game

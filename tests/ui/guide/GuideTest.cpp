/*
 * Checks how guides are armed, queued, shown, suspended and finished, using small tables that most
 * tests write before the hero logs in. writeGuides() lays down conditions and steps; beginInTown()
 * and beginInBamboo() then log in and lead to where the guide starts. Two views have to be kept
 * apart: shownStep() tells what lies on the screen, 0 for nothing, while guide().step() tells
 * where the manager stands, shown or not. Which guides are finished is read from the server's
 * record through truth("guide").
 */
#include <regex>

#include "engine/input/Keys.h"
#include "src/base/config.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/quests/TaskMgr.h"
#include "src/ui/quests/UITask.h"
#include "src/world/role/FightGuide.h"
#include "src/world/things/Barrier.h"
#include "tests/ui/guide/Guided.h"

namespace game {
namespace {

/// With guides of its own, so that no designer's change can upset it.
class GuideTest : public Guided {
protected:
    // A condition says what arms a guide and names its first step; a step points back to it by
    // conditionId. read() returns its complaints, so a slip in a test's own table shows up here
    // and not as a puzzling failure later.
    static void writeGuides(const std::string& conditions, const std::string& steps) {
        const std::vector<std::string> none;
        EXPECT_EQ(the<Tables>().TB_newGuideCondition.read(conditions), none);
        EXPECT_EQ(the<Tables>().TB_newGuide.read(steps), none);
    }

    /// The bag's button leads to the bag; level 30 has a guide of one step, the quest screen of two.
    static void writeTownGuides() {
        // Guide 1 runs 11, 12, 13 and crosses from the main screen into the bag, guide 2 is step
        // 21 alone, guide 3 runs 31, 32. The hole of step 11 covers x 930 to 1026 and y 20 to 116,
        // so its middle is 978, 66.
        writeGuides(R"(
id | conditionType | buttonIcon | roleLevel | firstGuideId | firstGuideUI
1  | icon          | beibao     |           | 11           | UIMain
2  | level         |            | 30        | 21           | UIMain
3  | screen        |            |           | 31           | UITask
)",
                    R"(
id | conditionId | guideUI | nextStepId | enterFlag | isOpenMenu | isGuideSuspend | operateX | operateY | operateW | operateH
11 | 1           | UIMain  | 12         |           | 1          |                | 930      | 20       | 96       | 96
12 | 1           | UIBag   | 13         |           |            | 1              | 0        | 0        | 40       | 40
13 | 1           | UIBag   |            | last      |            |                | 0        | 0        | 40       | 40
21 | 2           | UIMain  |            | last      |            |                | 500      | 580      | 40       | 40
31 | 3           | UITask  | 32         |           |            |                | 0        | 0        | 40       | 40
32 | 3           | UITask  |            | last      |            |                | 0        | 0        | 40       | 40
)");
    }

    // Only sends the notice of a new level: rise(31) tells of a rise from 30 to 31.
    static void rise(int level) {
        the<NotifyMgr>().push(DTRole::LEVEL_UP,
                              Value::table({{"before", level - 1}, {"level", level}}));
    }
    // The first call arms the guide whose buttonIcon is beibao, the second lets the main screen
    // show what is armed for it.
    static void unlockBag() {
        guide().checkGuideCondition(NEW_ICONOPEN, "beibao");
        guide().checkIfOpenGuide("UIMain");
    }

    /// A newcomer, whose bag has the first place of the menu, at the first of these steps.
    void beginInTown() {
        writeTownGuides();
        logIn("小梅");
        unlockBag();
        awaitStep(11);
    }

    /// `steps` of the guide `id`, which begins with the first of the story's dungeons.
    void beginInBamboo(int id, int firstStep, const std::string& steps) {
        // The condition gets the number id, so the steps passed in have to carry the same number
        // as their conditionId.
        writeGuides(std::to_string(id) + "\n    conditionType: scene\n    gameLevel: 18020001\n" +
                        "    firstGuideId: " + std::to_string(firstStep) + "\n",
                    steps);
        logInUnguided(20);
        enterQuietly();
    }

    static NewGuideMgr& guide() { return the<NewGuideMgr>(); }
    static bool hasMonsters() {
        return !the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER).empty();
    }
    static std::size_t countShown(const std::string& className) {
        // Counts by class, not by the node's name, among all that is shown.
        return std::ranges::count(engine::allShown(), className, &engine::Node::className);
    }
};

TEST_F(GuideTest, OnlyAWholeTapInTheHoleGetsThroughAndEndsTheStep) {
    beginInTown();
    // None of these may count. renwu lies outside the hole, and 936 is only 6 past its left edge
    // at 930, still on the rim. The first drag starts in the middle and ends outside, the second
    // goes the other way round.
    play(R"(
        expect sent PLAYER_SET_NEWBIE_GUIDE_INFOR {"guide_id": 1, "guide_type": 2}
        tap renwu
        tap 936 66
        drag 978 66 to 700 300 in 0.2
        drag 700 300 to 978 66 in 0.2
    )");
    EXPECT_FALSE(the<UIMgr>().isExistUI());
    EXPECT_EQ(shownStep(), 11);
    EXPECT_TRUE(guide().checkIfInNewGuide());
    tapHole();
    EXPECT_TRUE(isOpen("UIBag"));
    EXPECT_EQ(shownStep(), 12);
}

TEST_F(GuideTest, ATapOnANewSkillGoesToNobodyBehindIt) {
    writeTownGuides();
    // The same hole over the same button as in the test above, but with a skill tip. There the tap
    // opened the bag; here it may only end the step.
    the<Tables>().TB_newGuide.read(R"(
id | conditionId | guideUI | enterFlag | isOpenMenu | operateX | operateY | operateW | operateH | uiTips
11 | 1           | UIMain  | last      | 1          | 930      | 20       | 96       | 96       | (guideSkillTips, skills: (1: ((0, 2), 1102)))
)");
    logIn("小梅");
    unlockBag();
    awaitStep(11);
    tapHole();
    EXPECT_EQ(shownStep(), 0);
    EXPECT_FALSE(isOpen("UIBag"));
}

TEST_F(GuideTest, ASuspendingStepLocksTheScreenUntilItIsToldToGoOnOrHasWaitedLong) {
    // Each round has a hero of its own, because the guide finished in the first would not begin
    // again for the same one.
    for (const bool isTold : {true, false}) {
        writeTownGuides();
        logIn(isTold ? "小梅" : "小兰");
        unlockBag();
        awaitStep(11);
        tapHole();
        // The first tap ends step 11 and opens the bag, the second ends step 12, which suspends
        // the guide. From then on nothing is shown, yet the tap on btnReturn must not close the
        // bag.
        tapHole();
        play("tap btnReturn\nwait 1\nexpect UIBag");
        EXPECT_EQ(shownStep(), 0);
        if (isTold) {
            the<NotifyMgr>().push(NewGuideMgr::ContinueGuide);
        } else {
            // With the second already waited above, this makes 5.5 seconds, by which time the
            // guide has to go on unasked.
            passSeconds(4.5);
        }
        EXPECT_EQ(shownStep(), 13);
        tapHole();
        play("tap btnReturn\nwait until gone UIBag");
        EXPECT_TRUE(truth("guide")["finished"].has(1));
    }
}

TEST_F(GuideTest, AGuideThatWasBrokenOffBeginsAnewAtTheNextLoginAndAFinishedOneNever) {
    beginInTown();
    tapHole();
    tapHole();
    // The connection is lost while the guide is suspended after step 12, so it is not finished and
    // starts again at 11, not at 13.
    play("server cuts\nwait for UIConfirm\nwait 5\ntap BtnConfirm\nwait until gone UIBag");
    // The town may be there before the server tells of it.
    server->setManner(practice::Manner::all().at("slow"));
    logIn("小梅");
    awaitStep(11);

    tapHole();
    tapHole();
    // Step 13 is shown but not tapped before the next login, and still the guide must not return:
    // the step with enterFlag last settles it by coming up.
    awaitStep(13);
    logIn("小梅");
    unlockBag();
    passSeconds(1);
    EXPECT_EQ(shownStep(), 0);
    EXPECT_FALSE(guide().checkIfInNewGuide());
}

TEST_F(GuideTest, GuidesOfTheTownWaitForEachOtherAndStepAsideForScreens) {
    beginInTown();
    the<UIMgr>().openConfirm("", {});
    passSeconds(0.1);
    EXPECT_EQ(shownStep(), 0) << "a question comes first";
    the<UIMgr>().closeConfirm();
    passSeconds(0.1);
    // Level 31 also meets the condition for level 30. Guide 2 is armed by this but has to queue
    // behind guide 1, and its step 21 appears only at the end of the test.
    rise(31);
    EXPECT_EQ(shownStep(), 11);
    play("open UIBagBatchSale\nwait 0.1");
    EXPECT_EQ(shownStep(), 0);
    the<UIMgr>().close();
    awaitStep(11);

    play("open UITask");
    // A guide that belongs to the open screen goes ahead of the town's guide, which waits until
    // the screen is closed.
    awaitStep(31);
    guide().breakGuideAndSend();
    EXPECT_EQ(shownStep(), 0);
    the<UIMgr>().close();
    awaitStep(11);
    // The hole of step 11 can be tapped to effect only when the screen above the button has really
    // gone.
    play("wait until gone UITask");
    tapHole();
    awaitStep(12);
    // With its screen gone, this one holds nobody up.
    the<UIMgr>().closeAll();
    awaitStep(21);
}

TEST_F(GuideTest, AStepLiesOverItsScreenAlsoWhenThatIsClosedAndOpenedAgain) {
    beginInTown();
    tapHole();
    awaitStep(12);
    the<UIMgr>().close();
    passSeconds(0.5);
    // Guide 1 is the only one armed here, so step 12 keeps its turn while the bag is closed. In
    // the test before, another guide was waiting and took over.
    play("open UIBag");
    awaitStep(12);
    tapHole();
    awaitStep(13);
}

TEST_F(GuideTest, ALevelClosesNoScreenOnWhichAGuideIsShown) {
    writeTownGuides();
    the<Tables>().TB_newGuide.read(R"(
id | conditionId | guideUI | nextStepId | enterFlag | isOpenMenu | operateX | operateY | operateW | operateH
21 | 2           | UIMain  | 22         |           | 1          | 930      | 20       | 96       | 96
22 | 2           | UIBag   |            | last      |            | 0        | 0        | 40       | 40
)");
    logIn("小梅");
    rise(30);
    awaitStep(21);
    tapHole();
    awaitStep(22);
    // Step 22 lies on the bag, so closing the bag for the new level would take the guide's own
    // screen away.
    rise(31);
    EXPECT_TRUE(isOpen("UIBag"));
    EXPECT_EQ(shownStep(), 22);
}

TEST_F(GuideTest, AGuideThatIsOverBeforeItsTurnHasComeNeverComes) {
    writeTownGuides();
    logIn("小梅");
    // The open bag keeps step 11 from being shown, so the guide is armed but has not had its turn
    // when the news comes.
    play("open UIBag");
    unlockBag();
    passSeconds(0.2);
    // guide_list has the numbers of finished guides as its keys; here guide 1 is reported as done.
    push(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR,
         Value::table({{"guide_list", Value::table({{1, 1}})}}));
    the<UIMgr>().closeAll();
    passSeconds(1);
    EXPECT_EQ(shownStep(), 0);
}

TEST_F(GuideTest, AQuestHandedInBeginsItsGuideFromTheTrackerAndFromItsScreen) {
    constexpr int Quest = 16010001;
    writeGuides(R"(
id | conditionType | finishQuestId | firstGuideId | firstGuideUI
1  | finish        | 16010001      | 11           | UIMain
)",
                "id | conditionId | guideUI\n11 | 1 | UIMain\n");
    // An empty way opens nothing, so the quest is handed in with only the tracker there; the
    // second round has the quest screen open.
    for (const char* way : {"", "open UITask"}) {
        logInUnguided(60);
        setTruth("quests",
                 Value::table({{Quest, Value::table({{"state", QUEST_STATUS_COMPLETE}})}}));
        play(way);
        the<TaskMgr>().sendTaskFinish(Quest);
        awaitStep(11);
        endServer();
    }
}

TEST_F(GuideTest, AnAcceptedQuestLeadsOnAtOnce) {
    writeGuides("1\n    conditionType: screen\n    firstGuideUI: UITask\n    firstGuideId: 11\n",
                R"(
id | conditionId | guideUI | nextStepId | isGuideSuspend
11 | 1           | UITask  | 12         | 1
12 | 1           | UITask  |            |
)");
    logInUnguided(20);
    const Value offered = Value::table({{"state", QUEST_STATUS_AVAILABLE}});
    setTruth("quests", Value::table({{16010001, offered}}));
    // Changing the server's record alone tells the client nothing. The list has to be sent before
    // the screen can offer the quest.
    push(protocolno::QUEST_QUERY_LIST, truth("quests"), msgno::QUEST_LIST_SUC);
    play("open UITask");
    awaitStep(11);
    // One second is too short for a suspended guide to go on by itself, so step 12 can only have
    // come because the quest was accepted.
    play("tap Task_AcceptTask_Button\nwait 1");
    EXPECT_EQ(shownStep(), 12);
}

TEST_F(GuideTest, AStepInTownDoesNotFlashBetweenTwoScreens) {
    beginInTown();
    for (int screen = 0; screen < 2; ++screen) {
        play("open UIBagBatchSale\nwait 0.1");
        the<UIMgr>().close();
        passSeconds(0.1);
        // A tenth of a second after a screen has closed the step still holds back, so that a
        // second screen following at once does not make it blink.
        EXPECT_EQ(shownStep(), 0);
    }
    awaitStep(11);
}

TEST_F(GuideTest, AStepInTownWaitsForTheRewardsOfAQuestAndDoesNotFlickerForWhatComesLate) {
    writeTownGuides();
    logIn("小梅");
    UITaskAni::playEffectTaskCompleted(16000001);
    unlockBag();
    play("wait for flyingCell");
    EXPECT_EQ(shownStep(), 0);
    play("wait until gone flyingCell");
    awaitStep(11);
    // The same effect as before, now with the step already on show: rewards delay its coming but
    // do not take it away again.
    UITaskAni::playEffectTaskCompleted(16000001);
    play("wait for flyingCell");
    EXPECT_EQ(shownStep(), 11);
}

TEST_F(GuideTest, AStepOnTheOfferOfABetterPieceWaitsWithIt) {
    constexpr int Knife = 15090001;
    constexpr int FirstPiece = 2900001;
    // No guides are written in this test, so step 2900001 has to be in the tables as they are
    // loaded.
    logInUnguided(10);
    UITaskAni::playEffectTaskCompleted(16000001);
    const Value told = Value::table({{"bag_index", 1}, {"add_fighting", 5}});
    push(protocolno::PUSH_HIGHFIGHTING_EQUIP, Value::table({{Knife, told}}));
    play("wait for flyingCell");
    EXPECT_EQ(shownStep(), 0);
    play("wait until gone flyingCell");
    awaitStep(FirstPiece);
    play("expect wearBtn\nwait 0.5\npicture offer.png");
}

TEST_F(GuideTest, AStepWhoseOverlayWentWithTheTownComesAgain) {
    writeTownGuides();
    logInUnguided(20);
    play("open UIBag");
    // Level 29 arms nothing and leaves the bag open. Level 30 arms guide 2, whose step lies on the
    // main screen and steps aside for open screens, so its coming shows that the bag was closed
    // for it.
    rise(29);
    EXPECT_TRUE(isOpen("UIBag"));
    rise(30);
    awaitStep(21);
    enterBamboo();
    EXPECT_EQ(shownStep(), 0);
    enterBy(protocolno::COMMON_SCENE_CHANGE, {});
    awaitStep(21);
}

TEST_F(GuideTest, WhoeverIsCalledAwayFromANewButtonHasItsGuideInTheNextTownOrAtTheNextLogin) {
    writeTownGuides();
    for (const bool logsOut : {false, true}) {
        logInUnguided(20);
        the<OpenIconMgr>().openIconByLevel(-1, 0);
        passSeconds(1);
        // The button has been opened, but its guide has not begun after a second. That is the
        // moment at which he is called away.
        EXPECT_EQ(shownStep(), 0);
        if (logsOut) {
            logInAsHero(20);
        } else {
            enterBamboo();
            enterBy(protocolno::COMMON_SCENE_CHANGE, {});
        }
        awaitStep(11);
    }
}

TEST_F(GuideTest, TheNextInLineComesAtOnce) {
    writeTownGuides();
    logIn("小梅");
    // Armed before the bag's guide, so it is shown first; the order of arming decides, not the
    // number of the guide.
    guide().checkGuideCondition(NEW_ROLELEVEL, "30");
    unlockBag();
    awaitStep(21);
    tapHole();
    awaitStep(11);
}

TEST_F(GuideTest, WhatIsToldLateOfGuidesBeginsTheOneThatWasBrokenOffAndDropsNone) {
    writeTownGuides();
    logIn("小梅");
    // cur_guide names the guide that was under way. It starts from its first step even though no
    // condition has been met in this session.
    push(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR, Value::table({{"cur_guide", 1}}));
    awaitStep(11);
    const Value finished = Value::table({{3, 1}});
    push(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR, Value::table({{"guide_list", finished}}));
    passSeconds(0.5);
    EXPECT_EQ(shownStep(), 11);
}

TEST_F(GuideTest, WhoLeavesDuringAGuideHasTheNextInLineAtTheNextLogin) {
    writeTownGuides();
    logIn("小梅");
    guide().checkGuideCondition(NEW_ROLELEVEL, "30");
    unlockBag();
    // Step 21 is the last of its guide and is settled by being shown, so the next login goes on
    // with guide 1, which was still waiting.
    awaitStep(21);
    logIn("小梅");
    awaitStep(11);
    // One of a screen, with another step to come.
    play("open UITask");
    awaitStep(31);
    logIn("小梅");
    // The quest screen's guide does not come back here, because its screen is not open after the
    // login.
    awaitStep(11);
}

TEST_F(GuideTest, NothingIsArmedWhileTheGuideIsSwitchedOff) {
    writeTownGuides();
    logIn("小梅");
    the<Config>().CONFIG_SKIP_NEWGUIDE = true;
    unlockBag();
    // Asks the manager and not the screen, since an armed guide could be waiting without being
    // shown.
    EXPECT_FALSE(guide().checkIfInNewGuide());
}

TEST_F(GuideTest, TheHoleOfTheDailyQuestIsWhereTheListHasPutIt) {
    writeGuides(
        "1\n    conditionType: screen\n    firstGuideUI: UITask\n    firstGuideId: 600002\n",
        "600002\n    conditionId: 1\n    guideUI: UITask\n    isSpecialDeal: 1\n    operateW: 96\n"
        "    operateH: 96\n");
    logInUnguided(60);
    play("open UITask");
    awaitStep(600002);
    const engine::Point row = the<UIMgr>().get<UITask>()->getTaskPosByType(TASK_TYEP_DAILY);
    // Without this the comparison below could pass with both points at their default.
    EXPECT_NE(row, engine::Point());
    EXPECT_EQ((engine::Point{overlay()->hole.x, overlay()->hole.y}), row);
}

TEST_F(GuideTest, NobodyIsSentToSignInBeforeTheCalendarHasCome) {
    writeGuides(
        "1\n    conditionType: screen\n    firstGuideUI: UISign\n    firstGuideId: 11\n",
        "11\n    conditionId: 1\n    guideUI: UISign\n    operateW: 96\n    operateH: 96\n");
    logInUnguided(20);
    // On the slow server the screen opens before its days arrive. The step has to wait for them,
    // or its hole would lie over nothing.
    play("server slow\nopen UISign\nwait 0.5\nexpect no day1");
    EXPECT_EQ(shownStep(), 0);
    awaitStep(11);
    play("expect day1");
}

TEST_F(GuideTest, AHoleThatNoFingerFindsIsTheWholeScreen) {
    writeGuides("1\n    conditionType: screen\n    firstGuideUI: UITask\n    firstGuideId: 2\n",
                R"(
id | conditionId | guideUI | nextStepId | operateX | operateW | operateH
2  | 1           | UITask  | 3          | 40       | 0        | 96
3  | 1           | UITask  |            | 9300     | 96       | 96
)");
    logInUnguided(60);
    play("open UITask");
    // Step 2 has a hole of no width, step 3 one that begins at x 9300, far off the screen. The tap
    // at 568, 620 lies in neither, so it can end them only if the whole screen counts.
    for (const int step : {2, 3}) {
        awaitStep(step);
        play("tap 568 620");
        EXPECT_NE(shownStep(), step);
    }
}

// Step 1 ends on reaching 600, step 2 by button 1, which is the key k. What step 1 hides and the
// monsters it holds back stay away through step 2 as well.
constexpr const char* WalkThenStrike = R"(
1
    conditionId: 1
    guideUI: 18020001
    nextStepId: 2
    isGuideImmediate: 2
    endGuideCondition: position, 600
    sceneGuideEffect: ((26000027, action), (600, 130, 70))
    uiTips: (isloadMonster, 0), (colseButton, (-100, -101, -3))
2
    conditionId: 1
    guideUI: 18020001
    enterFlag: last
    isGuideImmediate: 2
    endGuideCondition: kind: button, button: 1
)";

TEST_F(GuideTest, AFightStepEndsByItsOwnDeedAloneAndADeathDoesNotLoseIt) {
    beginInBamboo(1, 1, WalkThenStrike);
    // k is the deed of step 2 and must not end step 1, which only asks him to walk.
    play("expect no btnBack\nexpect no btnAutoFight\nexpect no buttonA\npress k\nwait 2");
    EXPECT_EQ(shownStep(), 1);
    EXPECT_EQ(countShown("NewGuideEffect"), 1);

    hero().updateInfoInstance.addHurt(1e8);
    ASSERT_TRUE(passUntil([] { return isOpen("UIResurgence"); }));
    passSeconds(0.1);
    EXPECT_EQ(shownStep(), 0);
    // After his return he still has to walk to 600, and what the step had hidden stays hidden.
    play(
        "tap resurgenceBtn\nwait until gone UIResurgence\nwait 3\nhold d 2\nexpect no "
        "btnAutoFight");
    EXPECT_EQ(shownStep(), 2);
    EXPECT_EQ(countShown("NewGuideEffect"), 0);

    play("press l\nwait 1");
    EXPECT_EQ(shownStep(), 2);
    EXPECT_FALSE(hasMonsters());
    play("press k\nwait 1");
    EXPECT_TRUE(hasMonsters());
    EXPECT_TRUE(truth("guide")["finished"].has(1));
}

TEST_F(GuideTest, WhoeverWalksOnStandsWhereHeWasLedUntilTheMonstersCome) {
    // The first second lets a change of input take effect; only then is his x compared over half a
    // second. Walking here means getting further to the right.
    const auto isWalkingOn = [this] {
        passSeconds(1);
        const float before = hero().x();
        passSeconds(0.5);
        return hero().x() > before;
    };
    for (const bool hasKeys : {true, false}) {
        beginInBamboo(1, 1, WalkThenStrike);
        // The key or finger stays down until the end of the round. He has to stop at step 2
        // although it is held, and neither w nor a moved finger sets him going; once k has ended
        // the step, the same held input does.
        if (hasKeys) the<engine::Keys>().press('d');
        if (!hasKeys) play("finger down 300 134");
        awaitStep(2);
        EXPECT_FALSE(isWalkingOn());
        play(hasKeys ? "hold w 0.2" : "finger move 299 134");
        EXPECT_FALSE(isWalkingOn());
        play("press k");
        EXPECT_TRUE(isWalkingOn());
        if (hasKeys) the<engine::Keys>().release('d');
        if (!hasKeys) play("finger up");
    }
}

TEST_F(GuideTest, WhoeverWalksAlreadyIsNotAskedTo) {
    // Held from before the login, so that step 1, which asks for the stick as button -1, finds him
    // walking already.
    the<engine::Keys>().press('d');
    beginInBamboo(1, 1, R"(
id | conditionId | guideUI  | nextStepId | enterFlag | isGuideImmediate | endGuideCondition
1  | 1           | 18020001 | 2          |           | 2                | kind: button, button: -1
2  | 1           | 18020001 |            | last      | 2                | kind: button, button: 1
)");
    awaitStep(2);
    the<engine::Keys>().release('d');
}

TEST_F(GuideTest, TheOfferOfAutoFightIsTakenBackWhenNobodyWantsIt) {
    beginInBamboo(1, 1, R"(
id | conditionId | guideUI  | enterFlag | endGuideCondition
1  | 1           | 18020001 | last      | kind: button, button: 3
)");
    awaitStep(1);
    passSeconds(5);
    EXPECT_EQ(shownStep(), 1);
    // The offer is still there after 5 seconds and gone after 10. The guide counts as finished
    // although btnAutoFight was not tapped.
    passSeconds(5);
    EXPECT_EQ(shownStep(), 0);
    EXPECT_TRUE(truth("guide")["finished"].has(1));
}

TEST_F(GuideTest, WhoHadTheGuideLongAgoGetsAllThatItHasTakenBack) {
    beginInBamboo(1, 1, WalkThenStrike);
    // By now another step is current than the one that has hidden them.
    play("hold d 2\nexpect no btnBack\nexpect no btnAutoFight\nexpect no buttonA");
    // The news that guide 1 is finished arrives in the middle of it. The manager has to drop the
    // step and also bring back the buttons and the monsters.
    push(protocolno::PLAYER_GET_NEWBIE_GUIDE_INFOR,
         Value::table({{"guide_list", Value::table({{1, 1}})}}));
    EXPECT_EQ(guide().step(), nullptr);
    play("expect btnBack\nexpect buttonA\ntap btnAutoFight\nexpect close_auto\ntap close_auto");
    EXPECT_TRUE(passUntil(hasMonsters));
}

TEST_F(GuideTest, AStepLeftInOneDungeonHoldsAndHidesNothingElsewhere) {
    beginInBamboo(1, 1, WalkThenStrike);
    EXPECT_FALSE(hasMonsters());
    enterBy(protocolno::COMMON_SCENE_CHANGE, {});
    push(protocolno::COMMON_SCENE_IN_TOWN_OPEN_ARENA_UI, {});
    play("wait for UIPVP");
    enterLevel(18010002);
    EXPECT_TRUE(passUntil(hasMonsters));
    // In its own dungeon this walk would end step 1. Here the step stays current but has no hold
    // on buttons, monsters or the way he goes.
    play("expect btnBack\nexpect buttonA\nhold d 2");
    EXPECT_EQ(guide().step()->id, 1);
}

TEST_F(GuideTest, AStepThatNoOtherFollowsHereHoldsAndHidesNothingWhenItIsOver) {
    const std::string elsewhere = "3\n    conditionId: 1\n    guideUI: 18020002\n";
    // Three ways in which nothing follows here: a step that is in no table, one that belongs to
    // another dungeon, and the step itself. In each case ending step 1 has to give everything
    // back.
    for (const char* next : {"nextStepId: 404", "nextStepId: 3", "nextStepId: 1"}) {
        SCOPED_TRACE(next);
        beginInBamboo(
            1, 1,
            std::regex_replace(WalkThenStrike, std::regex("nextStepId: 2"), next) + elsewhere);
        play("wait 2\nexpect no btnBack\nexpect no buttonA");
        EXPECT_FALSE(hasMonsters());
        play("hold d 2\nexpect btnBack\nexpect btnAutoFight\nexpect buttonA");
        EXPECT_TRUE(passUntil(hasMonsters));
        endServer();
    }
}

TEST_F(GuideTest, AfterABarrierHasFallenTheNextStepWaitsForTheEndOfTheFight) {
    beginInBamboo(1, 2000001, R"(
id      | conditionId | guideUI  | nextStepId | endGuideCondition | sceneGuideEffect
2000001 | 1           | 18020001 | 2          | never             | ((26000027, action), (600, 130, 0))
2       | 1           | 18020001 | 3          | never
3       | 1           | UIMain   |            | tap
)");
    awaitStep(2000001);
    auto* barrier =
        static_cast<Barrier*>(the<SceneMgr>().getEntitiesByType(ENTITYTYPE::BARRIER).at(0));
    barrier->turnTo("die");
    passSeconds(1);
    EXPECT_EQ(shownStep(), 0);
    push(protocolno::COMMON_ECTYPE_COMPLETE, {});
    // Step 2 ends by never, so the manager does not wait for it: it already stands at step 3,
    // which belongs to the town, while 2 is still on show.
    EXPECT_EQ(shownStep(), 2);
    EXPECT_EQ(guide().step()->id, 3);
}

TEST_F(GuideTest, TheUltimateIsTaughtAfterTheFirstHitWithTheComboThatItNeeds) {
    beginInBamboo(40, 4000001, R"(
id      | conditionId | guideUI  | nextStepId | enterFlag | isGuideImmediate | endGuideCondition
4000001 | 40          | 18020001 | 4000002    |           | 0                | never
4000002 | 40          | 18020001 | 4000003    |           | 0                | kind: button, button: 0
4000003 | 40          | 18020001 |            | last      | 0                | never
)");
    EXPECT_EQ(shownStep(), 0);
    the<UIMainMgr>().onPlayerHit();
    EXPECT_EQ(shownStep(), 4000001);
    passSeconds(3.1);
    // A further hit does not bring the first step back.
    the<UIMainMgr>().onPlayerHit();
    EXPECT_EQ(shownStep(), 0);
    the<FightGuide>().checkSecondMonster();
    EXPECT_EQ(shownStep(), 4000002);
    // The combo is raised to 150 for him, so that he can carry out what step 4000002 asks with
    // buttonA.
    EXPECT_EQ(the<DTRole>().mHitCombo, 150);
    play("tap buttonA");
    EXPECT_EQ(shownStep(), 4000003);
    passSeconds(3.1);
    EXPECT_EQ(guide().step(), nullptr);
}

TEST_F(GuideTest, TheFirstDungeonsGuideGivesItsBuff) {
    constexpr int Tailwind = 70000022;
    beginInBamboo(10, 1, R"(
id | conditionId | guideUI  | endGuideCondition | addBuffId
1  | 10          | 18020001 | never             | 70000022
)");
    awaitStep(1);
    const BuffTable& buffs = the<SceneMgr>().getCurrentPlayer()->buffInfoInstance.buffData();
    // The hero's buffs are kept by group and not by their own number, so the group is looked up in
    // the table first.
    EXPECT_TRUE(buffs.contains(the<Tables>().TB_Buff.find(Tailwind)->group_id));
}

TEST_F(GuideTest, APassedDungeonArmsItsGuideAndAnOpenOneDoesNot) {
    writeGuides(R"(
id | conditionType | passFubenId | firstGuideId | firstGuideUI
1  | pass          | 18010012    | 11           | UIMain
2  | pass          | 18010001    | 21           | UIMain
)",
                "id | conditionId | guideUI\n11 | 1 | UIMain\n21 | 2 | UIMain\n");
    logInUnguided(20);
    the<NotifyMgr>().push(CacheFuben::PASSED);
    // An assertion and not an expectation, because the next line reads through the pointer.
    ASSERT_NE(guide().step(), nullptr);
    EXPECT_EQ(guide().step()->id, 21);
}

}  // namespace
}  // namespace game

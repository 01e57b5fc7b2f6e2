/*
 * Plays quests as a player would, with taps, keys and short scripts run through play, and checks
 * both what is shown and what is sent to the practice server. A test logs in first, usually puts a
 * chosen list of quests on both sides with giveQuests, and then lets time pass until a text,
 * screen or message turns up. CacheTask holds the client's view of the quests, FindWayMgr the goal
 * that the hero walks to, and UIMgr the open screens. Tests that loop over several cases mostly
 * close the screens between rounds, because one left open would change what the next round finds.
 */
#include "engine/input/Keys.h"
#include "engine/play/Seen.h"
#include "practice/bag/Belongings.h"
#include "practice/quests/Quests.h"
#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/hud/menu/QuestTracker.h"
#include "src/ui/quests/Destinations.h"
#include "src/ui/quests/TaskMgr.h"
#include "src/ui/quests/UITask.h"
#include "src/world/role/Npc.h"
#include "src/world/story/ClickEntityMgr.h"
#include "src/world/story/FindWay.h"
#include "src/world/story/FindWayMgr.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

constexpr int FirstQuest = 16000001;
constexpr int BambooQuest = 16000002;
constexpr int GuildQuest = 16010101;
constexpr int DailyQuest = 16020007;

// The id must be in TB_plotQuest and name at least one successor, for neither lookup is checked
// here. Where a quest has several successors, the first one counts.
const PlotQuestRow& questAfter(int id) {
    const auto& quests = the<Tables>().TB_plotQuest;
    return *quests.find(quests.find(id)->nextQuestId.front());
}

class QuestsTest : public Challenger {
protected:
    /// These are all the role's quests, on both sides.
    void giveQuests(const std::map<int, int>& states, int stars = 2) {
        // Each quest gets the same stars and ring 3. The list carries no progress, so a test that
        // wants some notes a deed after this call, not before it.
        Value list = Value::table();
        for (const auto& [id, state] : states) {
            list.set(id, Value::table({{"state", state}, {"star", stars}, {"ring", 3}}));
        }
        // The server's record and the pushed message are made from one list, so both sides start
        // out agreed. Another call replaces the former list, and an empty map leaves the role
        // without quests.
        setTruth("quests", list);
        push(protocolno::QUEST_QUERY_LIST, list, msgno::QUEST_LIST_SUC);
    }
    /// Notes what a screen of that type is opened with, in place of opening it.
    void watchFor(const std::string& type) {
        // The factory returns nullptr, so no screen comes up and only the type and its arguments
        // are kept. The type is captured by value because the factory is called long after this
        // function's parameter has gone.
        the<UIMgr>().addScreenType(type, [this, type](const Value& arguments) {
            opened.emplace_back(type, arguments);
            return nullptr;
        });
    }
    static bool hasGoal() { return the<FindWayMgr>().getFindWayData().has_value(); }

    CacheTask& quests = the<CacheTask>();
    // Filled in the order of opening by the types given to watchFor. Nothing but a test itself
    // empties it, so indexes and sizes count from the start of the test.
    std::vector<std::pair<std::string, Value>> opened;
};

TEST_F(QuestsTest, TheFirstQuestsArePlayedFromTheTracker) {
    logIn("小梅");
    watchFor("UITollgate");
    // The first tap on the tracker accepts the quest, the second sets out to the person, and the
    // last one hands the quest in. When complete is seen, one tap is still left in the talk, and
    // only that tap may send the query with open_ui 0.
    play(R"(
        tap rightUp_btn
        expect sent QUEST_ACCEPT [16000001]
        wait for text 对话
        tap rightUp_btn
        wait for text {TB_plotQuest 16000001 taskNpc}
        picture talk.png
        tap btn
        tap btn
        tap btn
        expect complete
        expect unsent COMMON_SCENE_QUERY_NPC
        tap btn
        expect sent COMMON_SCENE_QUERY_NPC {"npc_id": 11000001, "open_ui": 0}
        wait for text [主线]{TB_plotQuest 16000001 name}[完成]
        tap 568 600
        wait until gone UINpcDialogue
        tap rightUp_btn
    )");
    play("wait for text " + questAfter(FirstQuest).questGuideTitle[0].title + "\nwait 8");
    EXPECT_EQ(quests.getLastFinishedMainTaskId(), FirstQuest);
    // The hand-in must lift the role far enough for the next quest. If he stayed below its
    // acceptLevel, a new player would be stuck after the first quest.
    EXPECT_GE(the<DTRole>().mLevel, questAfter(FirstQuest).acceptLevel);
    the<UIMgr>().closeAll();
    giveQuests({{BambooQuest, QUEST_STATUS_AVAILABLE}});
    play("tap rightUp_btn\nwait for text 通关\ntap rightUp_btn");
    ASSERT_TRUE(passUntil([&] { return !opened.empty(); }));
    EXPECT_EQ(opened[0].second["chapters"][1].whole(), 18000001);
    EXPECT_EQ(opened[0].second["level"].whole(), BambooLevel);
    EXPECT_FALSE(hasGoal());

    // He has closed the choice, and still stands in the door.
    play("wait 2\ntap rightUp_btn");
    ASSERT_TRUE(passUntil([&] { return opened.size() == 2; }));

    practice::noteDeed(role(), {QuestTarget::OrderTypeIs::clear, BambooLevel});
    play("wait for text 完成\ntap rightUp_btn\nwait for text " +
         questAfter(BambooQuest).questGuideTitle[0].title);
}

TEST_F(QuestsTest, NoHandPointsToTheTrackerWhileHeIsOnHisWayAndTalks) {
    logIn("小梅");
    giveQuests({{FirstQuest, QUEST_STATUS_INCOMPLETE}});
    const engine::Node& layout = *partOf(&hud(), "rightUp_btn")->parent();
    const engine::Node& hand = *layout.childByTag(QuestTracker::PointerTag);
    // There are two ways to set out, by the tracker and by the button on the quest screen. Each
    // round begins with a visible hand, so breaking the talk off with the tap at 100 500 has to
    // bring the hand back within the 1.2 seconds that follow.
    for (const char* setOut : {"tap rightUp_btn", "open UITask\ntap Task_Go_Button"}) {
        EXPECT_TRUE(hand.isVisible());
        play(setOut);
        EXPECT_FALSE(hand.isVisible()) << setOut;
        play("wait for UIFindNpc\nwait 1");
        EXPECT_FALSE(hand.isVisible()) << setOut;
        play("tap 100 500\nwait until gone UIFindNpc\nwait 1.2");
    }
    EXPECT_TRUE(hand.isVisible());
}

TEST_F(QuestsTest, TheWayLeadsToAnotherTownAndIsKeptUntilTheTalkIsOver) {
    logInAsHero(20);
    giveQuests({{16000016, QUEST_STATUS_INCOMPLETE}});
    // A key that he still holds when he arrives there does not lead him astray.
    the<engine::Keys>().press('d');
    play("tap rightUp_btn");
    // Up to 40 seconds are allowed for the way and the change of town. The key is let go only
    // afterwards, so that its press spans the change.
    ASSERT_TRUE(passUntil([] { return the<SceneMgr>().getSceneId() == 18029001; }, 40));
    play("wait until gone UILoading\nwait 0.2");
    the<engine::Keys>().release('d');
    // The tap beside the talk breaks it off before its last line. So the server hears nothing and
    // the goal is kept, which lets the next tap on the tracker bring the same talk again.
    play(R"(
        patience 40
        wait for UIFindNpc
        tap 100 500
        wait until gone UIFindNpc
        expect unsent COMMON_SCENE_QUERY_NPC
    )");
    EXPECT_EQ(the<SceneMgr>().getSceneId(), 18029001);
    EXPECT_TRUE(hasGoal());
    play("tap rightUp_btn\nwait for text {TB_plotQuest 16000016 taskNpc}");
}

TEST_F(QuestsTest, ATalkStaysUntilTheAnswerStandsInItsPlace) {
    logInAsHero(40);
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    play("tap rightUp_btn\nwait for UIFindNpc\nwait 0.1");
    while (!findNodeByName(scene, "complete")->isVisible()) play("tap btn\nwait 0.1");
    play("tap btn");
    // Going on by a single StepSeconds looks at each step between the last tap and the answer. A
    // talk that closed too early and left the screen empty for one step would fail the assertion,
    // while a longer wait could miss the gap.
    while (the<UIMgr>().getUIByType("UINpcDialogue") == nullptr) {
        ASSERT_TRUE(the<UIMgr>().isExistUI());
        passSeconds(engine::Director::StepSeconds);
    }
    play("wait 0.1\nexpect no UIFindNpc");
}

TEST_F(QuestsTest, WhoeverDoesNotWaitForALateAnswerHearsNoTalkTwice) {
    logInAsHero(40);
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    play("tap rightUp_btn\nwait for UIFindNpc\nwait 0.1");
    while (!findNodeByName(scene, "complete")->isVisible()) play("tap btn\nwait 0.1");
    // The person's answer and the new quest list are both held back, so the client still takes the
    // quest for unfinished when the talk closes. Another tap on the tracker therefore starts the
    // talk again, and the late answer has to take its place instead of opening beside it.
    play(R"(
        server holds COMMON_SCENE_NPC_RESULT 2
        server holds QUEST_QUERY_LIST 2
        tap btn
        wait until gone UIFindNpc
        tap rightUp_btn
        wait for UIFindNpc
        wait for UINpcDialogue
        wait 0.1
        expect no UIFindNpc
    )");
    EXPECT_FALSE(hasGoal()) << "it would begin anew after the next fight";
}

TEST_F(QuestsTest, ALateAnswerEndsNoTalkWithSomebodyElse) {
    logInAsHero(40);
    giveQuests({{FirstQuest, QUEST_STATUS_INCOMPLETE}, {16000007, QUEST_STATUS_INCOMPLETE}});
    the<FindWayMgr>().leadToTalk(11000001);
    play("wait for UIFindNpc\nwait 0.1");
    while (!findNodeByName(scene, "complete")->isVisible()) play("tap btn\nwait 0.1");
    play("server holds COMMON_SCENE_NPC_RESULT 8\ntap btn\nwait until gone UIFindNpc");
    the<FindWayMgr>().leadToTalk(11000005);
    // The held answer of 11000001 comes while the hero already talks to 11000005. It may open on
    // top, but once the tap at 568 200 has closed it, the second talk must still be there with its
    // line.
    play(R"(
        wait for text {TB_plotQuest 16000007 taskNpc}
        wait for text {TB_npc 11000001 talkDesc}
        wait 0.1
        tap 568 200
        wait until gone UINpcDialogue
        expect text {TB_plotQuest 16000007 taskNpc}
    )");
}

using QuestsLongTest = QuestsTest;

TEST_F(QuestsLongTest, EverybodyWhomAQuestSendsToCanBeReached) {
    logInAsHero(130);
    for (const PlotQuestRow* quest : the<Tables>().TB_plotQuest.byId()) {
        if (quest->followType != PlotQuestRow::FollowTypeIs::npc) continue;
        the<TaskMgr>().goTask(quest->refid);
        ASSERT_TRUE(passUntil([] { return the<UIMgr>().getUIByType("UIFindNpc") != nullptr; }, 60))
            << quest->refid;
        passSeconds(0.5);
        const Npc& person = *the<SceneMgr>().getNpcById(the<FindWayMgr>().getFindWayData()->npcId);
        // The factor makes the gap positive on the proper side alone. With the person at x 500 and
        // the hero at 370, sign 1 gives 130. With the hero at 630 the same sign gives -130, which
        // fails the check below.
        const float gap = (person.position().x - hero().position().x) * person.facingSign();
        EXPECT_GT(gap, 100) << quest->refid << ": they hide each other";
        EXPECT_NE(hero().direction(), person.direction()) << quest->refid;
        the<UIMgr>().closeAll();
    }
}

TEST_F(QuestsLongTest, BeforeEveryTownspersonThereIsRoomToStandAndTalkTwice) {
    logInAsHero(130);
    watchFor("UIFindNpc");
    int people = 0;
    for (const NpcRow& row : the<Tables>().TB_npc) {
        const int place = whole(Value(row.sceneId));
        if (!the<Tables>().TB_worldMap.find(place)) continue;
        ++people;
        const TaskWayData way{.targetType = TaskWayData::Type::Npc,
                              .targetSceneId = place,
                              .npcId = whole(Value(row.npcId))};
        // The second round starts where the first has ended, so the hero is already in place when
        // he is sent. The talk must be opened all the same, and he must not drift out of the
        // distance of 100 to 160.
        for (const char* time : {"walking up", "standing there"}) {
            SCOPED_TRACE(row.npcname + ", " + time);
            opened.clear();
            the<FindWayMgr>().setFindWayData(way);
            FindWay::toFindTargetAction();
            ASSERT_TRUE(passUntil([&] { return !opened.empty(); }, 60));
            // Without a goal nothing leads him back to the person. The two seconds after it give a
            // door or a second opening time to show itself.
            the<FindWayMgr>().cleanWayData();
            passSeconds(2);
            const Npc& person = *the<SceneMgr>().getNpcById(way.npcId);
            EXPECT_NEAR((person.position().x - hero().position().x) * person.facingSign(), 130, 30);
            EXPECT_NE(hero().direction(), person.direction());
            EXPECT_EQ(opened.size(), 1u);
            EXPECT_FALSE(the<UIMgr>().isExistUI()) << "he stands in a door";
        }
    }
    // If the filter on TB_worldMap let nobody through, the loop would check nothing and still
    // pass. So at least six people are demanded.
    EXPECT_GT(people, 5);
}

TEST_F(QuestsTest, WhoeverTapsOnUntilADungeonIsOfferedChoosesNoOther) {
    logInAsHero(19);
    giveQuests({{16000022, QUEST_STATUS_INCOMPLETE}});
    // The point is worked out once, while the tracker is in view. Later taps go to the same place
    // whatever lies above it, as an impatient finger would.
    const engine::Point tracker = middleOf(*partOf(&hud(), "desc2"));
    const auto tap = [&] {
        the<engine::Touches>().tap(tracker);
        passSeconds(0.5);
    };
    for (int taps = 0; taps < 50 && !the<UIMgr>().isExistUI(); ++taps) tap();
    // These two taps land on the dungeon choice that has just appeared. They must not choose
    // anything there, which the text 级开启 would betray.
    tap();
    tap();
    play("expect UITollgate\nexpect no text 级开启\ntap tollgate_back_btn\nwait 1");

    // Whoever has waited for it means what he taps.
    tap();
    play("wait for UITollgate\nwait 0.5");
    tap();
    play("expect text 级开启");
}

TEST_F(QuestsTest, ADoorOnTheWayToSomebodyLetsTheHeroPass) {
    constexpr int ToTheSmith = 16000008;
    logInAsHero(60);
    // Doors look for him only now and then.
    for (const float start : {1100.f, 1160.f, 1220.f, 1280.f}) {
        // The starts lie 60 apart, which shifts the moment at which he comes within reach of a
        // door. With a single start he could slip past between two of its looks, and the test
        // would pass by luck.
        hero().setPosition({start, 200});
        the<TaskMgr>().goTask(ToTheSmith);
        play("wait for UIFindNpc\n tap btn\n tap btn\n tap btn\n tap btn\n wait 0.3");
        EXPECT_EQ(hero().display().opacity(), 255) << start;
        play("wait 3\n expect no UITollgate");
        the<UIMgr>().closeAll();
    }
}

TEST_F(QuestsTest, ThePierSendsNobodyToTheTownInWhichHeIs) {
    constexpr int ToTheSmith = 16000008;
    constexpr int Pier = 18030003;
    logInAsHero(60);
    // The weak pointer does not keep the map alive. It turns false once the town is replaced, even
    // by a new map with the same scene id, which a comparison of ids would not notice.
    const engine::Weak<MapScene> town = the<SceneMgr>().getMap();
    // Also when he is sent to the smith while he fades.
    for (const double secondsInPier : {0.0, 0.7}) {
        hero().setPosition(the<SceneMgr>().getPointByDoorId(Pier).value());
        passSeconds(secondsInPier);
        the<TaskMgr>().goTask(ToTheSmith);
        passSeconds(0.9);
        EXPECT_EQ(hero().display().opacity(), 255) << "he runs unseen";
        play("wait for UIFindNpc\n tap btn\n tap btn\n tap btn\n tap btn\n wait 3");
        EXPECT_TRUE(town) << secondsInPier;
        play("expect no UIWorldMap");
        the<UIMgr>().closeAll();
    }
}

TEST_F(QuestsTest, WhoeverIsTappedOnTheWayToHimSaysOneThingAtATime) {
    logInAsHero(40);
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    play("tap rightUp_btn\nwait 0.5");
    // This stands for a tap on the person to whom the hero is already walking, so the server's
    // window and the quest's talk are both on their way. The window comes first and must give way.
    ClickEntityMgr::npcDeal(*the<SceneMgr>().getNpcById(11000005));
    play("wait for UINpcDialogue\nwait for UIFindNpc\nwait 0.1\nexpect no UINpcDialogue");
}

TEST_F(QuestsTest, WhoeverWalksUpToAPersonHimselfHearsTheStoryBeforeTheServerKnows) {
    logIn("小梅");
    const engine::Node& carver = *the<SceneMgr>().getNpcById(11000001);
    const engine::Node& layout = *partOf(&hud(), "rightUp_btn")->parent();
    const engine::Node& hand = *layout.childByTag(QuestTracker::PointerTag);
    const auto tapHim = [&](int times = 1) {
        const engine::Point place = carver.toWorld({0, 60});
        for (int time = 0; time < times; ++time) {
            the<engine::Touches>().tap(place);
            passSeconds(0.2);
        }
    };
    giveQuests({{FirstQuest, QUEST_STATUS_AVAILABLE}});
    tapHim();
    // The quest is only available here, so no talk of its own is played. The server is asked at
    // once with open_ui 1, and its answer opens the window.
    play("expect sent COMMON_SCENE_QUERY_NPC {\"open_ui\": 1}\nwait for UINpcDialogue");
    the<UIMgr>().closeAll();

    giveQuests({{FirstQuest, QUEST_STATUS_INCOMPLETE}});
    // He taps twice out of habit, though the street moves on, and once breaks the talk off.
    for (const char* end : {"tap 100 500", "tap btn\ntap btn\ntap btn\ntap btn"}) {
        hero().setPosition(carver.position() + engine::Point{300, 0});
        passSeconds(1);
        tapHim(2);
        play("wait for text {TB_plotQuest 16000001 taskNpc}\nexpect unsent COMMON_SCENE_QUERY_NPC");
        EXPECT_FALSE(hand.isVisible()) << "it would lead him out of the talk";
        play(end);
        play("wait until gone UIFindNpc");
    }
    // Only a talk that was heard to its end reports itself, with open_ui 0. After that the next
    // tap on him is an ordinary question again, with open_ui 1.
    play("expect sent COMMON_SCENE_QUERY_NPC {\"open_ui\": 0}\nwait for text [完成]");
    the<UIMgr>().closeAll();
    passSeconds(1);
    tapHim();
    play("expect sent COMMON_SCENE_QUERY_NPC {\"open_ui\": 1}\nwait for UINpcDialogue");
}

TEST_F(QuestsTest, WhoeverReadsIsSpokenToAfterwards) {
    logInAsHero(40);
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    // The bag is opened while he is still on his way. The talk must hold back for the whole 15
    // seconds and not be lost, for it has to come once the bag is closed.
    play("tap rightUp_btn\nwait 0.5\nopen UIBag\nwait 15\nexpect no UIFindNpc");
    EXPECT_EQ(hero().state, ROLESTATE_STAND);
    play("tap btnReturn\nwait for UIFindNpc");
}

TEST_F(QuestsTest, WhoeverTapsQuicklyThroughATalkGoesOnAndOpensNothingBelow) {
    logInAsHero(40);
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    play("tap rightUp_btn\nwait for UIFindNpc");
    // The taps aim at the shop button beneath the talk. One that falls through would open
    // UIShopGold, which makes the mistake visible.
    const engine::Point place = middleOf(*partOf(&hud(), "shangcheng"));
    const auto tapTimes = [&](std::size_t times) {
        for (std::size_t tap = 0; tap < times; ++tap) {
            the<engine::Touches>().tap(place);
            passSeconds(0.4);
        }
    };
    tapTimes(the<Tables>().TB_plotQuest.find(16000007)->taskNpc.size() + 1);
    play("expect sent COMMON_SCENE_QUERY_NPC\nexpect no UIFindNpc\nexpect UINpcDialogue");
    // The first of these closes the window and the second falls on the bare button. It comes only
    // 0.4 seconds later, so it still belongs to the quick tapping and must not open the shop.
    tapTimes(2);
    play("wait 1\nexpect no UINpcDialogue\nexpect no UIShopGold");

    // Whoever has read what was said means the button.
    ClickEntityMgr::npcDeal(*the<SceneMgr>().getNpcById(11000001));
    play("wait for UINpcDialogue\nwait 1.5");
    tapTimes(1);
    passSeconds(0.1);
    tapTimes(1);
    play("expect UIShopGold");
}

TEST_F(QuestsTest, WhoeverWalksOffByKeyEndsTheTalk) {
    logInAsHero(20);
    ClickEntityMgr::npcDeal(*the<SceneMgr>().getNpcById(11000001));
    play("wait for UINpcDialogue\nhold d 0.1\nexpect no UINpcDialogue");

    // He need not wait for the answer to a quest's talk either.
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    play("tap rightUp_btn\nwait for UIFindNpc\nwait 0.1");
    while (!findNodeByName(scene, "complete")->isVisible()) play("tap btn\nwait 0.1");
    // The last tap has sent the query, and he walks off before the answer is shown. Holding the
    // key for a whole second gives the answer time to arrive, and it must not open a window then.
    play("tap btn\nexpect sent COMMON_SCENE_QUERY_NPC\nhold d 1\nexpect no UINpcDialogue");
}

TEST_F(QuestsTest, WhoeverIsSentOnHisWayMayLetGoOfKeysAndStick) {
    logInAsHero(40);
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    const engine::Point start = hero().position();
    engine::Keys& keys = the<engine::Keys>();
    // Keys or stick are already held when this is called. It sends the hero on his way, runs letGo
    // and demands that the talk still comes, so a release must not be taken for steering.
    // Afterwards he is put back at the start, to give the next case the same way.
    const auto isLedOn = [&](const std::function<void()>& letGo) {
        passSeconds(0.3);
        the<engine::Touches>().tap(middleOf(*partOf(&hud(), "trackPlate")));
        passSeconds(0.2);
        letGo();
        play("wait for UIFindNpc");
        the<UIMgr>().closeAll();
        hero().setPosition(start);
        passSeconds(0.5);
    };
    for (const char key : {'d', 'w'}) keys.press(key);
    isLedOn([&] {
        // He may strike, too.
        keys.press('j');
        for (const char key : {'j', 'd', 'w'}) {
            keys.release(key);
            passSeconds(0.2);
        }
    });
    play("finger down 250 200");
    isLedOn([&] { play("finger move 240 210\nwait 0.1\nfinger up"); });

    // Whoever steers anew need not let go first.
    keys.press('d');
    passSeconds(0.3);
    play("tap trackPlate\nwait 0.2");
    // The key d is still down when a is pressed, and the fresh press has to end the walk by
    // itself. The direction is checked after d has been let go, when a alone is held.
    keys.press('a');
    keys.release('d');
    passSeconds(0.2);
    EXPECT_EQ(hero().direction(), ELEMENTDIRE::LEFT);
    keys.release('a');
    EXPECT_FALSE(hasGoal());
}

TEST_F(QuestsTest, TheStickEndsAWalk) {
    // The added row is a quest that leads to a screen, which turns out below to be UIBag. It has
    // to be in the table before goTask is called with its id.
    addRows(
        the<Tables>().TB_plotQuest,
        "16999001\n    followType: screen\n    follow: 9\n    target: learnSkill, increCount: 1");
    logIn("小梅");
    giveQuests({{16000007, QUEST_STATUS_INCOMPLETE}});
    the<TaskMgr>().goTask(16000007);
    play("wait 1\nhold a 0.2\nwait 1");
    const engine::Point place = hero().position();
    passSeconds(1);
    EXPECT_EQ(hero().position(), place);
    EXPECT_FALSE(hasGoal());

    // So does a quest that leads to a screen.
    the<TaskMgr>().goTask(16000007);
    passSeconds(0.5);
    // This comes while he is still walking for the first quest. If only the goal were changed, he
    // would go on running behind the bag.
    the<TaskMgr>().goTask(16999001);
    play("wait for UIBag");
    EXPECT_EQ(hero().state, ROLESTATE_STAND);
}

TEST_F(QuestsTest, AQuestIsTakenInItsDialogueAndHandedInOnTheScreen) {
    logIn("小梅");
    play(R"(
        open UITask
        expect no Task_Refresh
        expect text 任务目标:去{TB_scene 18029000 sceneName}找到{TB_npc 11000001 npcname}
        tap 16000001
        wait for text {TB_plotQuest 16000001 acceptNpcContent}
        tap 568 400
        expect TaskItem
        expect no tastDlg
    )");
    EXPECT_FALSE(part("rewardCells").children().empty());
    // The answer 2 is a refusal, and the dialogue stays so that he can try again with the same
    // button. The answer 0 closes it and puts Task_Go_Button in the place of accepting.
    play(R"(
        server answers QUEST_ACCEPT 2
        tap OkBtn
        wait 1
        expect UITaskNpcDialogue
        server answers QUEST_ACCEPT 0
        tap OkBtn
        wait until gone UITaskNpcDialogue
        expect Task_Go_Button
        expect no Task_AcceptTask_Button
    )");
    practice::noteDeed(role(), {QuestTarget::OrderTypeIs::talk, 11000001});
    // It unlocks a button of the menu, which wants to be seen.
    play("tap Task_Finish_Button\nwait until gone UITask");
    EXPECT_FALSE(quests.isTaskInTable(FirstQuest));
}

TEST_F(QuestsTest, ADoubleTapHandsInOneQuestAloneAndQuickTapsAllCount) {
    logInAsHero(60);
    giveQuests({{16010001, QUEST_STATUS_COMPLETE},
                {16010023, QUEST_STATUS_COMPLETE},
                {16020001, QUEST_STATUS_COMPLETE}});
    // Each message that this courier carries comes 0.15 seconds late. So the answer can arrive
    // between the two taps of a double tap, when the button already belongs to the next finished
    // quest.
    server->setCourier([](const Value& message) {
        return std::vector<practice::Server::Delivery>{{message, 0.15}};
    });
    // The tap 0.2 seconds after the first sends nothing, so there is one QUEST_SUBMIT and not two.
    // After another 0.25 seconds the button works again. For the daily quest 0.45 seconds lie
    // between claiming and accepting, and there the second tap must count as well.
    play(R"(
        open UITask 16010001
        tap Task_Finish_Button
        wait 0.2
        finger down Task_Finish_Button
        finger up
        expect sent QUEST_SUBMIT
        expect unsent QUEST_SUBMIT
        wait 0.25
        finger down Task_Finish_Button
        finger up
        expect sent QUEST_SUBMIT

        tap 16020001
        tap Get_Award
        wait 0.45
        finger down Task_AcceptTask_Button
        finger up
        expect sent QUEST_ACCEPT
    )");
}

TEST_F(QuestsTest, ADialogueEndsWithItsOwnQuestAlone) {
    logIn("小梅");
    giveQuests({{FirstQuest, QUEST_STATUS_AVAILABLE}, {16010021, QUEST_STATUS_AVAILABLE}});
    // On the slow line the first dialogue is cancelled before its acceptance is confirmed. The
    // success then arrives while the dialogue of 16010021 is open, which must not take it for its
    // own and close.
    play(R"(
        open UITask
        tap 16000001
        server slow
        tap OkBtn
        tap CancleBtn
        wait until gone UITaskNpcDialogue
        tap 16010021
        wait for text 接受任务成功
        wait 0.1
        expect text {TB_plotQuest 16010021 acceptNpcContent}
        server good
    )");
    // This list no longer holds 16010021, so now the open dialogue has lost its own quest and must
    // close, leaving UITask beneath it.
    giveQuests({{FirstQuest, QUEST_STATUS_INCOMPLETE}});
    play("wait until gone UITaskNpcDialogue\nexpect UITask");
}

TEST_F(QuestsTest, TheTrackerGoesOnAfterAHandInWithoutAnAnswer) {
    logIn("小梅");
    giveQuests({{FirstQuest, QUEST_STATUS_COMPLETE}});
    // The courier returns the deliveries to be made for a message. One with the number
    // QUEST_SUBMIT gets an empty vector and is lost, while any other gets a single delivery.
    server->setCourier([](const Value& message) {
        const bool isLost = message["m"].whole() == protocolno::QUEST_SUBMIT;
        return std::vector<practice::Server::Delivery>(isLost ? 0 : 1, {message});
    });
    play("tap rightUp_btn\nexpect sent QUEST_SUBMIT\nwait 16\nwait for text 接受\ntap rightUp_btn");
    play("expect sent QUEST_ACCEPT");
}

TEST_F(QuestsTest, AnAnswerReplacesTheQuestThatWasAskedAboutWhateverIsSelected) {
    logInAsHero(40);
    giveQuests({{16000050, QUEST_STATUS_AVAILABLE},
                {16010001, QUEST_STATUS_INCOMPLETE},
                {16020007, QUEST_STATUS_INCOMPLETE}});
    // The answer about 16000050 arrives when 16010001 is selected. If it were applied to the
    // selection, the wrong quest would change its state.
    play(R"(
        open UITask
        server slow
        tap Task_AcceptTask_Button
        tap 16010001
        wait 8
    )");
    EXPECT_EQ(quests.getTaskIdTable(), (std::vector{16000050, 16010001, 16020007}));
    EXPECT_EQ(quests.getStateWithId(16000050), QUEST_STATUS_INCOMPLETE);
    play(R"(
        tap 16020007
        expect text {TB_plotQuest 16020007 name}(4/10)
        tap Task_Refresh
        wait for text 元宝刷新任务
        tap text 确定
        tap 16010001
        wait 8
        expect sent QUEST_FRESH [16020007]
        expect text {TB_plotQuest 16010001 description}
    )");
    quests.setTargetTaskId();
    ASSERT_EQ(quests.getTasks().size(), 3);
    // Which quest is drawn is not known beforehand, so the client's daily id is looked up in the
    // server's record. As there are still three quests, the drawn one has replaced an entry and
    // not added one.
    EXPECT_TRUE(truth("quests").has(*quests.getDailyId()));
    EXPECT_EQ(quests.getStateWithId(*quests.getDailyId()), QUEST_STATUS_AVAILABLE);
}

TEST_F(QuestsTest, OnASlowLineNobodyPaysForAQuestThatHeHasNotSeen) {
    logInAsHero(40);
    // It keeps its place, and only its stars are drawn anew.
    giveQuests({{16020007, QUEST_STATUS_COMPLETE}});
    // The second question is asked while the answer to the first draw is still on its way, so it
    // speaks of stars that are about to change. It must vanish when the result comes, or he would
    // pay on old knowledge.
    play(R"(
        open UITask 16020007
        server slow
        tap Task_Refresh
        tap text 确定
        wait 0.5
        tap Task_Refresh
        expect text 元宝刷新任务
        wait for text 刷新任务成功
        wait 0.1
        expect no text 元宝刷新任务
    )");
}

TEST_F(QuestsTest, WhoeverDrawsAnotherQuestPaysWhatHeReads) {
    logInAsHero(40);
    setTruth("guild", Value::table({{"id", 1}}));
    for (const int quest : {DailyQuest, GuildQuest}) {
        giveQuests({{quest, QUEST_STATUS_INCOMPLETE}});
        play("open UITask " + std::to_string(quest));
        // Tip and purse are both read before the draw, since it may change either. If the gold
        // fell from 500 to 480, the tip must have named 20.
        const std::string tip = part("freshTip").shownText();
        const std::int64_t purse = the<DTRole>().gold;
        play("tap Task_Refresh\ntap text 确定\nwait for text 刷新任务成功\nwait 0.1");
        EXPECT_EQ(tip, "刷新任务级别会扣取" + std::to_string(purse - the<DTRole>().gold) + "元宝");
        the<UIMgr>().closeAll();
    }
}

TEST_F(QuestsTest, NothingIsDrawnForAFinishedQuestThatHasAllStars) {
    logInAsHero(40);
    giveQuests({{16020007, QUEST_STATUS_COMPLETE}}, MostQuestStars);
    play(R"(
        open UITask 16020007
        picture quest-five-stars.png
        tap Task_Refresh
        wait 0.5
        expect no text 元宝刷新任务
    )");
    EXPECT_EQ(part("stars").children().size(), 5u);
    // The quest is listed again with fewer stars while the screen is open. The row must be
    // rebuilt, for adding to the five old stars would give seven.
    giveQuests({{16020007, QUEST_STATUS_COMPLETE}}, 2);
    EXPECT_EQ(part("stars").children().size(), 2u);
}

TEST_F(QuestsTest, WhoeverTapsOnAndOnForFiveStarsIsStoppedByAQuestionBeforeHeLosesSomething) {
    logInAsHero(40);
    giveQuests({{16020007, QUEST_STATUS_INCOMPLETE}});
    // Ticking isShowCheckBox before 确定 turns the plain question off for later draws. The rest of
    // the test tries the cases that must ask nonetheless, because a draw would cost stars or
    // progress.
    play(R"(
        open UITask 16020007
        tap Task_Refresh
        tap isShowCheckBox
        tap text 确定
        wait for text 刷新任务成功
    )");
    giveQuests({{16020007, QUEST_STATUS_INCOMPLETE}});
    play("tap 16020007\ntap Task_Refresh\nwait 0.5\nexpect no text 元宝刷新任务");
    giveQuests({{16020007, QUEST_STATUS_INCOMPLETE}}, MostQuestStars);
    play(
        "tap 16020007\ntap Task_Refresh\nwait for text 已是五星，是否花费\npicture quest-best.png");

    // The braces give both entries the same type, which the list needs. The warning about progress
    // must come with two stars as well as with the most, where it goes before the one about stars.
    for (const int stars : {2, int{MostQuestStars}}) {
        play("tap text 取消\nwait until gone UIConfirm");
        giveQuests({{16020007, QUEST_STATUS_INCOMPLETE}}, stars);
        // The deed is noted after the list, for a new list starts without progress. One of two
        // clearings is then done, which the question shows as (1/2).
        practice::noteDeed(role(), {QuestTarget::OrderTypeIs::clear, 18010009});
        play(R"(
            wait 0.1
            tap 16020007
            tap Task_Refresh
            wait for text 会换成别的任务，进度(1/2)作废，是否花费
            picture quest-begun.png
        )");
    }
}

TEST_F(QuestsTest, WhatTheServerHasDrawnCountsAlsoWhenTheScreenHasClosed) {
    logInAsHero(40);
    giveQuests({{16020007, QUEST_STATUS_INCOMPLETE}});
    play(R"(
        open UITask 16020007
        server slow
        tap Task_Refresh
        tap text 确定
        tap Button_Back
        wait until gone UITask
        wait 8
    )");
    ASSERT_EQ(quests.getTasks().size(), 1);
    EXPECT_TRUE(truth("quests").has(quests.getTasks().front().id));
    EXPECT_EQ(quests.getTasks().front().state, QUEST_STATUS_AVAILABLE);
}

TEST_F(QuestsTest, TheQuestThatIsReadStaysWhileItIsListedAndThenTheLowestOfItsTypeFollows) {
    logInAsHero(20);
    std::map<int, int> listed = {{16000050, QUEST_STATUS_INCOMPLETE},
                                 {16010001, QUEST_STATUS_INCOMPLETE},
                                 {16010002, QUEST_STATUS_INCOMPLETE}};
    giveQuests(listed);
    play("open UITask 16000001\nexpect text {TB_plotQuest 16000050 description}\ntap 16010001");
    giveQuests(listed);
    play("expect text {TB_plotQuest 16010001 description}");
    // With the selected quest gone, 16010002 follows as the lowest side quest left, and not the
    // main quest 16000050, although its id is lower.
    listed.erase(16010001);
    giveQuests(listed);
    play("expect text {TB_plotQuest 16010002 description}");
    giveQuests({});
    play("expect noQuest\nexpect no Task_Go_Button");
}

TEST_F(QuestsTest, WhoeverAcceptsAQuestGoesOnLookingAtIt) {
    logInAsHero(20);
    giveQuests({{16010001, QUEST_STATUS_AVAILABLE}, {16010002, QUEST_STATUS_INCOMPLETE}});
    play(R"(
        open UITask
        tap 16010001
        tap Task_AcceptTask_Button
        wait for Task_Go_Button
        expect text {TB_plotQuest 16010001 description}
    )");
}

TEST_F(QuestsTest, TheChosenQuestIsInSightAndSaysItsCountOnce) {
    logInAsHero(60);
    std::map<int, int> many;
    for (const int id :
         {16010001, 16010002, 16010004, 16010005, 16010011, 16010012, 16010013, 16010014})
        many[id] = QUEST_STATUS_INCOMPLETE;
    giveQuests(many);
    play("open UITask\ntap 16010002");
    many.erase(16010002);
    giveQuests(many);
    const QuestTarget& foes = the<Tables>().TB_plotQuest.find(16010014)->target.front();
    play("expect text 消灭{TB_monster " + std::to_string(foes.monsterRefId) + " mosterName}(0/" +
         std::to_string(foes.killCount) + ")\ntap 16010014");
    const auto* screen = the<UIMgr>().get<UITask>();
    EXPECT_EQ(engine::textOf(*findNodeByName(screen, "lb_targetNum")), "");
}

TEST_F(QuestsTest, AllThatAQuestBringsIsSeen) {
    logInAsHero(60);
    int richest = FirstQuest;
    const auto count = [this](int quest) { return quests.getTaskRewardTb(quest).size(); };
    for (const PlotQuestRow& quest : the<Tables>().TB_plotQuest) {
        if (count(quest.refid) > count(richest)) richest = quest.refid;
    }
    giveQuests({{richest, QUEST_STATUS_INCOMPLETE}});
    play("open UITask");
    const engine::Node& row = *findNodeByName(the<UIMgr>().get<UITask>(), "rewardGoods_Layer");
    ASSERT_EQ(row.children().size(), count(richest));
    const engine::Node& last = *row.children().back();
    // This takes x as the middle of the cell and adds half its scaled width. At x 300, width 80
    // and scale 0.5 the right edge is 320. One unit is allowed for rounding.
    EXPECT_LE(last.x() + last.contentSize().width * last.scaleX() / 2, row.contentSize().width + 1);
}

TEST_F(QuestsTest, ADailyQuestIsSweptAndClaimedTwice) {
    logInAsHero(40);
    giveQuests({{16020001, QUEST_STATUS_INCOMPLETE}});
    the<DTRole>().vip = 0;
    play(R"(
        open UITask 16020001
        tap Task_Go_Button
        expect sent COMMON_SCENE_MOPUP {"chapter_id": 18010002, "num": 1}
        wait for text (1/2)
    )");
    // Giving the list anew sets the progress back, so two runs are due again. With vip 3 a single
    // tap then asks for both.
    giveQuests({{16020001, QUEST_STATUS_INCOMPLETE}});
    the<UIMgr>().closeIfOpen("UISwap");
    passSeconds(0.5);
    the<DTRole>().vip = 3;
    play(R"(
        tap Task_Go_Button
        expect sent COMMON_SCENE_MOPUP {"chapter_id": 18010002, "num": 2}
        wait for UISwap
    )");
    the<UIMgr>().closeIfOpen("UISwap");
    play(R"(
        wait 0.5
        tap Get_Award_Two
        wait for text 是否花费元宝领取双倍奖励
        picture double.png
        tap BtnCancel
        wait 0.5
        expect unsent QUEST_SUBMIT
        server answers QUEST_SUBMIT 2
        tap Get_Award_Two
        tap BtnConfirm
        expect sent QUEST_SUBMIT
        wait for text 失败
        expect GetAward_Layer
        server answers QUEST_SUBMIT 0
        tap Get_Award_Two
        tap BtnConfirm
        expect sent QUEST_SUBMIT [16020001, 1]
        wait until gone GetAward_Layer
    )");
}

TEST_F(QuestsTest, ASecondTapPaysForNoMoreRunsThanTheQuestAsksFor) {
    logInAsHero(40);
    giveQuests({{16020001, QUEST_STATUS_INCOMPLETE}});
    server->setManner(practice::Manner::all().at("slow"));
    // The refused sweep leaves the button free, so the second tap sends again. That sweep is not
    // settled yet at the third tap, which must send nothing, and the quest ends at one run of two.
    play(R"(
        open UITask 16020001
        server answers COMMON_SCENE_MOPUP 2
        tap Task_Go_Button
        wait 0.2
        expect sent COMMON_SCENE_MOPUP
        server answers COMMON_SCENE_MOPUP 0
        tap Task_Go_Button
        wait 0.2
        expect sent COMMON_SCENE_MOPUP
        tap Task_Go_Button
        wait for UISwap
        expect unsent COMMON_SCENE_MOPUP
        expect text (1/2)
    )");
    the<UIMgr>().closeIfOpen("UISwap");
    play("wait 0.3\ntap Task_Go_Button\nexpect sent COMMON_SCENE_MOPUP\nwait for UISwap");
}

TEST_F(QuestsTest, NobodyPaysForASecondSweepBeforeHeKnowsWhatTheFirstHasDone) {
    logInAsHero(40);
    giveQuests({{16020001, QUEST_STATUS_INCOMPLETE}});
    // The sweep itself is answered, as UISwap shows, but the list with the new progress is held
    // back. Until that has come the button must send no other sweep, since the first may have been
    // enough.
    play(R"(
        server holds QUEST_QUERY_LIST 5
        open UITask 16020001
        tap Task_Go_Button
        expect sent COMMON_SCENE_MOPUP
        wait for UISwap
    )");
    the<UIMgr>().closeIfOpen("UISwap");
    play("wait 0.5\ntap Task_Go_Button\nwait 0.2\nexpect unsent COMMON_SCENE_MOPUP");
}

TEST_F(QuestsTest, MonstersLeaveWhatAQuestAsksForAndTheHandInTakesIt) {
    constexpr int Needles = 16010012;
    logInAsHero(20);
    const auto needlesAfterSweep = [this] {
        ask(protocolno::COMMON_SCENE_MOPUP, Value::table({{"chapter_id", 18010003}, {"num", 1}}));
        return practice::Belongings(role()).count(14090001);
    };
    EXPECT_EQ(needlesAfterSweep(), 0);
    giveQuests({{Needles, QUEST_STATUS_INCOMPLETE}});
    EXPECT_GE(needlesAfterSweep(), 5);
    play("open UITask 16010012\ntap Task_Finish_Button\nwait 1");
    EXPECT_FALSE(quests.isTaskInTable(Needles));
    // This covers two things at once: the hand-in has taken the needles, and a sweep without the
    // quest brings no new ones. If either failed, the count would be above 0.
    EXPECT_EQ(needlesAfterSweep(), 0);
}

TEST_F(QuestsTest, UnlocksComeInTurnAndBringNoButtonBeforeItsTime) {
    logIn("小梅");
    the<OpenIconMgr>().openIconByLevel(1, 999);
    the<OpenIconMgr>().openIconByTask(16000008);
    // The button qianghua stays away until an unlock effect has ended. When it is there,
    // meiritiaozhan is still missing, so the buttons come one by one.
    play(R"(
        wait 5
        expect UnlockEffect
        expect no qianghua
        wait until gone UnlockEffect
        expect qianghua
        expect no meiritiaozhan
    )");
}

TEST_F(QuestsTest, ANewButtonIsSeenAfterTheRewardsOfTheSameDeed) {
    logIn("小梅");
    constexpr int WithFiveRewards = 16000014;
    giveQuests({{WithFiveRewards, QUEST_STATUS_COMPLETE}});
    the<TaskMgr>().sendTaskFinish(WithFiveRewards);
    // The rewards fly first. The effect must not begin in the moment in which the last flyingCell
    // goes, but has to be there half a second later.
    play(R"(
        wait for flyingCell
        expect no UnlockEffect
        wait until gone flyingCell
        expect no UnlockEffect
        wait 0.5
        expect UnlockEffect
    )");
}

TEST_F(QuestsTest, ScreensAreGivenWhatTheyNeed) {
    logInAsHero(20);
    for (const char* type : {"UITollgate", "UIteamRoom", "UIPVP"}) watchFor(type);
    for (const char* type : {"UITollgate", "UITeam", "UIPVP", "UIPet"}) openDestination(type);
    ASSERT_EQ(opened.size(), 2) << "the arena waits for its answer";
    EXPECT_EQ(opened[0].second["chapters"].size(),
              the<SceneMgr>().getSceneId() == 18029000 ? 2 : 1);
    EXPECT_EQ(opened[1].first, "UIteamRoom");
    play("wait for text 暂未开放\nwait 1");
    EXPECT_EQ(opened.back().first, "UIPVP");
    giveQuests({{16010001, QUEST_STATUS_INCOMPLETE}});
    play("open UITask 16010001\nexpect text 强化装备\ntap Task_Go_Button\nwait for btn_strengthen");
    play("expect no UITask");
}

TEST_F(QuestsTest, AWayLeadsToItsScreenAlsoWhenThatLiesUnderneath) {
    logInAsHero(40);
    // Three screens lie above each other, with UIPVP at the bottom. Going there must clear the two
    // above it, for a second UIPVP on top would leave the count above 1.
    play("tap jingjichang\nwait for UIPVP\nopen UITask\nopen UIBag");
    openDestination("UIPVP");
    play("wait until gone UITask\nwait for UIPVP\nwait 1");
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
    play("tap btnReturn");

    // The ferryman was tapped twice, and answers twice.
    for (int answer = 0; answer < 2; ++answer) {
        push(protocolno::COMMON_SCENE_NPC_RESULT,
             Value::table({{"npc_id", 11000001}, {"functionType", 13}}));
    }
    play("wait for UIWorldMap\nwait 0.5");
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
}

TEST_F(QuestsTest, PeopleAnswerAsOftenAsTheyAreSpokenToButNotIntoAFight) {
    logIn("小梅");
    const auto people = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC);
    ASSERT_FALSE(people.empty());
    const auto& person = static_cast<const Npc&>(*people.front());
    for (int time = 0; time < 3; ++time) {
        ClickEntityMgr::npcDeal(person);
        play("wait for UINpcDialogue\ntap 568 600\nwait until gone UINpcDialogue");
    }
    play("server slow");
    ClickEntityMgr::npcDeal(person);
    play("open UIBag\nwait for UINpcDialogue\nserver good");

    const Value words = Value::table({{"npc_id", person.npcId}, {"text", "你好"}});
    the<GnetMgr>().send(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
                        Value::table({{"id", BambooLevel}}));
    ASSERT_TRUE(passUntil([] { return the<UIMgr>().isExistLoading(); }));
    // The loading screen does not count for isExistUI, so the check below sees only whether the
    // answer has opened something.
    push(protocolno::COMMON_SCENE_NPC_RESULT, words);
    EXPECT_FALSE(the<UIMgr>().isExistUI());
    ASSERT_TRUE(passUntil([] { return the<SceneMgr>().isFightType(); }));
    push(protocolno::COMMON_SCENE_NPC_RESULT, words);
    passSeconds(0.5);
    EXPECT_FALSE(the<UIMgr>().isExistUI());
}

TEST_F(QuestsTest, PeopleLinkToTheirQuestsAndTheirScreen) {
    logIn("小梅");
    giveQuests({{16000002, QUEST_STATUS_COMPLETE}, {16010021, QUEST_STATUS_AVAILABLE}});
    watchFor("UIHeroBook");
    const auto speak = [this] {
        the<GnetMgr>().send(protocolno::COMMON_SCENE_QUERY_NPC,
                            Value::table({{"npc_id", 11000001}, {"open_ui", 1}}));
        play("wait for UINpcDialogue");
    };
    speak();
    play(R"(
        expect text {TB_npc 11000001 talkDesc}
        expect text [主线]{TB_plotQuest 16000002 name}[完成]
        picture people.png
        tap text {TB_npc 11000001 functionDesc}（点击进入）
        wait until gone UINpcDialogue
    )");
    EXPECT_EQ(opened.size(), 1);
    speak();
    play(R"(
        tap text [支线]{TB_plotQuest 16010021 name}[可接]
        wait for text {TB_plotQuest 16010021 acceptNpcContent}
        expect UITask
        expect no UINpcDialogue
    )");
}

TEST_F(QuestsTest, AFerrymanSpeaksOfHisQuestsAndTheStoryAndTakesAllOthersAcross) {
    logIn("小梅");
    const Npc& ferryman = *the<SceneMgr>().getNpcById(11000004);
    giveQuests({{16010006, QUEST_STATUS_INCOMPLETE}});
    ClickEntityMgr::npcDeal(ferryman);
    play("tap text [支线]{TB_plotQuest 16010006 name}[完成]\nwait for UITask\nwait 1");
    the<UIMgr>().closeAll();
    giveQuests({{16000014, QUEST_STATUS_AVAILABLE}});
    ClickEntityMgr::npcDeal(ferryman);
    play("tap text [主线]{TB_plotQuest 16000014 name}[可接]\nwait for UITask\nwait 1");
    the<UIMgr>().closeAll();
    // This quest is neither his own nor part of the story, so he opens no window about it and the
    // hero gets straight to the world map.
    giveQuests({{16010007, QUEST_STATUS_AVAILABLE}});
    ClickEntityMgr::npcDeal(ferryman);
    play("wait for UIWorldMap");
}

TEST_F(QuestsTest, WhatPeopleSayOpensOneWindowOrTheWorldMap) {
    logIn("小梅");
    for (const char* type : {"UIWorldMap", "UISociatyWithoutJoin"}) watchFor(type);
    // Of two answers with words the first stays and the second is dropped. The functionType 13
    // goes to the map without a window, while 12 puts a link into one window even when it comes
    // twice. The quest 77 gets no link, and neither does functionType 99. At the end two screens
    // are opened with ids that lead nowhere, 5 and 7, and both have to be gone after 1.2 seconds.
    play(R"(
        server pushes COMMON_SCENE_NPC_RESULT {"npc_id": 5, "functionType": 0, "text": "你好"}
        server pushes COMMON_SCENE_NPC_RESULT {"npc_id": 5, "functionType": 0, "text": "再见"}
        wait for text 你好
        expect no text 再见
        tap 568 400
        wait until gone UINpcDialogue
        server pushes COMMON_SCENE_NPC_RESULT {"npc_id": 5, "functionType": 13}
        wait 0.5
        expect no UINpcDialogue
        server pushes COMMON_SCENE_NPC_RESULT {"npc_id": 5, "functionType": 12, "text": "回帮"}
        server pushes COMMON_SCENE_NPC_RESULT {"npc_id": 5, "functionType": 12, "text": "回帮"}
        tap text 回帮
        wait until gone UINpcDialogue
        server pushes COMMON_SCENE_NPC_RESULT {"npc_id": 11000007, "functionType": 0, "text": "江湖", "task": [{"name": "起名", "quest_id": 16010010, "quest_status": false}, {"name": "没有这事", "quest_id": 77, "quest_status": false}]}
        wait for text 起名
        expect no text 没有这事
        expect no text 点击进入
        picture no-screen.png
        tap 568 200
        wait until gone UINpcDialogue
        server pushes COMMON_SCENE_NPC_RESULT {"npc_id": 5, "functionType": 99, "text": "无处"}
        wait for UINpcDialogue
        expect no text 无处
        tap 568 200
        wait until gone UINpcDialogue
        open UIFindNpc {"taskId": 16000002, "npcId": 5}
        open UITaskNpcDialogue 7
        wait 1.2
    )");
    ASSERT_EQ(opened.size(), 2);
    EXPECT_EQ(opened[0].first, "UIWorldMap");
    EXPECT_EQ(opened[1].first, "UISociatyWithoutJoin");
    EXPECT_FALSE(the<UIMgr>().isExistUI());
}

}  // namespace
}  // namespace game

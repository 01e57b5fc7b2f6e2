/*
 * Checks the cut-scenes that PlotMgr plays at the beginning, in the course and at the end of a
 * map. Most tests start one by entering a map or through hasOpenPlot, watch it with or without
 * taps, and then check that the scene goes on. While it plays, the hero, the head-up display, the
 * monsters and the time scale are in its hands, and they have to come back however it ends. What a
 * role has seen is stored under its number, so the order of logging in, enabling and playing
 * decides whether one begins at all. The last test plays all that the table names.
 */
#include <algorithm>
#include <set>

#include "engine/input/Keys.h"
#include "engine/play/Seen.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/guide/GuideParts.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/skills/CacheSkill.h"
#include "src/ui/story/BulleItem.h"
#include "src/ui/story/Plot.h"
#include "src/ui/story/PlotDialogue.h"
#include "src/world/entity/FlyBloodSprite.h"
#include "src/world/scene/DeadEndWatch.h"
#include "src/world/story/PlotMgr.h"
#include "src/world/story/PlotText.h"
#include "tests/support/LateNews.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

constexpr int HomeTown = 18029000;
constexpr int BambooScene = 18020001;
constexpr int FoxSlope = 18020003;
constexpr int ChiefsHall = 18020006;

class PlotTest : public Challenger {
protected:
    /// With nobody on it; its opening cut-scene begins.
    void showMap(int sceneId) {
        plots.dropPlots();
        if (the<SceneMgr>().getSceneId() == sceneId) the<SceneMgr>().runEmptyScene();
        the<SceneMgr>().aimSceneId = sceneId;
        the<SceneMgr>().show({});
        // Nobody waits for the hero, who never comes.
        DeadEndWatch::ofRunningScene().stopAwaiting(DeadEndWatch::NextScene);
        passSeconds(0.1);
    }
    // Cut-scenes are enabled only after the login, so that the test and not the arrival in town
    // chooses the first one.
    void arriveAsNewcomer() {
        logIn("小梅");
        plots.isEnabled = true;
    }
    /// Gives the seconds that it took. Comic pages are turned in any case.
    double watchToTheEnd(bool taps) {
        const Time begun = clock->wallClock();
        for (int turns = 0; turns < 1000 && plots.isPlayState(); ++turns) {
            if (taps || isOpen("PlotCartoon")) play("tap 568 400");
            passSeconds(0.2);
            expectBubblesOnScreen();
            expectNoNameAboveWhoLies();
        }
        EXPECT_FALSE(plots.isPlayState());
        passSeconds(0.1);
        return std::chrono::duration<double>(clock->wallClock() - begun).count();
    }
    static void expectBubblesOnScreen() {
        const engine::Size screen = engine::Director::DesignSize;
        for (Entity* actor : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC)) {
            const auto* bubble = findNodeByName<BulleItem>(actor, "bubble");
            if (bubble == nullptr || !bubble->isVisible()) continue;
            const engine::Size half = {bubble->contentSize().width / 2,
                                       bubble->contentSize().height / 2};
            // The middle of the bubble on the screen. It must keep half a width from the left and
            // right edges and half a height from the top. The lower edge is not looked at.
            const engine::Point middle = bubble->toWorld({half.width, half.height});
            EXPECT_TRUE(middle.x >= half.width && middle.x <= screen.width - half.width &&
                        middle.y <= screen.height - half.height)
                << "a bubble is cut off, at " << middle.x << ", " << middle.y;
        }
    }
    static void expectNoNameAboveWhoLies() {
        for (const Entity* actor : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC)) {
            if (actor->getCurrentMovementID() != ROLEACTION_LAY) continue;
            EXPECT_EQ(actor->nameLabel()->opacity(), 0) << actor->entityId;
        }
    }
    // Nothing of the cut-scene is left open, and what it had stopped runs again: the AI, the
    // head-up display and time at its normal pace. It does not hold after a closing one, where the
    // result follows.
    static void expectSceneGoesOn() {
        EXPECT_FALSE(isOpen("Plot") || isOpen("PlotDialogue") || isOpen("PlotCartoon"));
        EXPECT_TRUE(the<AiMgr>().getRunState());
        EXPECT_TRUE(hud().isVisible());
        EXPECT_EQ(the<engine::Director>().timeScale(), 1);
    }

    PlotMgr& plots = the<PlotMgr>();
};

TEST_F(PlotTest, ANewcomerIsToldWhyHeHasComeAndOnlyOnce) {
    plots.isEnabled = true;
    logIn("小梅");
    // The first tap comes before img_tips, the sign that the page may be turned, and must leave
    // the page as it is.
    play(R"(
        wait for PlotCartoon
        tap 568 300
        wait for img_tips
        picture comic.png
    )");
    const auto* page = findNodeByName<engine::Picture>(scene, "img_cartoon");
    EXPECT_EQ(page->picture(), "res/ui/UICartoon/cliff.png") << "the early tap turned a page";
    play("wait for img_tips\ntap 568 300");
    EXPECT_NE(page->picture(), "res/ui/UICartoon/cliff.png");
    // One page has been turned already, so these three make four, after which the talk begins.
    for (int pages = 1; pages < 4; ++pages) play("wait for img_tips\ntap 568 300");
    // The first tap on a line does not lead on: 0.8 seconds later row 1207 is still there. It
    // takes the second tap to bring 1208, so a hasty player does not lose a line.
    play(R"(
        wait for text {TB_plot 1207 talkLeft 2}
        expect icon1
        tap 568 300
        wait 0.8
        expect text {TB_plot 1207 talkLeft 2}
        picture arrival.png
        tap 568 300
        wait 0.1
        expect text {TB_plot 1208 talkRight 2}
        expect icon2
    )");
    EXPECT_FALSE(hero().isVisible() || hud().isVisible());
    EXPECT_EQ(the<SceneMgr>().getNpcById(11000001), nullptr);

    watchToTheEnd(true);
    expectSceneGoesOn();
    EXPECT_TRUE(hero().isVisible());
    EXPECT_NE(the<SceneMgr>().getNpcById(11000001), nullptr);
    // The key is made of the role's number, the map, the kind and the first row. Since the number
    // comes first, another role on the same device has marks of its own.
    EXPECT_EQ(the<engine::Storage>().whole(std::to_string(playerId) + "18029000beginPlot1201"), 1);
    EXPECT_FALSE(plots.hasOpenPlot(HomeTown, Plots::BEGIN));

    logIn("小兰");
    EXPECT_TRUE(plots.isPlayState()) << "another role on this device has not seen it";
}

TEST_F(PlotTest, WhoeverTapsQuicklyThroughOneInTownOpensNothingBelow) {
    plots.isEnabled = true;
    logIn("小梅");
    play("wait for PlotCartoon");
    // The place of the bag button, under every tap of the cut-scene. The last of them must not be
    // followed by one that opens the bag.
    const engine::Point bag = middleOf(*partOf(&hud(), "beibao"));
    const auto tap = [&] {
        the<engine::Touches>().tap(bag);
        passSeconds(0.4);
    };
    while (plots.isPlayState()) tap();
    // The next tap comes 0.4 seconds after the last and is still held back. After another 0.4
    // seconds the button works as usual.
    expectSceneGoesOn();
    tap();
    EXPECT_FALSE(isOpen("UIBag"));
    passSeconds(0.4);
    tap();
    EXPECT_TRUE(isOpen("UIBag"));
}

TEST_F(PlotTest, AHeroSeesNoneInWhatHeHasPassed) {
    plots.isEnabled = true;
    logInAsHero(20);
    constexpr int NotKnownHere = 404;
    // The news also names a map that the tables do not have, which must not keep the hero from
    // entering or bring up a cut-scene.
    push(protocolno::SCENE_STATISTICS_UPDATE,
         Value::table({{"scene_type_one", Value::table({{NotKnownHere, Value::list({1, 3})}})}}));
    enterBamboo();
    EXPECT_FALSE(plots.isPlayState());
    // Asked for directly, another map still has one to show, so the silence before was not for
    // want of being enabled.
    EXPECT_TRUE(plots.hasOpenPlot(18020016, Plots::BEGIN));

    // Nor where he is told only after the town that he has passed it.
    server->setCourier(lateNews(2));
    logInAsHero(20);
    play("wait for PlotCartoon\nwait 2");
    EXPECT_FALSE(plots.isPlayState());
    expectSceneGoesOn();
    EXPECT_TRUE(PlotTest::hero().isVisible());
}

TEST_F(PlotTest, MonstersAndJarsWaitForTheOpeningHoweverItEnds) {
    arriveAsNewcomer();
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", BambooLevel}}));
    passSeconds(3);
    const auto monsters = [] { return the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER); };
    const auto jars = [] { return the<SceneMgr>().getEntitiesByType(ENTITYTYPE::BARRIER); };
    EXPECT_TRUE(monsters().empty());
    // Asserted, because none_of below would also be true of an empty list.
    ASSERT_FALSE(jars().empty());
    EXPECT_TRUE(std::ranges::none_of(jars(), &Entity::isVisible));
    EXPECT_FALSE(the<AiMgr>().getRunState());

    // Closes the screens from outside instead of playing to the end. Monsters and jars must come
    // all the same, and the figures of the cut-scene must be gone.
    the<UIMgr>().closeAll();
    passSeconds(1);
    expectSceneGoesOn();
    EXPECT_FALSE(monsters().empty());
    EXPECT_TRUE(std::ranges::all_of(jars(), &Entity::isVisible));
    EXPECT_TRUE(the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC).empty());
}

TEST_F(PlotTest, AKeyThatIsHeldWalksTheHeroOnlyAfterIt) {
    enterQuietly();
    // Pressed before the cut-scene and never let go during it. Neither this key nor the w held
    // meanwhile may move him, but afterwards d must count again without a new press.
    the<engine::Keys>().press('d');
    passSeconds(0.2);
    plots.isEnabled = true;
    ASSERT_TRUE(plots.hasOpenPlot(18020016, Plots::BEGIN));
    const engine::Point place = hero().position();
    play("wait 0.5\nhold w 0.3");
    EXPECT_EQ(hero().position(), place);
    watchToTheEnd(true);
    passSeconds(0.5);
    EXPECT_GT(hero().x(), place.x);
    the<engine::Keys>().release('d');
}

TEST_F(PlotTest, TheHeroIsInThePictureAgainAfterIt) {
    enterQuietly();
    // One row that carries the view off to 3000 for half a second. The look after 0.3 seconds
    // therefore falls within it.
    the<Tables>().TB_plot.read(R"(
plotId | action          | delay | bindViewToPoint
4001   | bindViewToPoint | 0.5   | 3000, 200, 0
)");
    const auto isSeen = [] {
        const float place = hero().toWorld({}).x;
        return place > 0 && place < engine::Director::DesignSize.width;
    };
    plots.isEnabled = true;
    ASSERT_TRUE(plots.hasOpenPlot(18020016, Plots::BEGIN));
    passSeconds(0.3);
    EXPECT_FALSE(isSeen());
    watchToTheEnd(false);
    passSeconds(0.3);
    EXPECT_TRUE(isSeen());
}

// Sets going all that a fight may have under way: an open question, slow motion, a flying number,
// a healing label and a tip. The cut-scene must take them over at its start, and those that come
// late must not get past it.
TEST_F(PlotTest, TakesCameraPaceAndScreenFromTheFight) {
    enterQuietly();
    play("tap btnBack\nwait for text 您确定要退出吗");
    SlowMotion& slowMotion = the<SceneMgr>().getMap()->slowMotion();
    slowMotion.slowPlay(hero());
    passSeconds(0.1);
    EXPECT_LT(the<engine::Director>().timeScale(), 1);
    const auto number = engine::make<FlyBloodSprite>(engine::make<engine::Node>(), true);
    hero().stage().addFlyBloodSprite(number);
    // The label may have been deleted or merely hidden. Either is right, so a weak reference is
    // kept and asked about both.
    const engine::Weak<engine::Node> healed =
        hero().showChangeInstance.showLabel(LABELTYPE::ADDHP, 100);
    the<Tips>().showRoleTips({{"已为您自动穿上 竹刀"}});
    plots.isEnabled = true;
    ASSERT_TRUE(plots.hasOpenPlot(18020016, Plots::BEGIN));
    // Checked before any time passes: the pace is back to 1 as soon as hasOpenPlot returns.
    EXPECT_EQ(the<engine::Director>().timeScale(), 1);
    // Slow motion is asked for again while the cut-scene runs, and must not take hold.
    slowMotion.slowPlay(hero());
    // As when an ultimate ends.
    hero().stage().showForeground(true);
    passSeconds(0.3);
    EXPECT_EQ(number->parent(), nullptr);
    EXPECT_FALSE(healed && healed->isVisible());
    EXPECT_FALSE(slowMotion.isInSlowCamera());
    EXPECT_FALSE(hud().isVisible());
    play("expect no text 已为您自动穿上\nexpect no UIConfirm");
    watchToTheEnd(true);
    // The tip was held back and not thrown away, so it is shown afterwards.
    play("expect text 已为您自动穿上");
    mQuiet.reset();
    expectSceneGoesOn();
}

TEST_F(PlotTest, NothingThatTheLastBlowLetsLooseIsSeenInIt) {
    constexpr const char* SkillWithEffects = "1101";
    enterQuietly();
    hero().stateEventInstance.turnToSkillWithData(
        the<Tables>().TB_skilldata.find(SkillWithEffects));
    passSeconds(0.2);
    plots.isEnabled = true;
    ASSERT_TRUE(plots.hasOpenPlot(18020017, Plots::BEGIN));
    std::set<std::string> hidden;
    // Looks after every single step, since an effect that showed for just one step would be missed
    // by a check at the end. The ids are gathered as well, so that the test cannot pass with
    // nothing there to hide.
    for (int step = 0; step < 40; ++step) {
        passSeconds(engine::Director::StepSeconds);
        for (const Element* one : the<SceneMgr>().getMap()->stage().getElements()) {
            if (one->belongEntityId != hero().entityId) continue;
            EXPECT_FALSE(one->isVisible()) << one->entityId << " in step " << step;
            hidden.insert(one->entityId);
        }
    }
    EXPECT_GT(hidden.size(), 1U) << "one that was there, and one that came later";
}

TEST_F(PlotTest, WhatANewLevelBringsComesAfterItAndCutsNothingOff) {
    logInAsHero(59);
    plots.isEnabled = true;
    ASSERT_TRUE(plots.hasOpenPlot(18020046, Plots::BEGIN));
    play("wait for PlotDialogue");
    // The new level comes in the middle of the talk. Its unlocking must wait, because it would
    // cover or end the cut-scene, and it must not be forgotten afterwards.
    the<OpenIconMgr>().openIconByLevel(59, 60);
    follower<GuideView>()->uncoverTown();
    passSeconds(0.3);
    EXPECT_TRUE(isOpen("Plot"));
    EXPECT_FALSE(the<UIMainMgr>().isUnlocking());
    watchToTheEnd(true);
    expectSceneGoesOn();
    EXPECT_TRUE(the<UIMainMgr>().isUnlocking());
}

TEST_F(PlotTest, TheFallenAreAskedAfterItAndLoseNoTimeToAnswer) {
    enterQuietly();
    fall();
    plots.isEnabled = true;
    ASSERT_TRUE(plots.hasOpenPlot(18020016, Plots::BEGIN));
    // Long enough for the question to have come up if the cut-scene did not hold it back.
    passSeconds(5);
    EXPECT_FALSE(isOpen("UIResurgence"));
    watchToTheEnd(true);
    play("wait for resurgenceBtn");

    // His allies win the map while he thinks about it.
    ASSERT_TRUE(plots.hasOpenPlot(18020017, Plots::BEGIN));
    // The time to answer must stand still during these 12 seconds, or the button below would have
    // lost its use. Then one tap has him on his feet within 3 seconds.
    passSeconds(12);
    ASSERT_TRUE(plots.isPlayState());
    watchToTheEnd(true);
    play("tap resurgenceBtn");
    EXPECT_TRUE(passUntil([] { return !hero().isDead(); }, 3));
}

TEST_F(PlotTest, ASecondOneWaitsAndEachReportsItsOwnMoment) {
    arriveAsNewcomer();
    showMap(FoxSlope);
    the<SceneMgr>().getMap()->npcs().add({{.id = 77, .npcId = 11000001}});
    bool areDoorsOpen = false;
    // This map has no closing one, so the answer is false even while the opening plays. The next
    // line gets true, although its cut-scene has to wait its turn.
    EXPECT_FALSE(plots.hasOpenPlot(FoxSlope, Plots::END));
    EXPECT_TRUE(plots.hasOpenPlot(FoxSlope, Plots::PROCESS, [&] { areDoorsOpen = true; }));

    // The figure in town dress is out of the scene while a cut-scene plays, so its return tells
    // that the opening has ended. The callback of the second one must not have been called by
    // then.
    ASSERT_TRUE(passUntil([] { return the<SceneMgr>().getNpcById(11000001) != nullptr; }, 40));
    EXPECT_FALSE(areDoorsOpen);
    play("wait for text {TB_plot 2458 talkRight 2}");
    watchToTheEnd(false);
    EXPECT_TRUE(areDoorsOpen);
    expectSceneGoesOn();
}

TEST_F(PlotTest, AChangeOfSceneOrALogoutDropsItWithAllThatItHeld) {
    arriveAsNewcomer();
    bool hasEnded = false;
    // Its figures are still being loaded.
    ASSERT_TRUE(plots.hasOpenPlot(ChiefsHall, Plots::BEGIN, [&] { hasEnded = true; }));
    ASSERT_FALSE(isOpen("Plot"));
    the<SceneMgr>().enter(
        Value::table({{"r", msgno::SUCCESS}, {"p", Value::table({{"map_id", HomeTown}})}}));
    passSeconds(0.3);
    // A dropped cut-scene does not call its callback, since the map that the callback was meant
    // for has been left.
    EXPECT_FALSE(plots.isPlayState() || isOpen("Plot") || hasEnded);
    EXPECT_FALSE(plots.hasOpenPlot(ChiefsHall, Plots::BEGIN)) << "the server led him on from it";

    showMap(BambooScene);
    play("wait for text {TB_plot 2211 talkRight 2}");
    logInAsHero(20);
    ASSERT_TRUE(passUntil(isInTown));
    expectSceneGoesOn();
    EXPECT_NE(the<SceneMgr>().getNpcById(11000001), nullptr);
}

TEST_F(PlotTest, WhatALostLineBreaksOffComesAgainAlsoWhenTheDungeonIsWonByThen) {
    // Enabled anew on each entry and entered by the level's number, 18010007. The cut-scenes
    // themselves are asked for by the number of the map, 18020009 at the end of this test.
    const auto enterWreck = [this] {
        plots.isEnabled = true;
        enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18010007}}));
    };
    // A cut line must not count as having seen the cut-scene, unlike a change of scene that the
    // server orders. The long wait puts a minute between the break and the new login.
    const auto loseLine = [this] {
        play("server cuts\nwait for text 服务器已断开连接");
        // The player looks up a minute later.
        play("wait 60\ntap BtnConfirm\nwait for TextServer");
        logInAsHero(23);
    };
    logInAsHero(23);
    enterWreck();
    ASSERT_TRUE(plots.isPlayState());
    loseLine();
    enterWreck();
    EXPECT_TRUE(plots.isPlayState()) << "the opening";
    watchToTheEnd(true);

    slayUntil([&] { return plots.isPlayState(); });
    play("wait for text {TB_plot 3454 talkLeft 2}");
    loseLine();
    // The level counts as won though its closing was broken off. The opening, watched to its end
    // before, stays away, but the closing has to come once more.
    ASSERT_TRUE(the<CacheFuben>().isPassedFuBen(18010007));
    enterWreck();
    EXPECT_FALSE(plots.isPlayState()) << "he has skipped through the opening";
    slayUntil([&] { return plots.isPlayState(); });
    play("wait for text {TB_plot 3454 talkLeft 2}");
    watchToTheEnd(true);
    loseLine();
    // Seen to its end this time, so a further lost line does not bring it back.
    EXPECT_FALSE(plots.hasOpenPlot(18020009, Plots::END));
}

TEST_F(PlotTest, AfterTheClosingOneComesTheResultAndTheWorldStaysStill) {
    logInAsHero(23);
    plots.isEnabled = true;
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18010007}}));
    watchToTheEnd(true);
    slayUntil([&] { return plots.isPlayState(); });
    play("wait for text {TB_plot 3454 talkLeft 2}\npicture closing.png\nexpect no UILevelClearing");
    const auto victory = the<SceneMgr>().getMap()->victioryArmature;
    // The figure of victory exists during the closing and is only hidden, so that it can appear
    // together with the result.
    ASSERT_TRUE(victory);
    EXPECT_FALSE(victory->isVisible());
    watchToTheEnd(true);
    EXPECT_TRUE(victory->isVisible() && isOpen("UILevelClearing"));
    // Unlike after an opening, the hero stays hidden and the AI stays still, because the result
    // now stands before a finished map.
    EXPECT_FALSE(hero().isVisible());
    EXPECT_FALSE(the<AiMgr>().getRunState());
}

TEST_F(PlotTest, WhatTakesNoTimeLeavesTheLineWhereItIs) {
    arriveAsNewcomer();
    // Row 2202 shakes the scene without a delay, so the line of 2201 must stand until 2203
    // replaces it. Row 2204 shakes for half a second, and during that time the line has to be
    // hidden.
    the<Tables>().TB_plot.read(R"(
plotId | action     | nextId | delay | aside
2201   | aside      | 2202   | 0.5   | 一
2202   | sceneShake | 2203   |       |
2203   | aside      | 2204   | 0.5   | 二
2204   | sceneShake | 2205   | 0.5   |
2205   | aside      |        | 0.5   | 三
)");
    showMap(BambooScene);
    play("wait for text 一");
    const auto* line = findNodeByName(scene, "DialogueBg");
    for (int step = 0; step < 30; ++step) {
        passSeconds(engine::Director::StepSeconds);
        EXPECT_TRUE(line->isVisible()) << step;
    }
    play("expect text 二\nwait 0.3");
    EXPECT_FALSE(line->isVisible());

    play("wait for text 三");
    while (!hud().isVisible()) passSeconds(engine::Director::StepSeconds);
    // Looked up again, as the screen that held the earlier one may have been deleted by now.
    line = findNodeByName(scene, "DialogueBg");
    EXPECT_FALSE(line != nullptr && line->isVisible()) << "the last line stands over the fight";
}

TEST_F(PlotTest, RowsThatGoRoundOrHaveTooManyNoughtsHoldNobody) {
    arriveAsNewcomer();
    // The two rows lead to each other without an end, with a pace and a delay of a thousand
    // million. The cut-scene must still come to an end within the turns that watchToTheEnd allows,
    // and give back a pace of 1.
    the<Tables>().TB_plot.read(R"(
plotId | action       | nextId | delay      | setTimeScale
2201   | setTimeScale | 2202   |            | 1000000000
2202   | sceneShake   | 2201   | 1000000000 |
)");
    showMap(BambooScene);
    watchToTheEnd(false);
    EXPECT_EQ(the<engine::Director>().timeScale(), 1);
}

TEST_F(PlotTest, RowsThatLackWhatTheyNeedDoNothing) {
    arriveAsNewcomer();
    // Each row has an action without the value it works on, or, in 2204, a speaker whom nobody
    // knows. Such rows only let their 0.2 seconds pass, so no talk opens and the pace stays at 1.
    the<Tables>().TB_plot.read(R"(
plotId | action       | nextId | delay | bublle
2201   | aside        | 2202   | 0.2   |
2202   | interlude    | 2203   | 0.2   |
2203   | whiteFlash   | 2204   | 0.2   |
2204   | bublle       | 2205   | 0.2   | nobody, 喂
2205   | setTimeScale |        | 0.2   |
)");
    showMap(BambooScene);
    ASSERT_TRUE(plots.isPlayState());
    while (plots.isPlayState()) {
        passSeconds(engine::Director::StepSeconds);
        EXPECT_FALSE(isOpen("PlotDialogue"));
        EXPECT_EQ(the<engine::Director>().timeScale(), 1);
    }
}

TEST_F(PlotTest, TheBellsStrokeCutsTheWaitShort) {
    arriveAsNewcomer();
    showMap(18020012);
    // Its row would wait for three seconds.
    play(R"(
        patience 3.5
        wait for text {TB_plot 4306 aside}
        picture bell.png
    )");
}

TEST_F(PlotTest, TheFirstFightIsAMemoryThatEndsInTown) {
    arriveAsNewcomer();
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18110001}}));
    play(R"(
        wait for text {TB_plot 1001 interlude 2}
        picture interlude.png
        wait for text {TB_plot 1011 talkLeft 2}
        picture ferry.png
    )");
    // The memory has a stretch of slow motion of its own. It is waited for here, so that the check
    // after the end proves that the pace was given back.
    ASSERT_TRUE(passUntil([] { return the<engine::Director>().timeScale() < 1; }));
    watchToTheEnd(false);
    expectSceneGoesOn();

    slayUntil([&] { return plots.isPlayState(); });
    const std::string skill =
        the<Tables>().TB_skill_lev.find(*CacheSkill::getSkillIdByOrder(1))->name;
    play("patience 20\nwait for text 叫" + skill + "\npicture memory.png");
    // The bone called dagu must show the picture of the hero's own first skill, which plotIconPath
    // finds for the mark $1.
    engine::Armature* memory = the<SceneMgr>().getEntity("EFFECTPlOT8")->armature();
    const engine::Sprite* icon = memory->bone("dagu")->display();
    ASSERT_NE(icon, nullptr);
    EXPECT_TRUE(icon->isVisible());
    EXPECT_EQ(icon->picture(), plotIconPath("$1"));
    play("wait for PlotCartoon");
    // The memory leads straight into the comic, and by then the scene is already the home town.
    EXPECT_EQ(the<SceneMgr>().getSceneId(), HomeTown);
}

TEST_F(PlotTest, MarksAreFilledOnce) {
    logIn("小梅");
    const auto skill = [](int n) {
        return the<Tables>().TB_skill_lev.find(*CacheSkill::getSkillIdByOrder(n));
    };
    const std::string hero = the<Tables>().TB_createRole.find(ROLE_PROFESSION_KNIFE)->name;
    // In a spoken line @1 becomes the role's name and @2 the name of his profession, while $2
    // stays as written. An interlude fills $2 with the name of the second skill, and $3 gives that
    // same name.
    EXPECT_EQ(plotLine("@1：@2，$2@"), "小梅：" + hero + "，$2@");
    EXPECT_EQ(plotInterlude("$2和$3"), skill(2)->name + "和" + skill(2)->name);
    EXPECT_EQ(plotIconPath("$2"), skill(2)->skillIcon + "_1.png");
    // No skill has this place, so the path is empty rather than a file that does not exist.
    EXPECT_EQ(plotIconPath("$999"), "");
    // A name may itself look like marks. What has been filled in must not be read again, or this
    // player would be called after his profession and skill.
    the<DTRole>().name = "@2$1";
    EXPECT_EQ(plotInterlude("@1"), "@2$1");
}

TEST_F(PlotTest, ABubbleShowsThreeKnownFacesOrItsText) {
    auto* bubble = scene->add(engine::make<BulleItem>());
    // Of the six parts, "../x" is no number and 99 has no picture, so both are passed over. That
    // leaves 12, 07, 01 and 02, and the last finds no room among the three places.
    bubble->setDialogue("@icon@12@../x@99@07@01@02");
    std::vector<std::string> faces;
    for (const char* name : {"Image1", "image2", "image3"}) {
        // Cuts off the 23 letters of "res/ui/Chat/expression/" and leaves the file name.
        faces.push_back(partOf<engine::Picture>(bubble, name)->picture().substr(23));
    }
    EXPECT_EQ(faces, (std::vector<std::string>{"12.png", "07.png", "01.png"}));
    play("expect no text @icon");
    // The same bubble is used again for words, so the faces of the last call must be hidden.
    bubble->setDialogue("回去。");
    play("expect text 回去。\nexpect no Image1");
}

TEST_F(PlotTest, AFaceWhoseNumberLooksLikeTheMarkOfANameIsShown) {
    arriveAsNewcomer();
    showMap(BambooScene);
    const auto isFaceShown = [&] {
        const auto* face = findNodeByName<engine::Picture>(scene, "Image1");
        // Face 18 begins with the same "@1" as the mark for the role's name. Filling that in first
        // would leave a name and an 8 in place of the face.
        return face != nullptr && face->picture() == "res/ui/Chat/expression/18.png";
    };
    EXPECT_TRUE(passUntil(isFaceShown, 40));
}

TEST_F(PlotTest, ThePlainTalkOffersAQuestUntilItIsTouched) {
    logIn("小梅");
    const Value quest = Value::table({{"quest_id", 16000001}, {"quest_status", false}});
    const Value task = Value::table({{"name", "想不起来的人"}, {"quest", quest}});
    // Opened with an answer of the server and not by a cut-scene. The quest in it has not been
    // taken yet, so FunBtn sends the acceptance with the numbers of the figure and the quest.
    the<UIMgr>().open<PlotDialogue>()->npcDialogue(
        Value::table({{"p", Value::table({{"npc_id", 11000001}, {"task", task}})}}));
    play(R"(
        tap FunBtn
        expect sent COMMON_SCENE_ACCEPT_NPC_QUEST {"npc_id": 11000001, "quest_id": 16000001}
        tap 568 400
        wait until gone PlotDialogue
    )");
}

constexpr int EndOfTheStory = 7952;
using PlotLongTest = PlotTest;

// The alias gives this test a suite name of its own, by which a filter can run it or leave it out.
// For each map, kind and profession it watches once without taps and once with them. It then
// compares the two times and makes sure that no figures or effects are left over.
TEST_F(PlotLongTest, EveryCutSceneComesToItsEndAndSoonerWithTaps) {
    arriveAsNewcomer();
    // Of this role only the number is used, so that nothing counts as seen.
    DTRole& role = the<DTRole>();
    for (const TriggerPlotRow* row : the<Tables>().TB_triggerPlot.byId()) {
        for (const auto& [kind, firstRows] : {std::pair{Plots::BEGIN, row->beginPlot},
                                              {Plots::PROCESS, row->processPlot},
                                              {Plots::END, row->endPlot}}) {
            for (const auto& [profession, first] : firstRows) {
                SCOPED_TRACE(first);
                // Indexed by taps: the first is the time without them, the second the time with
                // them.
                double seconds[2] = {};
                for (const bool taps : {false, true}) {
                    // Off while the map is shown, so that its own opening does not start before
                    // the one under test.
                    plots.isEnabled = false;
                    passUntil([] { return the<SceneMgr>().getMap() != nullptr; });
                    showMap(row->id);
                    plots.isEnabled = true;
                    // A new number for each round has no marks in storage. Otherwise the second
                    // round would count the cut-scene as seen and hasOpenPlot would give false.
                    ++role.mPlayerID;
                    role.profession = profession == "2" ? 2 : 1;
                    ASSERT_TRUE(plots.hasOpenPlot(row->id, kind));
                    seconds[taps] = watchToTheEnd(taps);
                    // After a closing one the world stays still for the result, so the check would
                    // fail there.
                    if (kind != std::string(Plots::END)) expectSceneGoesOn();
                    EXPECT_TRUE(the<SceneMgr>().getEntitiesByType(ENTITYTYPE::NPC).empty());
                    EXPECT_TRUE(the<SceneMgr>().getEntitiesByType(ENTITYTYPE::EFFECTPlOT).empty());
                }
                EXPECT_LT(seconds[true], seconds[false]);
                // 45 seconds are the limit for a cut-scene that nobody taps through, except that
                // the one beginning with row 7952 may take up to 100.
                EXPECT_LT(seconds[false], first == EndOfTheStory ? 100 : 45);
            }
        }
    }
}

}  // namespace
}  // namespace game

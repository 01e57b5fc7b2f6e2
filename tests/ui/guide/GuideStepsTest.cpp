/*
 * Plays through the guides in the loaded tables, in town, across repeated logins and in the
 * dungeons, and checks that what a step asks can be done. follow() takes the step on show, checks
 * its hole and the notices, repeats obey() until it has ended and notes its id in followed.
 * followInTown() and followThroughLevel() bring up one step after another for it. The town and
 * fight tests then compare followed with the table, so a step that did not come up fails them too.
 * The newcomer's test relies on getOn() and moment() instead.
 */
#include <algorithm>

#include "src/state/bag/DTBag.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/guide/OpenIconMgr.h"
#include "src/state/quests/CacheTask.h"
#include "src/ui/notices/UITips.h"
#include "src/ui/quests/TaskMgr.h"
#include "src/world/things/Door.h"
#include "tests/ui/guide/Guided.h"

// Every step of the designers' table is followed the way it tells the player to.

namespace game {
namespace {

using EndsBy = GuideEnd::KindIs;

class GuideStepsLongTest : public Guided {
protected:
    /// Does what the step that is shown asks, until it has ended.
    void follow() {
        const NewGuideRow& step = overlay()->guideData;
        SCOPED_TRACE("step " + std::to_string(step.id));
        passSeconds(0.6);
        // Somebody may have answered meanwhile.
        if (overlay() == nullptr) return;
        // Noted only after the pause: an overlay that went meanwhile has to come again before its
        // id counts as followed.
        followed.insert(step.id);
        play("picture guide-" + std::to_string(step.id) + ".png");
        if (!step.operateDesc.empty()) expectUnderHole(step.operateDesc);
        expectClearOfNotices();
        // One deed need not be enough, as a walk of half a second may stop short of its goal. The
        // assertion after 20 tries returns from this method alone, so the callers' loops ask
        // HasFatalFailure() themselves.
        for (int tries = 0; tries < 20 && shownStep() == step.id; ++tries) obey(step);
        ASSERT_NE(shownStep(), step.id);
        if (step.isOpenMenu) {
            EXPECT_TRUE(passUntil([] { return the<UIMgr>().isExistUI(); })) << "it leads nowhere";
        }
    }

    /// The control's middle lies in the hole, and the hole within its frame on the control.
    static void expectUnderHole(const std::string& name) {
        const engine::Rect hole = overlay()->hole;
        // One corner of the hole, moved in by the frame's width, stands for the whole. toNode()
        // takes it into the control's own space, which is why the box there begins at 0, 0.
        const engine::Point corner{hole.x + UINewGuide::FrameWidth,
                                   hole.y + UINewGuide::FrameWidth};
        std::string places;
        for (const engine::Node* node : engine::allShown()) {
            // Several shown nodes may bear the name. One that fits is enough; the places of the
            // others are told only when none does.
            if (node->name() != name) continue;
            const engine::Size size = node->contentSize();
            const engine::Point place = engine::middleOf(*node);
            if (hole.contains(place) &&
                engine::Rect{0, 0, size.width, size.height}.contains(node->toNode(corner))) {
                return;
            }
            places += " at " + std::to_string(place.x) + ", " + std::to_string(place.y);
        }
        ADD_FAILURE() << name << " is not under the hole" << places;
    }

    /// What floats by leaves the step's words alone.
    static void expectClearOfNotices() {
        const auto& tips = dynamic_cast<UITips&>(*the<SceneMgr>().getScene()->tipsLayer.get());
        const engine::Point place = tips.roleTips->toWorld({});
        // Centred on the origin of roleTips: with that at x 568 the strip reaches from 438 to 698.
        // Only nodes with words are held against it, so a picture may lie there.
        const engine::Rect notice{place.x - 130, place.y, 260, 24};
        for (const engine::Node* node : engine::allShown(*overlay())) {
            const engine::Size size = node->contentSize();
            const engine::Point corner = node->toWorld({});
            const std::string words = engine::textOf(*node);
            const engine::Rect box{corner.x, corner.y, size.width, size.height};
            EXPECT_FALSE(!words.empty() && box.overlaps(notice)) << words << " lies under notices";
        }
    }

    // The way a step ends chooses the deed. A kind without a branch of its own is waited out in a
    // fight and answered by a tap in the hole elsewhere. Each call is one try, so the caller has
    // to look whether the step has gone.
    void obey(const NewGuideRow& step) {
        const GuideEnd& end = step.endGuideCondition;
        if (end.kind == EndsBy::position) {
            play("hold d 0.5");
        } else if (end.kind == EndsBy::button) {
            // Button numbers run from -1 to 3 and are shifted by one to make an index: -1 drags
            // the stick 60 to the right, 0 taps buttonA, 3 taps btnAutoFight.
            constexpr const char* Deeds[] = {"drag 160 134 to 220 134 in 0.2", "tap buttonA",
                                             "tap buttonB", "tap buttonC", "tap btnAutoFight"};
            play(Deeds[end.button + 1]);
        } else if (end.kind == EndsBy::skill) {
            pressKeysOf(step);
        } else if (end.kind == EndsBy::cleared) {
            slayUntil([&step] { return shownStep() != step.id; });
        } else if (the<SceneMgr>().isFightType() && !the<UIMgr>().isExistUI()) {
            passSeconds(1);
        } else {
            tapHole();
        }
    }

    /// Those on its banner; plain blows without one.
    void pressKeysOf(const NewGuideRow& step) {
        // Four zeros mean four presses of j. A tip with skills replaces them by those of his
        // profession, so 0, 2 becomes j and then l. A profession that the tip lacks makes at()
        // throw.
        std::vector<int> buttons(4, 0);
        for (const GuideTip& tip : step.uiTips) {
            if (tip.skills.empty()) continue;
            buttons = tip.skills.at(std::to_string(the<DTRole>().profession)).buttons;
        }
        passSeconds(1.5);
        hero().energyEventInstance->setEnergyValue(100);
        for (const int button : buttons) {
            play(std::string("press ") + "jkl"[button]);
            passUntil([] { return !the<UIMainMgr>().getOptions(1); }, 1);
        }
    }

    /// Until nothing more comes. A screen that the guide has nothing to say about is closed.
    void followInTown() {
        // Stops once neither a step nor a screen has come for 8 seconds.
        while (!HasFatalFailure() &&
               passUntil([] { return overlay() || the<UIMgr>().isExistUI(); }, 8)) {
            passUntil([] { return !the<UIMainMgr>().isUnlocking(); });
            // A hammer may have to land first.
            if (passUntil(overlay, 1.2)) {
                follow();
            } else if (isOpen("UIFindNpc")) {
                play("tap btn");
            } else {
                // Left open, the screen would keep the loop's condition true for ever.
                the<UIMgr>().close();
            }
        }
    }

    void followThroughLevel(int id) {
        enterLevel(id);
        // On the map where he already stands there is nothing to fight for. Any other is reached
        // by fighting until a door is open and then changing the scene.
        for (const int map : the<Tables>().TB_gamelevel.find(id)->levelID) {
            if (the<SceneMgr>().getSceneId() != map) {
                bool isOpen = false;
                slayUntil([&] { return isOpen || (isOpen = areDoorsOpen()); });
                enterBy(protocolno::COMMON_SCENE_CHANGE, Value::table({{"map_id", map}}));
            }
            // Lives until the end of this pass of the loop, so the hold is gone before the fight
            // for the next map begins.
            const Minds::Hold quiet = the<AiMgr>().hold();
            // No deed ends a step of the kind never, so such a step closes the work on this map.
            // The comparison at the end of the fight test leaves these steps out as well.
            while (!HasFatalFailure() && passUntil(overlay, 3) &&
                   overlay()->guideData.endGuideCondition.kind != EndsBy::never) {
                follow();
            }
        }
    }

    /// The step that is shown, or else where in the story he is.
    std::string moment() const {
        // Two moments with the same text count as one place to break off. Without a step it is
        // made of the scene, the number of copies and the cut-scene, such as "18020001 2
        // watching".
        if (overlay()) return std::to_string(shownStep());
        return std::to_string(the<SceneMgr>().getSceneId()) + " " +
               std::to_string(truth("copies").size()) + (isOpen("Plot") ? " watching" : "");
    }

    /// One deed on the way to the first hand-in; false when none is left to do.
    bool getOn() {
        // The step on show comes first, because taps beside its hole do not get through to what
        // lies below.
        if (overlay()) {
            obey(overlay()->guideData);
        } else if (isOpen("UIWearEquipTips")) {
            // The guide tells him what to do the first time.
            if (!passUntil(overlay, 3)) play("tap wearBtn");
        } else if (isOpen("UIFindNpc")) {
            play("tap btn");
        } else if (isOpen("UISkill")) {
            play("tap skill_backBtn");
        } else if (the<Plots>().isPlayState()) {
            play("tap 568 400");
        } else if (the<SceneMgr>().isFightType()) {
            slayUntil([] { return overlay() || the<UIMgr>().isExistUI(); });
        } else if (!the<OpenIconMgr>().checkIfInOpenList("jineng")) {
            play("tap trackPlate\nwait 2");
        } else {
            // A button that is still unlocking counts as getting on; otherwise mere waiting would
            // use up the idle turns.
            return the<UIMainMgr>().isUnlocking();
        }
        return true;
    }

    static bool areDoorsOpen() {
        return std::ranges::any_of(
            the<SceneMgr>().getEntitiesByType(ENTITYTYPE::DOOR),
            [](Entity* door) { return static_cast<Door*>(door)->isActive(); });
    }

    void leaveLevel() { enterBy(protocolno::COMMON_SCENE_CHANGE, {}); }

    /// All steps of the table for which that holds.
    static std::set<int> stepsThat(const std::function<bool(const NewGuideRow&)>& isMeant) {
        std::set<int> ids;
        for (const NewGuideRow& step : the<Tables>().TB_newGuide) {
            if (isMeant(step)) ids.insert(step.id);
        }
        return ids;
    }
    // guideUI holds either the name of a screen or the number of a map, and the prefix tells them
    // apart.
    static bool isOnScreen(const NewGuideRow& step) { return step.guideUI.starts_with("UI"); }
    /// The dungeons, but for the first fights, that have such a step on one of their maps.
    static std::set<int> levelsWhere(const std::function<bool(const NewGuideRow&)>& isMeant) {
        std::set<int> levels;
        for (const GamelevelRow& level : the<Tables>().TB_gamelevel) {
            for (const NewGuideRow& step : the<Tables>().TB_newGuide) {
                const bool isThere = std::ranges::any_of(
                    level.levelID, [&](int map) { return step.guideUI == std::to_string(map); });
                if (level.fubenID < FirstFights && isThere && isMeant(step))
                    levels.insert(level.fubenID);
            }
        }
        return levels;
    }

    // Adding the profession gives the hero's own first fight: 18110001 or 18110002.
    static constexpr int FirstFights = 18110000;

    std::set<int> followed;
};

TEST_F(GuideStepsLongTest, InTownEveryHoleLiesOnItsButtonAllThroughTheStory) {
    logIn("小梅");
    // Only where nothing is worn does a weapon have to be taken up by hand.
    the<DTBag>().sendUndressItem(EquipmentRow::Dress_locationIs::weapon);
    followInTown();

    constexpr int LastGuidedQuest = 16000050;
    // The step of the loop also runs after the last guided quest, so that one needs a successor
    // too, and the chain has to lead past 16000050 for the loop to end.
    for (int id = 16000002; id <= LastGuidedQuest;
         id = the<Tables>().TB_plotQuest.find(id)->nextQuestId.front()) {
        // Marked complete on the server beforehand, so that the quest can be handed in without
        // being played.
        setTruth("quests",
                 truth("quests").set(id, Value::table({{"state", QUEST_STATUS_COMPLETE}})));
        the<TaskMgr>().sendTaskFinish(id);
        followInTown();
    }
    EXPECT_EQ(followed, stepsThat([](const NewGuideRow& step) {
                  return isOnScreen(step) && step.guideUI != "UILevelClearing";
              }));
    EXPECT_FALSE(the<NewGuideMgr>().checkIfInNewGuide());
}

TEST_F(GuideStepsLongTest, ANewcomerGetsOnAtWhateverStepOrCutSceneHeLogsInAnew) {
    logIn("旁人");
    play("with first-fights\nwith cut-scenes");
    // A break skips steps, so the next newcomer breaks off where nobody has yet.
    std::set<std::string> breaks;
    // Each round adds a character to the name and so begins with a new hero. The rounds end when
    // one of them has found no new moment to break off at.
    for (std::string name = "梅"; !HasFailure(); name += "子") {
        const std::size_t before = breaks.size();
        logIn(name + "儿");
        for (int turns = 0, idle = 0; idle < 5; ++turns) {
            ASSERT_LT(turns, 300) << engine::whatIsShown();
            passSeconds(0.7);
            ASSERT_TRUE(passUntil([] { return the<SceneMgr>().getMap() != nullptr; }));
            // Only a moment that nobody has met before leads to a new login under the same name;
            // getOn() then goes on from wherever that login has put him.
            if (breaks.insert(moment()).second) logIn(name + "儿");
            idle = getOn() ? 0 : idle + 1;
        }
        EXPECT_NE(the<DTRole>().getBodyItemID(EquipmentRow::Dress_locationIs::weapon), 0);
        play("tap beibao\nwait for UIBag");
        if (breaks.size() == before) break;
    }
    // Guards against rounds that end early and would pass without having reached these steps.
    for (const char* step : {"100001", "100006", "2700002", "2800002", "2900001", "500003"}) {
        EXPECT_TRUE(breaks.contains(step)) << step;
    }
}

TEST_F(GuideStepsLongTest, InFightsBothHeroesCanDoWhatEveryStepAsks) {
    // Steps that end by skills ask for keys that depend on the profession, so their dungeons are
    // played by both heroes and the others by one.
    const std::set<int> teachSkills = levelsWhere(
        [](const NewGuideRow& step) { return step.endGuideCondition.kind == EndsBy::skill; });
    for (const int profession : {1, 2}) {
        logInBeforeFirstFight(profession);
        followThroughLevel(FirstFights + profession);
        for (const int level : teachSkills) {
            const int opensAt = the<Tables>().TB_gamelevel.find(level)->needRoleLevel;
            logInUnguided(std::max(opensAt, 20), profession);
            followThroughLevel(level);
        }
    }
    logInUnguided(130);
    followThroughLevel(BambooLevel);
    // Here the fight goes on after the map's own steps, because the step on UILevelClearing, which
    // the town test leaves out, is expected below.
    slayUntil(overlay);
    follow();
    play("tap resceneBtn");
    awaitTown();
    for (const int level : levelsWhere([](const NewGuideRow&) { return true; })) {
        if (level == BambooLevel || teachSkills.contains(level)) continue;
        followThroughLevel(level);
        leaveLevel();
    }
    EXPECT_EQ(followed, stepsThat([](const NewGuideRow& step) {
                  return step.guideUI == "UILevelClearing" ||
                         (!isOnScreen(step) && step.endGuideCondition.kind != EndsBy::never);
              }));
}

}  // namespace
}  // namespace game

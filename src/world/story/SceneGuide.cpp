/*
 * Shows guide steps at set moments of a scene and closes them when the hero, a barrier or the
 * server reports what they wait for. NewGuideMgr holds the current step; nearly every function
 * here asks stepHere or awaitedEnd first, so a step of another scene has no effect.
 * startSceneGuide puts marks on the map and starts the position poll, and endSceneGuide takes both
 * away again. The hold on the monsters is separate state: it outlives a step and is lifted by a
 * later step, by checkIsloadMonster when no step applies, or by leaveScene.
 */
#include "src/world/story/SceneGuide.h"

#include <algorithm>
#include <utility>

#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/NewGuideEffect.h"
#include "src/world/things/Barrier.h"

namespace game {

using namespace engine;

namespace {

using EndKind = GuideEnd::KindIs;

// The `isGuideImmediate` of a step.
constexpr int WithFirstWave = 1;
constexpr int WithScene = 2;

constexpr int BarrierSteps[] = {2000001, 5000001};
/// The guides whose steps give their buff, each with the scene where they do.
constexpr std::pair<int, int> BuffedGuides[] = {{10, 18020001}, {60, 18020005}, {70, 18020013}};
constexpr int UltimateGuide = 40;
constexpr int ComboForUltimate = 150;

/// The current step, if it belongs to the running scene. One that is over, and that no other
/// follows, holds and hides nothing any more.
const NewGuideRow* stepHere() {
    // Waiting means not shown yet, active means on screen. A step that is neither is treated as
    // none, although the manager still returns its row.
    const NewGuideMgr& guide = the<NewGuideMgr>();
    const NewGuideRow* step = guide.step();
    if (step == nullptr || !(guide.isWaiting() || guide.isActive())) return nullptr;
    return step->guideUI == std::to_string(the<SceneMgr>().getSceneId()) ? step : nullptr;
}

/// The end of that step, if it is shown and ends this way.
const GuideEnd* awaitedEnd(int kind) {
    const NewGuideRow* step = stepHere();
    const bool isSo = step && the<NewGuideMgr>().isActive() && step->endGuideCondition.kind == kind;
    return isSo ? &step->endGuideCondition : nullptr;
}

// The buff goes only to a step that is still waiting, so a call for one already shown does not add
// it again. Guide and scene must match as a pair: guide 10 gives its buff in 18020001 but not in
// 18020005.
void showOnScene(int sceneId, std::optional<GuideType> type) {
    NewGuideMgr& guide = the<NewGuideMgr>();
    const NewGuideRow* step = guide.step();
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero && step && guide.isWaiting() && step->addBuffId != 0 &&
        std::ranges::count(BuffedGuides, std::pair(step->conditionId, sceneId)) > 0) {
        hero->buffInfoInstance.addBuff({.buffId = step->addBuffId});
    }
    guide.checkIfOpenGuide(std::to_string(sceneId), type);
}

void showIfDue(int sceneId, int moment) {
    const NewGuideRow* step = the<NewGuideMgr>().step();
    if (step && step->isGuideImmediate == moment) showOnScene(sceneId, TYPE_GUIDE_SCENE);
}

/// The fight buttons tell their option code; the tables number them from 0.
int guideButtonOf(int code) {
    // Codes other than the three skills pass through unchanged and are compared directly with the
    // TYPE_GUIDE_FIGHTING_BUTTON numbers.
    switch (code) {
        case OPTIONTYPE::SKILL_A: return TYPE_GUIDE_FIGHTING_BUTTON_A;
        case OPTIONTYPE::SKILL_B: return TYPE_GUIDE_FIGHTING_BUTTON_B;
        case OPTIONTYPE::SKILL_C: return TYPE_GUIDE_FIGHTING_BUTTON_C;
        default: return code;
    }
}

}  // namespace

void SceneGuide::registerMsg() {
    // leaveScene keeps ultimateFlag, since that has to last across scenes; it is cleared only
    // here.
    leaveScene();
    ultimateFlag = false;
    the<GnetMgr>().reg(protocolno::COMMON_ECTYPE_COMPLETE,
                       callback<&SceneGuide::resvLevelSuccess>(this));
}

// A scene begins and ends

void SceneGuide::checkGameLevelCondition(int sceneId) {
    the<NewGuideMgr>().checkGuideCondition(NEW_GAMELEVEL, std::to_string(sceneId));
}

void SceneGuide::checkIfHideBtn(int) {
    auto* view = follower<GuideView>();
    if (const NewGuideRow* step = stepHere(); step && view) view->hideButtons(*step);
}

void SceneGuide::checkWhenSceneGuideBefore(int sceneId) {
    showIfDue(sceneId, WithScene);
}

void SceneGuide::checkWhenSceneGuide(int sceneId) {
    showIfDue(sceneId, WithFirstWave);
}

// Without a step for this scene the hold is lifted. A step due at another moment than the scene's
// start leaves the hold as it is, because its own start will set it.
bool SceneGuide::checkIsloadMonster() {
    const NewGuideRow* step = stepHere();
    if (step == nullptr) {
        isNewGuidePlay = false;
    } else if (step->isGuideImmediate == WithScene) {
        applyMonsterHold(*step);
    }
    return isNewGuidePlay;
}

/// A step that does not speak of the monsters leaves them as the one before did.
void SceneGuide::applyMonsterHold(const NewGuideRow& step) {
    const auto tip = std::ranges::find(step.uiTips, "isloadMonster", &GuideTip::name);
    // Only the code list {0} holds the monsters back; {1}, an empty list or a longer one lets them
    // come.
    if (tip != step.uiTips.end()) isNewGuidePlay = tip->codes == std::vector{0};
}

// Needs both a hold and a step that a press or a tap ends. A step that asks for button A keeps the
// hero standing; one that asks for the rocker, or that ends at a position, does not, as the hero
// could never fulfil it.
bool SceneGuide::keepsHeroStanding() const {
    const GuideEnd* press = awaitedEnd(EndKind::button);
    const bool asksToWalk = press != nullptr && press->button == TYPE_GUIDE_FIGHTING_BUTTON_ROCKER;
    return isNewGuidePlay && !asksToWalk && (press != nullptr || awaitedEnd(EndKind::tap));
}

void SceneGuide::leaveScene() {
    endSceneGuide();
    isNewGuidePlay = false;
}

// The ground

void SceneGuide::startSceneGuide(const NewGuideRow& step) {
    constexpr int LabelZ = 100000;
    constexpr double PollSeconds = 0.1;
    // Comes before the test for a map, so that the marks and the poll of the step before go even
    // when there is nowhere to put new ones. It also means that no two polls run at once.
    endSceneGuide();
    MapScene* map = the<SceneMgr>().getMap();
    if (map == nullptr) return;
    applyMonsterHold(step);
    for (const GuideMark& mark : step.sceneGuideEffect) {
        const auto effect = make<NewGuideEffect>(mark);
        sceneGuideTab.emplace_back(map->stage().add(effect, effect->zOrder()));
        // A label needs both a text and a place; a position of zero counts as not set.
        if (mark.label.empty() || mark.labelPosition == Point()) continue;
        sceneGuideTab.emplace_back(
            map->stage().add(makeGuideLabel(mark.label, mark.labelPosition), LabelZ));
    }
    if (!step.sceneGuideEffect.empty()) watchBarrier(step);
    if (step.endGuideCondition.kind == EndKind::position) {
        // The position is copied into the callback, so the poll does not depend on the step's row.
        gPosScheduler.start([this, x = step.endGuideCondition.x](double) { checkPosition(x); },
                            PollSeconds);
    }
}

void SceneGuide::endSceneGuide() {
    gPosScheduler.stop();
    // The list is emptied before the nodes are removed. The handles are weak because the stage
    // owns the nodes and may have dropped them already.
    for (const Weak<Node>& node : std::exchange(sceneGuideTab, {})) {
        if (node) node->removeFromParent();
    }
}

// What ends a step

void SceneGuide::checkPosition(double x) {
    const Player* hero = the<SceneMgr>().getCurrentPlayer();
    // Only reaching or passing x from the left counts: with x = 600, a hero at 600 or 640 closes
    // the step, one at 590 does not.
    if (hero && hero->x() >= x) the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_SCENE);
}

void SceneGuide::watchBarrier(const NewGuideRow& step) {
    if (std::ranges::count(BarrierSteps, step.id) == 0) return;
    const std::vector<Entity*> barriers = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::BARRIER);
    if (barriers.empty()) return;
    // Only the first barrier is watched, and its previous hook is replaced. The callback compares
    // addresses, so a barrier that dies after the guide has moved on closes nothing.
    static_cast<Barrier*>(barriers.front())->onSelfDie = [&step] {
        if (stepHere() == &step) the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_SCENE_PAUSE);
    };
}

void SceneGuide::clickFightingFunc(int code) {
    const GuideEnd* end = awaitedEnd(EndKind::button);
    if (end && end->button == guideButtonOf(code)) {
        the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_SCENE);
    }
}

void SceneGuide::endGuideSkillTips(const std::string& skillId) {
    const GuideEnd* end = awaitedEnd(EndKind::skill);
    if (end == nullptr) return;
    // The wanted skill is listed by profession; a profession without an entry cannot end the step
    // this way.
    const auto wanted = end->skill.find(std::to_string(the<DTRole>().profession));
    if (wanted != end->skill.end() && wanted->second == skillId) {
        the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_SCENE);
    }
}

void SceneGuide::resvLevelSuccess(const Value& message) {
    if (!isPushGood(message, "新手引导收到服务器清完怪的数据出错")) return;
    NewGuideMgr& guide = the<NewGuideMgr>();
    const NewGuideRow* step = stepHere();
    if (step == nullptr) return;
    // Unlike awaitedEnd, this does not ask whether the step is shown, so a waiting one is closed
    // as well. Any other step that still waits is opened now and passed at once, while one already
    // on screen is left to its own end.
    if (step->endGuideCondition.kind == EndKind::cleared) {
        guide.closeAndCheckGuide(TYPE_GUIDE_SCENE);
    } else if (guide.isWaiting()) {
        guide.checkIfOpenGuide(step->guideUI, TYPE_GUIDE_SCENE_PAUSE);
        guide.passStep();
    }
}

// The ultimate skill

void SceneGuide::checkSecondMonster() {
    const NewGuideRow* step = stepHere();
    // Passing no combo count takes the branch of ultimateGuideFunc that is not about hits.
    if (step && step->id == UltimateCast && the<NewGuideMgr>().isWaiting()) {
        ultimateGuideFunc(the<SceneMgr>().getSceneId(), std::nullopt);
    }
}

void SceneGuide::ultimateGuideFunc(int sceneId, std::optional<int> comboCount) {
    const NewGuideRow* step = stepHere();
    if (step == nullptr || step->conditionId != UltimateGuide) return;
    // The first-hit step answers only to calls with a combo count, the other steps of this guide
    // only to calls without one.
    if (step->id == UltimateFirstHit) {
        // The order matters: a count of 0 returns before the exchange and so does not use up the
        // one showing.
        if (comboCount.value_or(0) < 1 || std::exchange(ultimateFlag, true)) return;
    } else if (comboCount) {
        return;
    }
    DTRole& role = the<DTRole>();
    // Raises the combo but never lowers it: 20 becomes 150, 180 stays. It is done before the step
    // is shown.
    if (step->id == UltimateCast) role.setHitCombo(std::max(role.mHitCombo, ComboForUltimate));
    showOnScene(sceneId, std::nullopt);
}

}  // namespace game

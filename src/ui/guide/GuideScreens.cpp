#include "src/ui/guide/GuideScreens.h"

#include "src/base/NotifyMgr.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/skills/CacheSkill.h"
#include "src/tables/Tables.h"
#include "src/ui/guide/GuideTips.h"
#include "src/ui/guide/UINewGuide.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/ui/hud/controls/UIController.h"
#include "src/ui/hud/menu/UIMainMenu.h"
#include "src/ui/hud/town/UITaskAni.h"
#include "src/ui/stack/Dusk.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/stack/UIScreenLock.h"
#include "src/world/role/Player.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/FindWayMgr.h"
#include "src/world/story/PlotMgr.h"
#include "src/world/story/SceneGuide.h"

namespace game {

using namespace engine;

namespace {

/// For the tracker's own hand to come back.
constexpr double PointerSeconds = 0.6;
/// After a window, in whose place somebody may answer him.
constexpr double PointerSecondsAfterWindow = 1;
constexpr double ULTIMATETIME = 3;
constexpr double OfferSeconds = 8;
/// A suspending step goes on after this long, even if the answer that it waits for never comes.
constexpr double LongestLock = 5;
// Of the scene's actions.
/// With which a step waits for its turn.
constexpr int WaitingStepTag = 7771;
/// While the next window may be about to open.
constexpr int SettlingTag = 7772;
constexpr int PointerTag = 7773;

void after(double seconds, Node& owner, std::function<void()> then, int tag = 0) {
    owner.runAction(act::sequence(act::wait(seconds), act::call(std::move(then))), tag);
}

bool isInFront(const NewGuideRow& step) {
    const UIMgr& screens = the<UIMgr>();
    const UIMainMgr& hud = the<UIMainMgr>();
    if (screens.isExistConfirm() || hud.isUnlocking() || the<PlotMgr>().isPlayState()) return false;
    if (screens.isExistUI()) return step.guideUI == screens.getTopUIType();
    if (step.guideUI == NewGuideMgr::Town) {
        // A new skill is told of first.
        return hud.hasMenu() && the<CacheSkill>().getActiveSkillList()->empty() &&
               the<SceneMgr>().getScene()->action(SettlingTag) == nullptr;
    }
    return step.guideUI == std::to_string(the<SceneMgr>().getSceneId());
}

/// What a quest has brought is seen first.
bool letsRewardsFly(const NewGuideRow& step) {
    return step.guideUI == NewGuideMgr::Town && UITaskAni::isAnyPlaying();
}

}  // namespace

void GuideScreens::init() {
    Services::lend<FightGuide>(the<SceneGuide>());
    Services::lend<GuideGround>(the<SceneGuide>());
    Services::lend<GuideView>(*this);
    the<NotifyMgr>().reg(UIMgr::AllClosedEvent, callback<&GuideScreens::onAllClosed>(this));
}

void GuideScreens::onAllClosed() {
    if (mDusk) {
        // What the step had lit has gone with its window.
        mDusk->setHole({});
    } else {
        // Between two talks the town is in front for a moment.
        constexpr double SettlingSeconds = 0.15;
        GameScene& scene = *the<SceneMgr>().getScene();
        scene.stopAction(SettlingTag);
        scene.runAction(act::wait(SettlingSeconds), SettlingTag);
    }
    if (isTownInSight()) the<NewGuideMgr>().checkIfOpenGuide(NewGuideMgr::Town);
    showPointerIn(PointerSecondsAfterWindow);
}

bool GuideScreens::isTownInSight() const {
    return the<UIMainMgr>().hasMenu() && !the<UIMgr>().isExistUI();
}

/// What does not come twice has its turn first: a cut-scene, an offer of better equipment, the
/// result of a sweep, a seat in a team.
void GuideScreens::uncoverTown() {
    UIMgr& screens = the<UIMgr>();
    if (!the<UIMainMgr>().hasMenu() || the<PlotMgr>().isPlayState()) return;
    for (const char* once : {"UIWearEquipTips", "UISwap", "UITeam"}) {
        if (screens.getUIByType(once) != nullptr) return;
    }
    screens.closeAll();
}

// The overlay

void GuideScreens::showStep(const NewGuideRow& step, std::optional<GuideType> type) {
    the<SceneMgr>().getScene()->stopAction(WaitingStepTag);
    if (type) return openGuideLayer(step, type);
    // A hole that is taken from the screen needs the screen filled.
    if (step.isSpecialDeal) return tryAgain(step);
    openWhenInFront(step);
}

void GuideScreens::openWhenInFront(const NewGuideRow& step) {
    if (letsRewardsFly(step) || !isInFront(step)) return tryAgain(step);
    UIMainMenu* menu = the<UIMainMgr>().getMainMenu();
    if (step.isOpenMenu && isTownInSight()) {
        if (!menu->menuControlFlag) menu->autoOpenMenu();
        if (menu->isSliding()) return tryAgain(step);
    }
    openGuideLayer(step, std::nullopt);
}

void GuideScreens::tryAgain(const NewGuideRow& step) {
    after(
        0, *the<SceneMgr>().getScene(), [this, &step] { openWhenInFront(step); }, WaitingStepTag);
}

void GuideScreens::openGuideLayer(const NewGuideRow& step, std::optional<GuideType> type) {
    if (newguidelayer) newguidelayer->removeFromParent();
    removeLockLayer();
    if (UIMainMenu* menu = the<UIMainMgr>().getMainMenu()) {
        menu->tracker.showPointer(false);
        menu->tracker.setBtnEnabled(true);
    }

    const bool isUltimate = step.id >= UltimateFirstHit && step.id <= UltimateDone;
    std::function<void()> tapped;
    if (!type && !isUltimate) tapped = [this, &step] { onHoleTapped(step); };
    UINewGuide* const layer =
        the<SceneMgr>().getScene()->add(make<UINewGuide>(step, tapped), UIMgr::ScreenZ);
    newguidelayer = layer;
    // Once it is shown, it doesn't flicker for a number that comes late.
    layer->setUpdate([layer, isItsTurn = false](float) mutable {
        isItsTurn = isItsTurn || !letsRewardsFly(layer->guideData);
        layer->setVisible(isItsTurn && isInFront(layer->guideData));
        // Its screen may have been closed and opened again.
        const UIBase* const screen = the<UIMgr>().getTopUI();
        if (layer->isVisible() && screen != nullptr && layer->isDrawnBefore(*screen)) {
            layer->scene()->addChild(layer->shared_from_this(), UIMgr::ScreenZ);
        }
    });
    Dusk::endAll(*the<SceneMgr>().getScene());
    if (isUltimate && step.id != UltimateCast) {
        after(ULTIMATETIME, *layer,
              [] { the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_ULTIMATE); });
    }
    // Auto-fight is only offered; whoever fights on by himself has read it.
    const GuideEnd& end = step.endGuideCondition;
    if (end.kind == GuideEnd::KindIs::button && end.button == TYPE_GUIDE_FIGHTING_BUTTON_AUTO) {
        after(OfferSeconds, *layer,
              [] { the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_SCENE); });
    }
    runGuideTips(step, *layer, [&step] {
        if (step.endGuideCondition.kind != GuideEnd::KindIs::tap) return;
        the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_SCENE);
    });
    the<NewGuideMgr>().onStepShown(type);
}

void GuideScreens::removeStep() {
    GameScene* const scene = the<SceneMgr>().getScene();
    if (scene == nullptr) return;
    scene->stopAction(WaitingStepTag);
    if (!newguidelayer) return;
    if (newguidelayer->isVisible()) {
        mDusk = scene->add(make<Dusk>(UINewGuide::ShadeOpacity, newguidelayer->litPlace()),
                           UIMgr::TipsZ);
    }
    std::exchange(newguidelayer, {})->removeFromParent();
    showPointerIn(PointerSeconds);
}

/// It leads nowhere while the player is on his way, reads or talks to somebody.
void GuideScreens::showPointerIn(double seconds) {
    GameScene& scene = *the<SceneMgr>().getScene();
    const auto show = [this, seconds] {
        if (isStepShown()) return;
        const Player* hero = the<SceneMgr>().getCurrentPlayer();
        const auto& way = the<FindWayMgr>().getFindWayData();
        // A dungeon's door takes a moment to open. Whoever has left a talk keeps its goal.
        const bool isOnHisWay = (hero != nullptr && hero->state == ROLESTATE_RUN) ||
                                (way && way->targetType == TaskWayData::Type::Scene);
        if (isOnHisWay || the<UIMgr>().isAnyOpen()) return showPointerIn(seconds);
        the<UIMainMgr>().showGuidePointer(true);
    };
    scene.stopAction(PointerTag);
    after(seconds, scene, show, PointerTag);
}

bool GuideScreens::isStepShown() const {
    return newguidelayer && newguidelayer->scene() == the<SceneMgr>().getScene();
}

void GuideScreens::hideButtons(const NewGuideRow& step) {
    hideGuidedButtons(step);
}

void GuideScreens::giveButtonsBack() {
    if (UIController* controller = the<UIMainMgr>().getUIController()) controller->offerAll();
}

void GuideScreens::onHoleTapped(const NewGuideRow& step) {
    if (!step.isGuideSuspend) return the<NewGuideMgr>().closeAndCheckGuide();
    LockForContinue();
    the<NewGuideMgr>().closeAndCheckGuide(TYPE_GUIDE_SUSPEND);
}

// The lock between a suspending step and the next

void GuideScreens::LockForContinue() {
    removeLockLayer();
    Node* const lock = the<SceneMgr>().getScene()->add(make<UIScreenLock>(), UIMgr::ScreenZ);
    lockScreenLayer = lock;
    after(LongestLock, *lock, [] { the<NotifyMgr>().push(NewGuideMgr::ContinueGuide); });
}

void GuideScreens::removeLockLayer() {
    if (lockScreenLayer) std::exchange(lockScreenLayer, {})->removeFromParent();
}

}  // namespace game

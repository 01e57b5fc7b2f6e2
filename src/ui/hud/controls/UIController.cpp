#include "src/ui/hud/controls/UIController.h"

#include "engine/scene/Director.h"
#include "src/base/GeometryHelpers.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/NativeCalls.h"
#include "src/net/protocolno.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/ui/common/Asking.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/Player.h"
#include "src/world/scene/DeadEndWatch.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"
#include "src/world/story/ClickEntityMgr.h"
#include "src/world/story/FindWayMgr.h"
#include "src/world/story/PlotMgr.h"
#include "src/world/story/SceneGuide.h"
#include "src/world/things/Door.h"

namespace game {

using namespace engine;

namespace {

/// After all screens and widgets.
constexpr int ControllerPriority = 1;
constexpr double DoorRetrySeconds = 1;

/// Beside the picture, where a hand may hold the device.
bool isOnBorder(Point place) {
    const Size picture = Director::DesignSize;
    return !Rect{0, 0, picture.width, picture.height}.contains(place);
}

void tellGuideOfButton(int code) {
    the<SceneGuide>().clickFightingFunc(code);
}

}  // namespace

UIController::UIController(SceneType type)
    : HudPanel("res/ui/UIController/UIController.json"),
      stick(*widget("stickLayer")),
      backBtn(widget("btnBack")),
      autoFightBtn(widget("btnAutoFight")),
      cAutoFightBtn(widget("close_auto")),
      sceneType(type),
      mIsStartHeld(type == SCENE_TYPE_WORLDBOSS) {
    if (sceneType == SCENE_TYPE_TOWN) {
        the<UIMainMgr>().isAutoFight = false;
        // A key that is held when a window opens leads on once it has closed.
        setUpdate([this, heeded = true](float) mutable {
            const bool heeds = ControllerStick::heedsKeys();
            if (heeds == std::exchange(heeded, heeds)) return;
            heeds ? leadOn() : stick.followKeys();
        });
    } else {
        addFightControls();
    }
}

void UIController::onEnter() {
    // In the arena both heroes fight by themselves.
    if (sceneType == SCENE_TYPE_ARENA) return setVisible(false);
    hearFingers();
    the<NotifyMgr>().reg(fight::DoorOpened, callback<&UIController::updateAutoFight>(this));
    the<NotifyMgr>().reg(DeadEndWatch::FightStandsStill,
                         callback<&UIController::offerWayOut>(this));
    if (button) {
        autoFight();
        button->showSkills();
        the<NotifyMgr>().reg(CacheSkillQuickSet::CHANGED,
                             callback<&UIController::showSkills>(this));
    }
    // Until the switch is applied again, the player may steer a hero who fights by himself.
    mIsActive = true;
}

void UIController::addFightControls() {
    button = add(make<ControllerButton>(*widget("btnLayer"), [this] { return isActive(); }));
    backBtn->setVisible(true);
    addCallBackToGUIButton(backBtn, callback<&UIController::askToLeave>(this));
    addCallBackToGUIButton(autoFightBtn, [this](Widget&) { switchAutoFight(true); });
    addCallBackToGUIButton(cAutoFightBtn, [this](Widget&) { switchAutoFight(false); });
    // The guide has him stand, and a stick or key that is still held leads him on afterwards.
    setUpdate([this, stood = false](float) mutable {
        const bool stands = the<SceneGuide>().keepsHeroStanding();
        if (stands != std::exchange(stood, stands) && takesKeys()) stick.takeUp();
        // Whoever walks already has no need to be told how.
        if (stick.getFormatMoveOffset() != Point{}) {
            the<SceneGuide>().clickFightingFunc(TYPE_GUIDE_FIGHTING_BUTTON_ROCKER);
        }
    });
    Widget* const caption = widget("autoFightFont");
    // At a world boss all may be over for a moment only.
    caption->setUpdate([caption](float) {
        const MapScene* const map = the<SceneMgr>().getMap();
        const bool isOver = map == nullptr || map->ectypeResult || SceneMgr::isEndOfFightShown();
        caption->setVisible(the<UIMainMgr>().isAutoFight && !isOver);
    });
}

void UIController::setActivity(bool isOn) {
    takeInput(isOn);
    if (isOn && std::exchange(mIsStartHeld, false)) takeHero();
}

void UIController::takeHero() {
    if (button) button->showSkills();
    if (!takesKeys()) return;
    leadOn();
    if (!stick.isActiveState()) hearFingers();
}

void UIController::leadOn() {
    // Whoever is led through a town is led on.
    const bool isLed = button == nullptr && the<FindWayMgr>().getFindWayData();
    if (takesKeys() && !isLed) stick.takeUp();
}

void UIController::takeInput(bool isOn) {
    if (isOn && !mIsActive) hearFingers();
    mIsActive = isOn;
    if (!isOn && stick.isActiveState()) stick.inactive();
}

void UIController::hearFingers() {
    the<Touches>().remove(mTouches);
    mTouches = the<Touches>().add(
        this, [this](const Touch& touch) { return onTouch(touch); }, ControllerPriority, false);
}

bool UIController::takesKeys() const {
    return sceneType != SCENE_TYPE_ARENA && !mIsStartHeld && !the<PlotMgr>().isPlayState();
}

bool UIController::meansStick(const Touch& touch) const {
    constexpr float LongestTap = 24;
    return isActive() && ControllerStick::isActiveAt(touch.start) &&
           lengthOf(touch.place - touch.start) > LongestTap && !the<Screens>().isAnyOpen();
}

bool UIController::onTouch(const Touch& touch) {
    ClickEntityMgr& people = the<ClickEntityMgr>();
    switch (touch.phase) {
        case TouchPhase::Began:
            if (!isActive()) return false;
            // A hand that rests there stirs now and then, also into the picture.
            if (isOnBorder(touch.start) && (isOnBorder(touch.place) || !meansStick(touch))) {
                return false;
            }
            // One that has come down long ago is no tap.
            if (touch.place == touch.start && people.onTouchBegan(touch.place)) return true;
            if (!ControllerStick::isActiveAt(touch.start)) return false;
            stick.activeAt(touch.place);
            return true;
        case TouchPhase::Moved:
            if (stick.isActiveState() || (meansStick(touch) && people.onTouchCancelled())) {
                stick.activeAt(touch.place);
            }
            return true;
        case TouchPhase::Ended: people.onTouchEnded(touch.place); break;
        case TouchPhase::Cancelled: people.onTouchCancelled(); break;
    }
    if (stick.isActiveState()) stick.release();
    return true;
}

void UIController::switchAutoFight(bool isOn) {
    the<UIMainMgr>().isAutoFight = isOn;
    autoFight();
    // Where the other switch comes, while all other fingers count.
    the<Touches>().missSecondTap();
    tellGuideOfButton(isOn ? TYPE_GUIDE_FIGHTING_BUTTON_AUTO
                           : TYPE_GUIDE_FIGHTING_BUTTON_CANCEL_AUTO);
}

void UIController::autoFight(bool rebind) {
    Player* hero = the<SceneMgr>().getCurrentPlayer();
    if (hero == nullptr) return;
    const bool isOn = the<UIMainMgr>().isAutoFight;
    hero->setAiValid(isOn);
    takeInput(!isOn);
    showAutoFight(isOn);
    if (rebind) mHasAutoFightAi = false;
    if (!isOn) return;
    if (!mHasAutoFightAi) mHasAutoFightAi = the<AiMgr>().bindingAiToPlayer(hero->stage());
    for (Entity* entity : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::DOOR)) {
        if (!static_cast<Door*>(entity)->isActive()) continue;
        the<NotifyMgr>().push(fight::DoorOpened, Value::table({{"doorId", entity->id}}));
    }
}

void UIController::showAutoFight(bool isOn) {
    const bool isOffered = !the<SceneMgr>().isNewPlayerScene();
    // One that the guide has taken away takes no touch, and stays away.
    autoFightBtn->setVisible(isOffered && !isOn && autoFightBtn->isTouchEnabled());
    cAutoFightBtn->setVisible(isOffered && isOn && cAutoFightBtn->isTouchEnabled());
}

void UIController::offerAll() {
    if (button == nullptr) return;
    for (const int tag : {OPTIONTYPE::SKILL_A, OPTIONTYPE::SKILL_B, OPTIONTYPE::SKILL_C}) {
        button->getButton(tag)->setVisible(true);
    }
    for (Widget* control : {backBtn, autoFightBtn, cAutoFightBtn}) offer(*control, true);
    showAutoFight(the<UIMainMgr>().isAutoFight);
}

void UIController::updateAutoFight(const NotifyEvent& event) {
    if (!the<UIMainMgr>().isAutoFight || the<SceneMgr>().getCurrentPlayer() == nullptr) return;
    const int doorId = whole(event.data["doorId"]);
    // Again whenever he has stopped: a trap, a last splash or a wall may end his walk early.
    const auto tryToWalk = act::call([this, doorId] {
        if (!the<UIMainMgr>().isAutoFight) return stopAction(doorId);
        Player* hero = the<SceneMgr>().getCurrentPlayer();
        const auto door = the<SceneMgr>().getPointByDoorId(doorId);
        if (hero && door && hero->state != ROLESTATE_RUN) hero->moveActionInstance.moveTo(*door);
    });
    stopAction(doorId);
    runAction(act::forever(act::sequence(act::wait(DoorRetrySeconds), tryToWalk)), doorId);
}

void UIController::offerWayOut() {
    if (backBtn->isVisible()) return;
    offer(*backBtn, true);
    the<Tips>().showRoleTips({{"战斗没有进展，可以退出了", colors::Yellow}}, LongTip);
}

void UIController::askToLeave() {
    const bool isBoss = sceneType == SCENE_TYPE_WORLDBOSS;
    askThen(this, isBoss ? "您确定退出boss战吗?" : "您确定要退出吗？", [] {
        the<NativeCalls>().setCopyFail();
        the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
    });
    tellGuideOfButton(TYPE_GUIDE_FIGHTING_BUTTON_EXIT);
}

}  // namespace game

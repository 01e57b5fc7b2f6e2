/*
 * Passes calls from screens and lower layers on to the pieces of the current HUD. Each call looks
 * the HUD up afresh through UIMgr and keeps no pointer, so a change of scene leaves nothing stale
 * here. A missing HUD or piece gives an empty answer, or the call does nothing. The barrage calls
 * go to BarrageMgr instead, and the keyboard layer and skill reminder are made on demand.
 */
#include "src/ui/hud/UIMainMgr.h"

#include "src/state/role/DTRole.h"
#include "src/ui/hud/UIBuffIcon.h"
#include "src/ui/hud/UIMain.h"
#include "src/ui/hud/barrage/BarrageMgr.h"
#include "src/ui/hud/controls/KeyboardListenerLayer.h"
#include "src/ui/hud/controls/UIController.h"
#include "src/ui/hud/fight/UICombo.h"
#include "src/ui/hud/fight/UIFightPremise.h"
#include "src/ui/hud/fight/UIHpMpBar.h"
#include "src/ui/hud/menu/UIMainMenu.h"
#include "src/ui/hud/town/UIExpBar.h"
#include "src/ui/hud/town/UIMajorIcon.h"
#include "src/ui/hud/town/UISkillRemind.h"
#include "src/ui/stack/UIMgr.h"
#include "src/world/scene/GameScene.h"

namespace game {

using namespace engine;

namespace {

/// That piece of the running HUD; none without either.
template <class Piece>
Piece* pieceOfHud(Piece* UIMain::*piece) {
    // Fetched on each call, since a HUD ends with its scene. The member pointer picks the piece,
    // so one null check on the HUD serves them all; the piece itself may still be null.
    const UIMain* hud = the<UIMainMgr>().getUIMain();
    return hud ? hud->*piece : nullptr;
}

}  // namespace

void UIMainMgr::init() {
    // UIMgr deals in a plain int, which is turned back into a SceneType here. The maker has to be
    // set before the first scene asks for a HUD.
    the<UIMgr>().setHudMaker([](int type) { return make<UIMain>(static_cast<SceneType>(type)); });
    // The three interfaces are lent as this very object, so it must outlive those who use them.
    Services::lend<FightHud>(*this);
    Services::lend<SceneHud>(*this);
    Services::lend<MenuHud>(*this);
}

UIMain* UIMainMgr::getUIMain() const {
    // The cast is unchecked. It holds because the maker set in init makes nothing but UIMain.
    return static_cast<UIMain*>(the<UIMgr>().getUIMain());
}

UIController* UIMainMgr::getUIController() const {
    return pieceOfHud(&UIMain::controller);
}

ControllerButton* UIMainMgr::getFightButtons() const {
    const UIController* controller = getUIController();
    return controller ? controller->button : nullptr;
}

UICombo* UIMainMgr::getCombo() const {
    return pieceOfHud(&UIMain::combo);
}

UIFightPremise* UIMainMgr::getFightDesc() const {
    return pieceOfHud(&UIMain::fightPremise);
}

UIMainMenu* UIMainMgr::getMainMenu() const {
    return pieceOfHud(&UIMain::mainMenu);
}

Point UIMainMgr::getFormatMoveOffset() const {
    const UIController* controller = getUIController();
    // Without a controller the offset is zero, the same answer as for a stick at rest.
    return controller ? controller->stick.getFormatMoveOffset() : Point{};
}

std::optional<int> UIMainMgr::getOptions(double seconds) const {
    const ControllerButton* buttons = getFightButtons();
    // Empty in two cases: there are no buttons, or their latest press is older than `seconds` or
    // already removed.
    return buttons ? buttons->getOptions(seconds) : std::nullopt;
}

void UIMainMgr::removeOptions() {
    if (auto* buttons = getFightButtons()) buttons->removeOptions();
}

void UIMainMgr::showSkillButtonCD(const std::string& skillId, double left) {
    // The buttons also report the skill to SceneGuide, so without them that report is not made
    // either.
    if (auto* buttons = getFightButtons()) buttons->showSkillButtonCD(skillId, left);
}

void UIMainMgr::showSkillsBarred(bool areBarred) {
    if (auto* buttons = getFightButtons()) buttons->showSkillsBarred(areBarred);
}

int UIMainMgr::hitCombo() const {
    // The count lives in DTRole, yet it reads as 0 wherever the combo piece is absent, as in a
    // town.
    return getCombo() ? the<DTRole>().mHitCombo : 0;
}

void UIMainMgr::onPlayerHit() {
    if (auto* combo = getCombo()) combo->onPlayerHit();
}

void UIMainMgr::useComboCount(int count) {
    if (auto* combo = getCombo()) combo->useComboCount(count);
}

void UIMainMgr::setHudVisible(bool isVisible) {
    if (auto* hud = getUIMain()) hud->setVisible(isVisible);
}

std::optional<Rect> UIMainMgr::getRoleIconBox() const {
    const UIHpMpBar* bar = pieceOfHud(&UIMain::curPlayerHpMpBar);
    // Wrapped in an optional so that both branches have one type; a town has no such bar and gives
    // none.
    return bar ? std::optional(bar->getRoleIconBox()) : std::nullopt;
}

void UIMainMgr::addKeyboardLayer(GameScene& scene) {
    scene.addChild(make<KeyboardListenerLayer>());
}

void UIMainMgr::autoFight(bool rebind) {
    if (auto* controller = getUIController()) controller->autoFight(rebind);
}

void UIMainMgr::releaseStick() {
    if (auto* controller = getUIController()) controller->stick.letGo();
}

void UIMainMgr::handOverHero() {
    if (auto* controller = getUIController()) controller->takeHero();
}

void UIMainMgr::updateMonsterDieCount() {
    if (auto* premise = getFightDesc()) premise->updateMonsterDieCount();
}

void UIMainMgr::updataBarrageData(int sceneId) {
    // This needs no HUD: BarrageMgr keeps the scene and the wave itself and looks for the strip
    // only when there is something to say.
    the<BarrageMgr>().updataBarrageData(sceneId);
}

void UIMainMgr::AddCount(int waveTag) {
    the<BarrageMgr>().AddCount(waveTag);
}

std::shared_ptr<Node> UIMainMgr::createSkillRemind() {
    return make<UISkillRemind>();
}

bool UIMainMgr::isUnlocking() const {
    const UIMainMenu* menu = getMainMenu();
    // False without a menu, so nobody waits in a fight for a button to arrive.
    return menu != nullptr && menu->isButtonArriving();
}

void UIMainMgr::showGuidePointer(bool isShown) {
    if (UIMainMenu* menu = getMainMenu()) menu->tracker.showPointer(isShown);
}

void UIMainMgr::openIcon(const std::string& key) {
    if (auto* menu = getMainMenu()) menu->openIcon(key);
}

}  // namespace game

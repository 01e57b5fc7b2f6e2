/*
 * Keeps the open windows in a stack beside the scene that draws them, with separate slots for an
 * ordinary question, an urgent one and the loading screen. Opening by name goes through the table
 * of makers into show, which pushes the window, tells the guide, adds it to the scene and sorts
 * out the veils. The close methods for windows end in closeWithUI, while the remove methods leave
 * out the veils and the closing event. Town screens asked for during loading wait in uiReady until
 * openReadyUI.
 */
#include "src/ui/stack/UIMgr.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Storage.h"
#include "engine/input/Touches.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/base/TimeHelpers.h"
#include "src/net/NativeCalls.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/state/role/DTRole.h"
#include "src/ui/stack/Dusk.h"
#include "src/ui/stack/LifePoints.h"
#include "src/ui/stack/LoginFlags.h"
#include "src/ui/stack/UIConfirm.h"
#include "src/ui/stack/UILoading.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

/// Of the picture that darkens everything below a window.
constexpr const char* VeilName = "veil";

// The role's id is part of the key, so another role on the same device is still asked.
std::string storageKeyOf(const std::string& skipKey) {
    return "notAskedOn." + std::to_string(the<DTRole>().mPlayerID) + "." + skipKey;
}

}  // namespace

void UIMgr::addScreenType(const std::string& type, ScreenMaker maker) {
    mMakers[type] = std::move(maker);
}

std::vector<std::string> UIMgr::screenTypes() const {
    std::vector<std::string> types;
    for (const auto& [type, maker] : mMakers) types.push_back(type);
    return types;
}

void UIMgr::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_SCENE_FAIL_UI, callback<&UIMgr::openCommonFail>(this));
}

void UIMgr::initMain(GameScene* scene) {
    check(scene != nullptr, "UIMgr:initMain scene为nil");
    removeAll();
    if (mHudMaker) scene->uiMain = scene->add(mHudMaker(scene->sceneType), HudZ);
}

void UIMgr::initTipsLayer(GameScene& scene) {
    if (mTipsMaker) scene.tipsLayer = scene.add(mTipsMaker(scene.sceneType), TipsZ);
    // removeAll spares the urgent box, so it moves on to each new scene until it is answered.
    if (mUrgent) showUrgent(scene);
}

// Notices may say why it has come, so they stay readable.
void UIMgr::showUrgent(GameScene& scene) {
    mUrgent->removeFromParent();
    scene.addChild(mUrgent, UrgentZ);
    if (scene.tipsLayer) scene.tipsLayer->setZOrder(UrgentZ + 1);
}

Node* UIMgr::getUIMain() const {
    const GameScene* scene = the<SceneMgr>().getScene();
    return scene ? scene->uiMain.get() : nullptr;
}

GameScene& UIMgr::scene() {
    GameScene* const scene = the<SceneMgr>().getScene();
    check(scene != nullptr, "UIMgr: no scene to show a screen on");
    return *scene;
}

void UIMgr::show(const std::shared_ptr<UIBase>& screen) {
    // On the stack before it enters, so that code run by its onEnter already finds it there. The
    // guide's condition also comes first, for entering asks the guide for a waiting step.
    uiLayers.push_back(screen);
    the<NewGuideMgr>().checkGuideCondition(NEW_OPEN_UI, screen->getType());
    scene().addChild(screen, ScreenZ);
    layVeils();
    // The answer that opens it may come long after the tap.
    the<Touches>().missSecondTap();
}

/// One over the other, they would make the town nearly black.
bool UIMgr::layVeils() {
    // Goes from the top down: the first veil found is shown and those below it are hidden. With A
    // and C veiled and B between them without one, C gets 255 and A gets 0.
    bool isLaid = false;
    for (auto screen = uiLayers.rbegin(); screen != uiLayers.rend(); ++screen) {
        Node* const veil = findNodeByName(screen->get(), VeilName);
        if (veil == nullptr) continue;
        veil->setOpacity(isLaid ? 0 : 255);
        isLaid = true;
    }
    // A veil darkens the scene again, so a dusk still lifting would only darken it twice.
    if (isLaid) Dusk::endAll(scene());
    return isLaid;
}

void UIMgr::takeVeil(const UIBase& closed) {
    constexpr int VeilOpacity = 214;
    Node* const veil = findNodeByName(&closed, VeilName);
    if (veil == nullptr) return;
    // The closed window may stay in the scene until the next step, so its veil is put out by hand.
    // Then the next veil on the stack takes over at once; only when there is none does a dusk lift
    // in its place.
    veil->setOpacity(0);
    if (layVeils() || closed.parent() == nullptr) return;
    // One below ScreenZ: under the windows, but over the HUD.
    closed.parent()->addChild(make<Dusk>(VeilOpacity), ScreenZ - 1);
    if (the<SceneMgr>().getSceneType() == SCENE_TYPE_TOWN) the<Touches>().remindOfTap();
}

std::shared_ptr<UIBase> UIMgr::makeByType(const std::string& type, const Value& arguments) const {
    const auto maker = mMakers.find(type);
    if (maker != mMakers.end()) return maker->second(arguments);
    log::complain("no screen of type " + type);
    return nullptr;
}

Node* UIMgr::openByType(const std::string& type, const Value& arguments) {
    const auto screen = makeByType(type, arguments);
    if (screen) show(screen);
    return screen.get();
}

void UIMgr::openInTown(const std::string& type, const Value& arguments) {
    // During loading the request waits for the next map. An older one of the same type is dropped,
    // so that only the latest data is shown.
    if (isExistLoading()) {
        removeReadyUI(type);
        return addReadyUI(type, arguments);
    }
    if (the<SceneMgr>().getSceneType() != SCENE_TYPE_TOWN) return;
    closeIfOpen(type);
    openByType(type, arguments);
}

std::shared_ptr<UIBase> UIMgr::getOpenUILayer(const std::string& type, const Value& arguments) {
    auto screen = makeByType(type, arguments);
    if (screen) uiLayers.push_back(screen);
    return screen;
}

void UIMgr::close() {
    if (isExistUI()) closeWithUI(getTopUI());
}

void UIMgr::closeWithUI(UIBase* uiLayer) {
    check(uiLayer != nullptr, "UIMgr:closeWithUI uiLayer为nil");
    removeSelfByAction(uiLayer);
    const auto found = std::find_if(uiLayers.begin(), uiLayers.end(),
                                    [uiLayer](const auto& open) { return open.get() == uiLayer; });
    // One that no scene holds would be gone with its place on the stack.
    const std::shared_ptr<UIBase> closed = found != uiLayers.end() ? *found : nullptr;
    // Has to leave the stack before takeVeil, or layVeils would light the veil of the closed
    // window again.
    if (closed) uiLayers.erase(found);
    takeVeil(*uiLayer);
    the<TextureCache>().purge();
    if (uiLayers.empty()) the<NotifyMgr>().push(AllClosedEvent);
}

void UIMgr::closeWithType(const std::string& type) {
    closeWithUI(getUIByType(type));
}

void UIMgr::closeIfOpen(const std::string& type) {
    if (UIBase* open = getUIByType(type)) closeWithUI(open);
}

// Closes from the top until no screen of the type is left. With A, B and C open, making room for B
// closes C and B and leaves A.
void UIMgr::makeRoomFor(const std::string& type) {
    while (getUIByType(type) != nullptr) close();
}

void UIMgr::closeAll() {
    while (isExistUI()) close();
}

UIBase* UIMgr::getUIByType(const std::string& type) {
    for (const auto& open : uiLayers) {
        if (open->getType() == type) return open.get();
    }
    return nullptr;
}

std::string UIMgr::getTopUIType() const {
    return isExistUI() ? getTopUI()->getType() : "NULL";
}

bool UIMgr::isAnyShown() const {
    return isExistConfirm() || std::ranges::any_of(uiLayers, &UIBase::isVisible);
}

void UIMgr::logUILayers(const std::string& tag) const {
    std::string line = tag + ": " + std::to_string(getUICount());
    for (const auto& open : uiLayers) line += " " + open->getType();
    log::debug(line);
}

// Unlike close, this neither hands the veil on nor pushes AllClosedEvent.
void UIMgr::removeTopUI() {
    if (!isExistUI()) return;
    removeSelfByAction(getTopUI());
    uiLayers.pop_back();
}

void UIMgr::removeAllUI() {
    while (isExistUI()) removeTopUI();
}

void UIMgr::removeConfirm() {
    removeSelfByAction(confirm.get());
    confirm.reset();
}

void UIMgr::removeLoading() {
    if (loading) loading->removeFromParent();
    loading.reset();
}

// The urgent box is left standing; whoever wants it gone closes it apart, as openLoginAgain does.
void UIMgr::removeAll() {
    removeConfirm();
    removeAllUI();
    removeLoading();
}

// While an urgent box stands, a new question is dropped and neither callback runs. A skipped one
// runs ok at once without showing a box. Otherwise the new box replaces an ordinary one, which
// goes without an answer.
void UIMgr::openConfirm(const std::string& title, const ConfirmContent& content, Callback<> ok,
                        Callback<> cancel, const std::string& skipKey) {
    if (mUrgent) return;
    if (isSkipped(skipKey)) {
        ok();
        return;
    }
    removeConfirm();
    (content.isUrgent ? mUrgent : confirm) = make<UIConfirm>(title, content, ok, cancel, skipKey);
    the<Touches>().missSecondTap();
    if (mUrgent) return showUrgent(scene());
    scene().addChild(confirm, ScreenZ);
}

// Kept as the day on which it was asked not to ask.
void UIMgr::skipToday(const std::string& skipKey) {
    the<Storage>().set(storageKeyOf(skipKey), slashedDate(localDate()));
    the<Storage>().flush();
}

// The stored day must be today's, so a tick made on Monday no longer counts on Tuesday. A question
// without a key is always asked.
bool UIMgr::isSkipped(const std::string& skipKey) {
    return !skipKey.empty() &&
           the<Storage>().text(storageKeyOf(skipKey)) == slashedDate(localDate());
}

void UIMgr::closeConfirm(UIConfirm* dialog) {
    removeSelfByAction(dialog);
    // By now the slot may hold a newer box, so it is emptied only if it still holds this one.
    if (confirm.get() == dialog) confirm.reset();
    if (mUrgent.get() == dialog) mUrgent.reset();
}

void UIMgr::openLoading() {
    removeAll();
    loading = make<UILoading>();
    scene().addChild(loading, LoadingZ);
}

void UIMgr::setLoadingPercent(double percent) {
    if (loading) loading->setPercentFunc(percent);
}

void UIMgr::openReadyUI() {
    const bool isFight = the<SceneMgr>().isFightType();
    // The list is emptied before anything opens, so what a screen adds meanwhile waits for the
    // next map.
    for (const auto& [type, arguments] : std::exchange(uiReady, {})) {
        // In a fight only UIFail opens, and elsewhere everything but UIFail. What doesn't fit the
        // map is dropped, not kept for a later one.
        if (isFight == (type == "UIFail")) openByType(type, arguments);
    }
    the<Touches>().remindOfTap();
}

void UIMgr::openLoginAgain(bool keepConnection) {
    if (!keepConnection) the<GnetMgr>().closeConnect();
    the<LifePoints>().deallocMgrWithLogin();
    // Closed by hand, because removeAll would leave it lying over the login screen.
    closeConfirm(mUrgent.get());
    removeAll();
    // Must come before openByType, which needs a scene to put the login screen on.
    the<SceneMgr>().runEmptyScene();
    openByType("UILoginEnter");
    the<LoginFlags>().needLoginAgain = true;
}

void UIMgr::openCommonFail(const Value&) {
    the<NativeCalls>().setCopyFail();
    // Whoever was still on his way when his mates lost hears of it on the map.
    if (isExistLoading()) return addReadyUI("UIFail");
    // The server's word may come twice; a fail screen that is already open stays as it is.
    if (getUIByType("UIFail") != nullptr) return;
    closeConfirm();
    // Who lies there must not pay for getting up.
    closeIfOpen("UIResurgence");
    openByType("UIFail");
}

}  // namespace game

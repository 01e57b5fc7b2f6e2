#include "src/ui/stack/UIBase.h"

#include "engine/base/Errors.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Files.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Director.h"
#include "src/base/NotifyMgr.h"
#include "src/state/guide/NewGuideMgr.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

UIBase::UIBase() {
    setContentSize(Director::DesignSize);
}

UIBase::UIBase(std::string resPath) : mResPath(std::move(resPath)) {
    setContentSize(Director::DesignSize);
}

void UIBase::onEnter() {
    mTouches = the<Touches>().add(this, [this](const Touch& touch) { return onTouch(touch); });
    // Whoever enters again begins anew.
    removeChild(std::exchange(root, nullptr));
    if (const std::string path = layoutPath(); !path.empty()) {
        const TextureFormatScope fullColour;
        const auto layout = the<Layouts>().load(path);
        check(layout != nullptr, getType() + " has no layout " + path);
        root = add(layout);
    }
    if (!isNotCheckIfOpenGuide) tellGuide();
}

void UIBase::tellGuide() const {
    the<NewGuideMgr>().checkIfOpenGuide(getType());
}

void UIBase::whenTapped(std::string_view name, std::function<void()> tapped) const {
    Widget* const button = widget(name);
    if (button->isBright()) button->setTouchEnabled(true);
    addCallBackToGUIButton(button, [tapped = std::move(tapped)](Widget&) { tapped(); });
}

void UIBase::onEnterFailed() {
    const std::string path = layoutPath();
    if (path.empty()) return;
    if (root == nullptr) return close();
    if (!the<Files>().fallBack(path)) return;
    the<Layouts>().clear();
    onExit();
    stopAllActions();
    removeAllChildren();
    root = nullptr;
    onEnter();
}

void UIBase::onExit() {
    the<Touches>().remove(mTouches);
    the<GnetMgr>().unregWithObj(this);
    mRequests.clear();
    the<NotifyMgr>().unregWithObj(this);
}

void UIBase::close() {
    the<UIMgr>().closeWithUI(this);
}

bool UIBase::send(int number, const Value& payload, GnetMgr::Callback answer) {
    return the<GnetMgr>().send(number, payload, answer);
}

}  // namespace game

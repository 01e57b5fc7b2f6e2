/*
 * Loads the layout when the panel enters and drops its requests and subscriptions when it leaves.
 * An empty layoutPath means that nothing is loaded, and a failed entry has nothing to retry.
 */
#include "src/ui/stack/UIPanel.h"

#include "engine/file/Files.h"
#include "engine/layout/Layouts.h"
#include "engine/scene/Director.h"
#include "src/ui/stack/Taps.h"

namespace game {

using namespace engine;

UIPanel::UIPanel() {
    setContentSize(Director::DesignSize);
}

UIPanel::UIPanel(std::string resPath) : mResPath(std::move(resPath)) {
    setContentSize(Director::DesignSize);
}

void UIPanel::onEnter() {
    const std::string path = layoutPath();
    if (path.empty()) return;
    // Whoever enters again begins anew.
    removeChild(std::exchange(root, nullptr));
    root = add(loadPart(path));
}

void UIPanel::onEnterFailed() {
    const std::string path = layoutPath();
    if (path.empty()) return;
    if (root == nullptr) return close();
    if (!the<Files>().fallBack(path)) return;
    the<Layouts>().clear();
    // Both onExit and the later onEnter are virtual, so a derived panel's own steps run again too;
    // the old children must be gone before that.
    onExit();
    stopAllActions();
    removeAllChildren();
    root = nullptr;
    onEnter();
}

void UIPanel::onExit() {
    the<GnetMgr>().unregWithObj(this);
    mRequests.clear();
    the<NotifyMgr>().unregWithObj(this);
}

bool UIPanel::send(int number, const Value& payload, GnetMgr::Callback answer) {
    return the<GnetMgr>().send(number, payload, answer);
}

void UIPanel::whenTapped(std::string_view name, std::function<void()> tapped) const {
    // A button that is not bright keeps its present touch setting.
    Widget* const button = widget(name);
    if (button->isBright()) button->setTouchEnabled(true);
    whenTappedIn(root, name, std::move(tapped));
}

}  // namespace game

/*
 * Ties a window to the touch list, the guide and the screen stack: touches are heard from before
 * the panel enters until it exits, and closing goes through the manager.
 */
#include "src/ui/stack/UIBase.h"

#include "src/state/guide/NewGuideMgr.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

void UIBase::onEnter() {
    mTouches = the<Touches>().add(this, [this](const Touch& touch) { return onTouch(touch); });
    UIPanel::onEnter();
    if (!isNotCheckIfOpenGuide) tellGuide();
}

void UIBase::onExit() {
    the<Touches>().remove(mTouches);
    UIPanel::onExit();
}

void UIBase::tellGuide() const {
    the<NewGuideMgr>().checkIfOpenGuide(getType());
}

void UIBase::close() {
    the<UIMgr>().closeWithUI(this);
}

}  // namespace game

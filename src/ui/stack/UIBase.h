#pragma once

#include "engine/input/Touches.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

/// Base of every window: a panel over the whole screen that stands on the stack of `UIMgr`, takes
/// every touch its widgets leave, and is known to the guide.
///
/// Most screens have a `refresh` that draws them anew from what the client knows. docs/screens.md
/// shows a whole one.
class UIBase : public UIPanel {
public:
    using UIPanel::UIPanel;

    /// Off the screen stack at once and out of the scene with the next step.
    void close() override;

protected:
    void onEnter() override;
    void onExit() override;
    void onCleanup() override { dealloc(); }
    /// Runs once after the screen has left for good.
    virtual void dealloc() {}
    /// True claims the touch. Overridden only by screens that let touches through.
    virtual bool onTouch(const engine::Touch&) { return true; }

    /// Lets the guide look for a step that waits for this screen. Entering does so before the
    /// screen's own `onEnter` has built anything.
    void tellGuide() const;

    /// Set before `onEnter` of this class runs: entering does not tell the guide.
    bool isNotCheckIfOpenGuide = false;

private:
    std::shared_ptr<engine::TouchHandler> mTouches;
};

}  // namespace game

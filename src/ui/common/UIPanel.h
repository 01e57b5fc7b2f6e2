#pragma once

#include "src/ui/stack/UIBase.h"

namespace game {

/// A part of a screen that is a class of its own: a tab's view, a description, a bar. It has a
/// layout, requests and subscriptions like any screen, and they end when it leaves, so a late
/// answer never touches a tab that is gone. But it is its screen's child and on no stack, claims no
/// touch beside its widgets, and is nothing to the guide.
///
///     mView = widget("viewHolder")->add(make<UISociatyOfMine>());    // a Weak<UIPanel>
///     if (mView) mView->close();
class UIPanel : public UIBase {
public:
    UIPanel() { isNotCheckIfOpenGuide = true; }
    explicit UIPanel(std::string resPath) : UIBase(std::move(resPath)) {
        isNotCheckIfOpenGuide = true;
    }

    /// At once; what is removed stays whole until the running handler has returned.
    void close() override { removeFromParent(); }

protected:
    bool onTouch(const engine::Touch&) override { return false; }
};

}  // namespace game

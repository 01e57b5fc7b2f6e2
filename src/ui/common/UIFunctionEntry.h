#pragma once

#include "engine/widget/Button.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// Holds one feature's screen at a time and a row of tabs to change between them.
class UIFunctionEntry : public UIBase {
public:
    /// `firstTab`: the number of the tab to begin with; the first one when left out.
    explicit UIFunctionEntry(const engine::Value& firstTab = {});

    /// Shows the screen with that number, from 1, in place of the present one. Some have no tab.
    void clickContentBtn(int number);
    void close() override;

protected:
    void onEnter() override;
    void onExit() override;

private:
    void addTab(int number);
    void closeShown();

    engine::Button* btn_close = nullptr;
    engine::Weak<UIBase> upLayer;
    int nCurrentPageIndex;
};

}  // namespace game

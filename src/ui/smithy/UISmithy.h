#pragma once

#include <optional>

#include "src/ui/smithy/ComposeTab.h"
#include "src/ui/smithy/ExtendTab.h"
#include "src/ui/smithy/ForgeTab.h"
#include "src/ui/smithy/StrengthenTab.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The smithy that the smith in town opens. It works on pieces, worn or carried: their level and
/// their step go with them. The screen only changes between its four tabs and hands on to them what
/// the caches have to tell; a hidden tab hears it too.
class UISmithy : public UIBase {
public:
    /// {back, tab}: -1 hides the back button; tabs are 1 strengthen, 2 forge, 3 compose, 4 extend.
    explicit UISmithy(const engine::Value& arguments = {});

    /// For the guide: the lower left corner of the best piece among the first six slots.
    static engine::Point getTheBestChoose();

protected:
    void onEnter() override;

private:
    enum Tab { Strenthen, Forge, Compose, Extend, TabCount };

    void onItemsChanged();
    void showStrengthened(const NotifyEvent& attempt);
    void showSmithyError(const NotifyEvent& reason);
    void playComposeEffect() { mCompose->playComposeEffect(); }
    void playExtendEffect() { mExtend->playExtendEffect(); }
    void playForgeEffect() { mForge->playForgeEffect(); }
    void showUIByTag(int tab);

    const bool mHasBackButton;
    const int mFirstTab;
    std::optional<Workbench> mBench;
    std::optional<StrengthenTab> mStrengthen;
    std::optional<ForgeTab> mForge;
    std::optional<ComposeTab> mCompose;
    std::optional<ExtendTab> mExtend;
    std::optional<TabGroup> mTabs;
};

}  // namespace game

#pragma once

#include <array>
#include <memory>
#include <optional>

#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

class SlotPanel;

/// The smithy that the menu opens. It works on the eight places of the body: their level and their
/// stars stay whatever is worn there. Each tab's panel is made at its first visit and then kept,
/// with its selection.
class UISmithy2 : public UIBase {
public:
    /// {tab}: 1 advance, which is the usual, 2 strengthen, 3 refine.
    explicit UISmithy2(const engine::Value& arguments = {});

protected:
    void onEnter() override;

private:
    enum Tab { AdvanceTab, StrengthenTab, RefineTab, TabCount };

    std::shared_ptr<SlotPanel> makePanel(int tab);
    void showPanelByTag(int tab);
    /// Whether the tabs take touches, which look the same either way, and the back button leaves.
    void updateAutoStrButtonState(bool isTouchable);
    /// Whoever means to end the automatic blows that way hears what does.
    void leave();

    const int mFirstTab;
    std::optional<TabGroup> mTabs;
    std::array<SlotPanel*, TabCount> panelList{};
    bool mIsShut = false;
};

}  // namespace game

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/widget/Button.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

/// Buttons of which one is chosen: that one is dimmed, deaf and titled in white, which the pieces
/// `tab` and `sidetab` draw as standing out. A tab may name a panel that is shown with it alone.
///
///     mTabs.emplace(root, std::vector<TabGroup::Tab>{{"btnAll"}, {"btnMail", "panelMail"}},
///                   [this](int tab) { refresh(); });
///     mTabs->choose(0);
class TabGroup : public engine::Owner {
public:
    struct Tab {
        std::string button;
        std::string panel{};
    };

    /// None is chosen yet. `idle` is the colour of the other tabs' titles.
    TabGroup(const engine::Node* root, const std::vector<Tab>& tabs,
             std::function<void(int)> chosen, engine::Color idle = colors::Dim);
    TabGroup(const TabGroup&) = delete;

    /// As a tap on that tab does, counted from 0; also when it is chosen already.
    void choose(int tab);
    /// -1 before the first choice.
    int current() const { return mCurrent; }
    engine::Button& button(int tab) const { return *mButtons.at(tab); }

private:
    std::vector<engine::Button*> mButtons;
    std::vector<engine::Widget*> mPanels;
    const std::function<void(int)> mChosen;
    const engine::Color mIdle;
    int mCurrent = -1;
};

}  // namespace game

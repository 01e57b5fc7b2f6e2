/*
 * Joins tab buttons with optional panels and keeps one tab chosen. Buttons and panels lie in two
 * lists with the same index, and both taps and callers go through `choose`, which redraws every
 * tab before it tells `mChosen`.
 */
#include "src/ui/common/lists/TabGroup.h"

namespace game {

using namespace engine;

TabGroup::TabGroup(const Node* root, const std::vector<Tab>& tabs, std::function<void(int)> chosen,
                   Color idle)
    : mChosen(std::move(chosen)), mIdle(idle) {
    for (const Tab& tab : tabs) {
        const int index = static_cast<int>(mButtons.size());
        mButtons.push_back(partOf<Button>(root, tab.button));
        // A null keeps the two lists in step where a tab has no panel.
        mPanels.push_back(tab.panel.empty() ? nullptr : partOf(root, tab.panel));
        addCallBackToGUIButton(mButtons.back(),
                               whileAlive(this, [this, index](Widget&) { choose(index); }));
    }
}

void TabGroup::choose(int tab) {
    check(tab >= 0 && tab < std::ssize(mButtons), "TabGroup: there is no such tab");
    mCurrent = tab;
    for (int each = 0; each < std::ssize(mButtons); ++each) {
        setBtnState(mButtons[each], each != tab);
        mButtons[each]->setTitleColor(each == tab ? colors::White : mIdle);
        // Compares the panels, not the indices: when two tabs share one, the tab that is not
        // chosen would otherwise hide it.
        if (mPanels[each] != nullptr) mPanels[each]->setVisible(mPanels[each] == mPanels[tab]);
    }
    if (mChosen) mChosen(tab);
}

}  // namespace game

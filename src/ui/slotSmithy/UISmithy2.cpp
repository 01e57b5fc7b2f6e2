/*
 * Shows one of three slot panels at a time under a row of tabs. showPanelByTag makes a panel when
 * its tab is first shown and redraws it at each visit. The strengthening panel is given a callback
 * with which it locks the tabs and the way out.
 */
#include "src/ui/slotSmithy/UISmithy2.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/common/Notices.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/slotSmithy/Advance.h"
#include "src/ui/slotSmithy/Refine.h"
#include "src/ui/slotSmithy/Strengthen.h"

namespace game {

using namespace engine;

// The argument counts from 1 and the tabs from 0, so 2 gives index 1; without a usable number it
// is 0.
UISmithy2::UISmithy2(const Value& arguments)
    : mFirstTab(wholeIn(arguments["tab"], 1, TabCount).value_or(1) - 1) {}

void UISmithy2::onEnter() {
    UIBase::onEnter();
    tellGuide();
    UIBagMoney::addTo(*this);
    whenTapped("BtnBack", [this] { leave(); });
    panelList = {};
    mTabs.emplace(root,
                  std::vector<TabGroup::Tab>{{"btnAdvanced"}, {"btnStrengthen"}, {"btnRefine"}},
                  [this](int tab) { showPanelByTag(tab); });
    mTabs->choose(mFirstTab);
}

std::shared_ptr<SlotPanel> UISmithy2::makePanel(int tab) {
    switch (tab) {
        case StrengthenTab:
            return make<Strengthen>([this](bool isOn) { updateAutoStrButtonState(isOn); });
        case RefineTab: return make<Refine>();
        default: return make<Advance>();
    }
}

void UISmithy2::showPanelByTag(int tab) {
    constexpr int AboveWindow = 2;
    // A reference, so that the new panel's pointer stays in the list. The list itself owns
    // nothing.
    SlotPanel*& shown = panelList.at(tab);
    if (shown == nullptr) shown = root->add(makePanel(tab), AboveWindow);
    for (SlotPanel* const panel : panelList) {
        if (panel != nullptr) panel->setVisible(panel == shown);
    }
    shown->updatePanel();
}

void UISmithy2::updateAutoStrButtonState(bool isTouchable) {
    for (int tab = 0; tab < TabCount; ++tab) mTabs->button(tab).setTouchEnabled(isTouchable);
    mIsShut = !isTouchable;
}

void UISmithy2::leave() {
    if (!mIsShut) return close();
    showRedNotice("先点“取消”");
}

}  // namespace game

#pragma once

#include <map>
#include <optional>
#include <vector>

#include "src/ui/bag/BagActions.h"
#include "src/ui/common/lists/Pager.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/common/lists/WornSlots.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/common/motion/FigurePreview.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The bag: the hero with what he wears, and 45 cells on five pages under four tabs. It only draws
/// what `DTBag` and `DTRole` hold, and follows both. What can be done with an item is the business
/// of its pop-up, see `BagActions.h`.
class UIBag : public UIBase {
public:
    /// While it is on, a tap on a worn slot puts the stack that was tapped last there.
    void setReplaceMode(bool isOn);
    bool isReplaceMode() const { return mIsReplaceMode; }
    /// Does that, and ends the mode.
    void replaceWorn(int slot);
    const engine::Widget& bodySlot(int slot) const { return mWorn->slot(slot); }

protected:
    void onEnter() override;

private:
    enum Tab { All, Equipment, Consumables, Materials };

    void setUpHero();
    void setUpCells();
    void setUpButtons();
    void showPower();
    void onWorn(const NotifyEvent& slot);
    void onGridChanged(const NotifyEvent& change);
    void turnToTakenOff(const NotifyEvent& change);
    void onUsed(const NotifyEvent& used);
    void playUseItem();
    /// Rebuilds the current tab.
    void initPage();
    /// Compares the bag's equipment for that slot with what is worn now.
    void updateBagEquipFightImg(int slot);
    void showPageDots();
    /// Cell to grid, of the tab that is shown.
    std::map<int, int>& shownGrids() const;
    void listTab();
    void drawCell(int cell, const ItemRecord& item);
    void dropHighlight();
    void onCell(int cell);
    void onBodySlot(int slot);
    void arrange();
    void offerBatchSale();
    void logItems() const;

    std::optional<TabGroup> mTabs;
    std::optional<Pager> mPager;
    std::optional<WornSlots> mWorn;
    std::optional<FigurePreview> mHero;
    std::vector<engine::Button*> mCells;
    Countdown mArrangeCD;
    /// The cell that was tapped last, and what it held.
    engine::Button* mCurrBtnGrid = nullptr;
    PointedItem mTapped;
    /// What he has just taken off, until the bag holds it or he turns a page himself.
    std::optional<ItemRecord> mTakenOff;
    bool mIsReplaceMode = false;
};

}  // namespace game

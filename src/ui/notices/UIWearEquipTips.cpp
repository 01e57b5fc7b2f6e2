#include "src/ui/notices/UIWearEquipTips.h"

#include "src/state/bag/DTBag.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/hud/UIMainMgr.h"

namespace game {

using namespace engine;

UIWearEquipTips::UIWearEquipTips(const Value& recommended)
    : mSlots(CacheWearEquipTips::slotsOf(recommended)) {}

void UIWearEquipTips::offer(const Value& recommended) {
    mSlots.merge(CacheWearEquipTips::slotsOf(recommended));
    showBest();
}

void UIWearEquipTips::onEnter() {
    UIBase::onEnter();
    whenTapped("wearCloseBtn", [this] { close(); });
    whenTapped("wearBtn", [this] { onWear(); });
    showBest();
    waitForUnlock();
    setUpdate([this](float) { waitForUnlock(); });
}

/// A hand-in may bring a new button too, which is celebrated first.
void UIWearEquipTips::waitForUnlock() {
    setVisible(!the<UIMainMgr>().isUnlocking());
}

void UIWearEquipTips::showBest() {
    mShown = CacheWearEquipTips::bestFor(mSlots);
    if (!mShown) return;
    const auto cell = getRewardsGrid(mShown->itemID);
    cell->setAnchor({0, 0});
    widget("wearIcon")->removeAllChildren();
    widget("wearIcon")->addChild(cell);
    setText(root, "wearDesc", mShown->gain);
}

void UIWearEquipTips::onWear() {
    const auto best = CacheWearEquipTips::bestFor(mSlots);
    if (best && mShown && best->itemID == mShown->itemID) {
        DTBag& bag = the<DTBag>();
        const int slot = bag.getDressLocation(best->itemID);
        if (!bag.sendWearItem(best->grid, slot)) return;
        mSlots.erase(slot);
    }
    showBest();
    if (!mShown) close();
}

}  // namespace game

/*
 * Gathers up to six bag pieces into one sale, lets taps take them out again and sends the rest in
 * a single request. `outgrown` picks the candidates, the constructor keeps those that still lie in
 * their grids, and `refresh` redraws slots and total from `mOffered` on entering and after each
 * removal. `sell` checks the grids once more, since the bag may have changed while the offer stood
 * open.
 */
#include "src/ui/bag/UIBagBatchSale.h"

#include "src/base/NumberHelpers.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/bag/PowerMark.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr int SaleSlots = 6;

std::string saleSlotName(int slot) {
    return "imgItem" + std::to_string(slot);
}

}  // namespace

std::vector<int> UIBagBatchSale::outgrown() {
    constexpr int LevelsBehind = 5;
    constexpr int BestQuality = 3;
    const DTBag& bag = the<DTBag>();
    const std::vector<BagEntry> sorted = bag.sortItem();
    std::vector<int> grids;
    for (auto entry = sorted.rbegin(); entry != sorted.rend() && grids.size() < SaleSlots;
         ++entry) {
        // Null for what is no equipment, so `piece` has to be tested before its level. At role
        // level 30 a piece of level 25 is offered (30 - 25 = 5), one of level 26 is not.
        const EquipmentRow* piece = bag.isEquip(entry->itemID);
        const ItemRecord& item = *bag.getBagItem(entry->gridID);
        if (piece && the<DTRole>().mLevel - piece->lv >= LevelsBehind &&
            piece->quality <= BestQuality && item.itemStr == 0 && item.itemStep == 0 &&
            isEquipFightUp(item) <= 0) {
            grids.push_back(entry->gridID);
        }
    }
    return grids;
}

UIBagBatchSale::UIBagBatchSale(const Value& grids) {
    for (int slot = 1; slot <= SaleSlots; ++slot) {
        // Grid 0 may hold something too.
        if (!grids.has(slot)) break;
        const auto pointed = PointedItem::at({ItemPlace::Bag, whole(grids[slot])});
        if (pointed.isStillThere()) mOffered[slot] = pointed;
    }
}

void UIBagBatchSale::onEnter() {
    UIBase::onEnter();
    for (int slot = 1; slot <= SaleSlots; ++slot) {
        whenTapped(saleSlotName(slot), [this, slot] { takeOut(slot); });
    }
    whenTapped("btnCancel", [this] { close(); });
    whenTapped("btnConfirm", [this] { sell(); });
    refresh();
}

void UIBagBatchSale::refresh() {
    constexpr int FirstCellTag = 1000;
    std::int64_t total = 0;
    for (int slot = 1; slot <= SaleSlots; ++slot) {
        Widget& holder = *widget(saleSlotName(slot));
        // Comes before the `continue` below, or a piece that was taken out would leave its cell
        // standing. Slot 3 owns tag 1003.
        holder.removeChildByTag(FirstCellTag + slot);
        partOf(&holder, "btnRemove")->setVisible(mOffered.contains(slot));
        if (!mOffered.contains(slot)) continue;
        const ItemRecord& item = mOffered.at(slot).item;
        const auto cell = getGrid(GRIDTYPE_EQUIP, of(item));
        cell->setTag(FirstCellTag + slot);
        addPowerMark(*cell, item);
        addCentred(holder, cell);
        total += the<DTBag>().getSellMoney(item.itemID);
    }
    setText(root, "labTip", "售出可获得 " + std::to_string(total) + " 金币, 是否继续?");
}

void UIBagBatchSale::takeOut(int slot) {
    mOffered.erase(slot);
    refresh();
    if (mOffered.empty()) close();
}

void UIBagBatchSale::sell() {
    if (tellToWaitForBag()) return;
    std::map<int, int> grids;
    for (const auto& [slot, pointed] : mOffered) {
        // The request numbers its grids from 1 without gaps: if slots 2 and 5 are left, they go
        // out as 1 and 2.
        if (pointed.isStillThere()) grids.emplace(grids.size() + 1, pointed.place.index);
    }
    if (!grids.empty()) the<DTBag>().sendBatchSale(grids);
    close();
}

}  // namespace game

/*
 * Draws the worn slots and the bag's equipment, and turns a tap on either into a PointedItem read
 * at that moment. The bag view goes through DTBag's mStrMap, which leads from cell number to bag
 * grid. draw and onCell rely on it, so drawBag has to run before them and again after each change
 * of the bag.
 */
#include "src/ui/smithy/PieceChooser.h"

#include "src/state/bag/DTBag.h"
#include "src/state/role/DTRole.h"
#include "src/ui/smithy/Smithing.h"

namespace game {

using namespace engine;

PieceChooser::PieceChooser(const Node& root, const Names& names, Listeners listeners)
    : mListeners(std::move(listeners)),
      mSlots(&root, names.slots,
             [this](int slot) {
                 mListeners.tapped(PointedItem::at({ItemPlace::Body, slot}), mSlots.slot(slot));
             }),
      mPages(root, names.pages, [this](int index) { onCell(index); }),
      mViews(&root, {names.worn, names.bag}, [this](int) {
          mPages.showFirstPage();
          if (mListeners.viewChanged) mListeners.viewChanged();
      }) {}

void PieceChooser::begin() {
    drawWorn();
    drawBag();
    mViews.choose(0);
}

void PieceChooser::drawWorn() {
    mSlots.show(the<DTRole>().mBodyGrid);
}

void PieceChooser::drawBag() {
    DTBag& bag = the<DTBag>();
    bag.mStrMap.clear();
    std::vector<ItemRecord> pieces;
    for (const auto& [cell, grid] : bag.mAllMap) {
        if (bag.isEquip(bag.getBagItemID(grid)) == nullptr) continue;
        pieces.push_back(*bag.getBagItem(grid));
        // The size is taken after the push, so numbers begin at 1: equipment in grids 4 and 9
        // gives 1 to 4 and 2 to 9, and a tap on cell index 1 finds grid 9.
        bag.mStrMap.emplace(pieces.size(), grid);
    }
    mPages.show(pieces, DTBag::DTBAG_PAGE);
}

void PieceChooser::draw(const PointedItem& piece) {
    const auto& [place, item] = piece;
    if (place.where == ItemPlace::Body) return mSlots.show(place.index, item);
    // The map leads from number to grid, so the cell has to be searched for; a grid that is not
    // listed draws nothing.
    for (const auto& [number, grid] : the<DTBag>().mStrMap) {
        if (grid != place.index) continue;
        showPiece(mPages.cell(number - 1), item.itemID, item.itemStr, item.itemStep);
    }
}

void PieceChooser::onCell(int index) {
    const std::map<int, int>& grids = the<DTBag>().mStrMap;
    const auto grid = grids.find(index + 1);
    mListeners.tapped(
        grid == grids.end() ? PointedItem() : PointedItem::at({ItemPlace::Bag, grid->second}),
        mPages.cell(index));
}

}  // namespace game

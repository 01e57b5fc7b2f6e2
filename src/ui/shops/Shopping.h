#pragma once

#include "engine/widget/Widget.h"
#include "src/rules/items/ShopGoods.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

// What the mall and the shops in town do alike.

/// Fills "imgGrid", "labName" and "imgMoney" of a cell: the item, its name and what is paid with.
void showGoods(engine::Widget& cell, const ShopGoodsRow& goods);

/// Opens the item's pop-up with a button that asks how many and buys them. `bundle` is how many one
/// purchase brings.
void offerGoods(ItemMode mode, int shopId, const ShopGoodsRow& goods, int bundle = 1);

}  // namespace game

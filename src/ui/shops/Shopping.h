#pragma once

#include "engine/widget/Widget.h"
#include "src/net/Requests.h"
#include "src/rules/items/ShopGoods.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

// What the mall and the shops in town do alike.

/// Fills "imgGrid", "labName" and "imgMoney" of a cell: the item, its name and what is paid with.
void showGoods(engine::Widget& cell, const ShopGoodsRow& goods);

/// Opens the item's pop-up with a button that asks how many and buys them, unless `screen` has closed
/// meanwhile. `bundle` is how many one purchase brings. `answered` is called while the screen is open.
void offerGoods(const engine::Owner* screen, ItemMode mode, int shopId, const ShopGoodsRow& goods,
                int bundle, Requests::Answer answered);

}  // namespace game

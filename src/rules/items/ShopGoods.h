#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Value.h"
#include "src/tables/Tables.h"

namespace game {

// What shops sell. The server lists the goods with their prices and what is left of them; the
// designers' table adds what is only shown.

/// The pages of the mall.
constexpr int SHOP_NO_BIND = ShopRow::Shop_idIs::gold;
constexpr int SHOP_BIND = ShopRow::Shop_idIs::boundGold;
constexpr int SHOP_EXCHANGE = ShopRow::Shop_idIs::exchange;
constexpr int SHOP_TEHUI = ShopRow::Shop_idIs::special;
/// The shops of the townspeople are numbered from here.
constexpr int SHOP_TYPE_1 = 1;

struct ShopGoodsRow {
    static constexpr int NoLimit = -1;

    /// How many purchases are left to all players together, and to this one.
    int serverLimit = NoLimit;
    int myLimit = NoLimit;
    int itemID = 0;
    int goods_type = 0;
    /// Of one purchase.
    std::int64_t price = 0;
    /// A currency's price unit, or the id of the item that is paid with.
    int price_unit = 0;

    bool isLimit() const { return myLimit != NoLimit; }
    /// Lowers the limits that there are, to 0 at most.
    void take(int count);
};

/// One shop's list of a message, in its order.
std::vector<ShopGoodsRow> readGoods(const engine::Value& rows);

/// None for what that shop does not sell.
const ShopRow* getItemFromTBShop(int shopId, int itemId,
                                 const Tables& tables = engine::the<Tables>());

/// The mark of goods that are new, sought after or reduced; empty for any other `goods_type`.
std::string getGoodsTypeTex(int goodsType);

}  // namespace game

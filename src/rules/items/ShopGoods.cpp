/*
 * Reads a shop's goods from a message, counts down what is left of them, and looks up what the
 * tables and pictures add for display.
 */
#include "src/rules/items/ShopGoods.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"

namespace game {

void ShopGoodsRow::take(int count) {
    for (int* limit : {&serverLimit, &myLimit}) {
        // The test keeps unlimited goods unlimited: max(-1 - 1, 0) would turn NoLimit into 0,
        // which means sold out. With 3 left, taking 5 leaves 0, never -2, which is no valid limit.
        if (*limit != NoLimit) *limit = std::max(*limit - count, 0);
    }
}

std::vector<ShopGoodsRow> readGoods(const engine::Value& rows) {
    const auto limitOf = [](const engine::Value& limit) {
        // 0 is a real limit, so a value that cannot be read as one becomes NoLimit instead.
        return wholeIn(limit, 0, LargestWhole).value_or(ShopGoodsRow::NoLimit);
    };
    std::vector<ShopGoodsRow> goods;
    for (const auto& [place, row] : rows.entries()) {
        goods.push_back({.serverLimit = limitOf(row[1]),
                         .myLimit = limitOf(row[2]),
                         .itemID = whole(row[3]),
                         .goods_type = whole(row[4]),
                         .price = amountOf(row[5]),
                         .price_unit = whole(row[6])});
    }
    return goods;
}

const ShopRow* getItemFromTBShop(int shopId, int itemId, const Tables& tables) {
    for (const ShopRow& row : tables.TB_shop) {
        if (row.shop_id == shopId && row.goods_id == itemId) return &row;
    }
    return nullptr;
}

std::string getGoodsTypeTex(int goodsType) {
    switch (goodsType) {
        case 1: return "res/public/shopNewCommodity.png";
        case 2: return "res/public/shopHot.png";
        case 3: return "res/public/shopDiscount.png";
        default: return "";
    }
}

}  // namespace game

/*
 * Checks what is bought and sold: that prices are in a known unit, that a shop has the same goods
 * only once, that nothing can be sold back for more than it cost, and that people who keep a shop
 * have goods. Recipe pages are checked for lists of equal length.
 */
#include <algorithm>
#include <set>

#include "src/tables/check/Subjects.h"

namespace game {

void checkItems(Content& content) {
    const auto check = [&](const auto& table) {
        for (const auto& row : table) {
            // Units up to 3 pass without a look at the items; from 4 on the number has to be the
            // id of a row in TB_propsItem.
            constexpr int lastPlainUnit = 3;
            content.expect(row.price_unit <= lastPlainUnit ||
                               content.tables.TB_propsItem.find(row.price_unit) != nullptr,
                           row, "price_unit", "1, 2, 3 or an item",
                           "there is no " + std::to_string(row.price_unit));
        }
    };
    check(content.tables.TB_equipment);
    check(content.tables.TB_propsItem);
    for (const HechengcaidanRow& page : content.tables.TB_hechengcaidan) {
        content.expect(
            page.name.size() == page.value.size(), page, "value",
            "a list of products for each of " + std::to_string(page.name.size()) + " names",
            "there are " + std::to_string(page.value.size()));
    }
    // The last loop reads this set to see which shops have goods, so it has to be filled before.
    std::set<std::pair<int, int>> sold;
    for (const ShopRow& row : content.tables.TB_shop) {
        content.expect(sold.emplace(row.shop_id, row.goods_id).second, row, "goods_id",
                       "goods once in a shop",
                       "it sells " + std::to_string(row.goods_id) + " already");
    }
    for (const ShopRow& row : content.tables.TB_shop) {
        const PropsItemRow* item = content.tables.TB_propsItem.find(row.goods_id);
        const EquipmentRow* piece = content.tables.TB_equipment.find(row.goods_id);
        const auto expectNoGain = [&](const auto& goods) {
            // Widened before the multiplication, so that it cannot overflow an int. With
            // sell_money 30 and goods_package 5, back is 150: a price of 140 fails, 150 passes.
            // Different units are not compared.
            const std::int64_t back = std::int64_t{goods.sell_money} * row.goods_package;
            content.expect(
                !goods.can_sell || goods.price_unit != row.price_unit || back <= row.price, row,
                "price", "at least " + std::to_string(back) + ", for which it can be sold again",
                "it is " + std::to_string(row.price));
        };
        if (item != nullptr) expectNoGain(*item);
        if (piece != nullptr) expectNoGain(*piece);
    }
    for (const NpcRow& npc : content.tables.TB_npc) {
        constexpr int keepsShop = 1;
        const bool hasGoods = std::ranges::any_of(
            sold, [&](const auto& goods) { return goods.first == npc.shop_id; });
        content.expect(npc.functionType != keepsShop || hasGoods, npc, "shop_id",
                       "a shop_id of TB_shop, since functionType 1 keeps a shop",
                       std::to_string(npc.shop_id) + " has no goods");
    }
}

}  // namespace game

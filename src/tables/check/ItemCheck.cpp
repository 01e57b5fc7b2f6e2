#include <algorithm>
#include <set>

#include "src/tables/check/Subjects.h"

namespace game {

void checkItems(Content& content) {
    const auto check = [&](const auto& table) {
        for (const auto& row : table) {
            constexpr int lastPlainUnit = 3;
            content.expect(row.price_unit <= lastPlainUnit ||
                               content.tables.TB_propsItem.find(row.price_unit) != nullptr,
                           table.name(), row.id, "price_unit is neither 1, 2 or 3 nor an item");
        }
    };
    check(content.tables.TB_equipment);
    check(content.tables.TB_propsItem);
    for (const HechengcaidanRow& page : content.tables.TB_hechengcaidan) {
        content.expect(page.name.size() == page.value.size(), "TB_hechengcaidan", page.id,
                       "every menu needs a name and a list of products");
    }
    std::set<std::pair<int, int>> sold;
    for (const ShopRow& row : content.tables.TB_shop) {
        content.expect(sold.emplace(row.shop_id, row.goods_id).second, "TB_shop", row.id,
                       "its shop sells these goods twice");
    }
    for (const NpcRow& npc : content.tables.TB_npc) {
        constexpr int keepsShop = 1;
        const bool hasGoods = std::ranges::any_of(
            sold, [&](const auto& goods) { return goods.first == npc.shop_id; });
        content.expect(npc.functionType != keepsShop || hasGoods, "TB_npc", npc.npcId,
                       "shop_id names a shop without goods");
    }
    constexpr std::size_t vipCells = 6;
    for (const VIPRow& row : content.tables.TB_VIP) {
        content.expect(row.gift_bag.size() <= vipCells, "TB_VIP", row.id,
                       "gift_bag holds more than the six cells of the screen");
    }
}

}  // namespace game

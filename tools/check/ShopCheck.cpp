/*
 * Holds the shop table against the goods it sells, against its own other offers and against the
 * NPCs that keep shops. checkShops goes through the offers once and gathers the shop ids while
 * checkOffer judges each row and hands it on to the resale and purse checks. The keepers come
 * last, because they are looked up among the shop ids of all offers. Findings go to
 * Content::expect, which takes the condition that should hold, the place, and words for what is
 * right and what is there.
 */
#include <set>
#include <utility>

#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Nobody sells it again for more than he has paid.
template <class Item>
void checkResale(Content& content, const ShopRow& row, const Item* item) {
    // The goods may stand in the other table, so null just means nothing to compare. Prices in
    // different units can't be compared either.
    if (item == nullptr || !item->can_sell || item->price_unit != row.price_unit) return;
    // Widened before multiplying, so that a large package can't overflow an int. A sell_money of
    // 30 in a package of 10 gives 300, so a price of 300 passes and 299 doesn't.
    const std::int64_t back = std::int64_t{item->sell_money} * row.goods_package;
    content.expect(back <= row.price, row, "price",
                   "at least " + std::to_string(back) + ", for which it can be sold again",
                   "it is " + std::to_string(row.price));
}

/// Nobody pays less for a purse than it holds. What coins are worth in ingots is the designer's own
/// affair.
void checkPurse(Content& content, const ShopRow& row) {
    constexpr int Coins = 1;
    constexpr int Ingots = 3;
    const PropsItemRow* purse = content.tables.TB_propsItem.find(row.goods_id);
    // A price_unit above 3 is the id of an item to pay with, which has no common measure with what
    // a purse holds.
    if (purse == nullptr || row.price_unit > Ingots) return;
    const auto effect = purse->effect.find(row.price_unit == Coins ? "AddMoney" : "AddGold");
    if (effect == purse->effect.end() || effect->second.empty()) return;
    const std::int64_t held = engine::Key(effect->second.front()).whole() * row.goods_package;
    content.expect(held <= row.price, row, "price",
                   "at least " + std::to_string(held) + ", as much as the purse holds",
                   "it is " + std::to_string(row.price));
}

void checkOffer(Content& content, const ShopRow& row) {
    // Rows from the shop_id gold upwards may leave price_unit out; those below it must write it.
    const bool isInMall = row.shop_id >= ShopRow::Shop_idIs::gold;
    content.expect(isInMall || content.isWritten(&row, "price_unit"), row, "price_unit",
                   "1 for coins, 2 for bound ingots, 3 for ingots or an item's id",
                   "there is none");
    for (const auto& [field, limit] :
         {std::pair("goods_num", row.goods_num), std::pair("limit_num", row.limit_num)}) {
        content.expect(limit != 0, row, field, "-1 for no limit, or how many are sold", "none is");
    }
    content.expect(row.shop_id != ShopRow::Shop_idIs::boundGold, row, "shop_id",
                   "gold with a price_unit of 2, for goods that cost bound ingots",
                   "the mall has no page for it");
    content.expect(row.old_price <= 0 || row.old_price > row.price, row, "old_price",
                   "-1 or more than the price, " + std::to_string(row.price),
                   "it is " + std::to_string(row.old_price));
    // A crossed-out price for a package must not exceed what the same goods cost one by one, in
    // any shop with the same price_unit. If one costs 10, a package of 5 may show an old_price of
    // up to 50.
    for (const ShopRow& single : content.tables.TB_shop) {
        if (single.id == row.id || single.goods_id != row.goods_id ||
            single.price_unit != row.price_unit) {
            continue;
        }
        const int apart = single.price * row.goods_package;
        // Rows that are packages themselves are no measure for a single price, so they pass.
        content.expect(single.goods_package > 1 || row.old_price <= apart, row, "old_price",
                       "at most " + std::to_string(apart) + ", for which row " +
                           std::to_string(single.id) + " sells as many",
                       "it is " + std::to_string(row.old_price));
    }
    checkResale(content, row, content.tables.TB_propsItem.find(row.goods_id));
    checkResale(content, row, content.tables.TB_equipment.find(row.goods_id));
    checkPurse(content, row);
}

/// Whoever opens a screen says so, and whoever keeps a shop has goods.
void checkKeeper(Content& content, const NpcRow& npc, const std::set<int>& shops) {
    // The world map opens without a choice of words, so such an NPC needs no functionDesc.
    constexpr int OpensAtOnce = NpcRow::FunctionTypeIs::worldMap;
    constexpr int KeepsShop = 1;
    content.expect(
        npc.functionType == 0 || npc.functionType == OpensAtOnce || !npc.functionDesc.empty(), npc,
        "functionDesc", "words that offer what functionType opens", "there are none");
    content.expect(npc.functionType != KeepsShop || shops.contains(npc.shop_id), npc, "shop_id",
                   "a shop_id of TB_shop, since functionType 1 keeps a shop",
                   std::to_string(npc.shop_id) + " has no goods");
}

}  // namespace

void checkShops(Content& content) {
    std::set<int> shops;
    std::set<std::pair<int, int>> sold;
    for (const ShopRow& row : content.tables.TB_shop) {
        shops.insert(row.shop_id);
        // emplace fails for a pair that is already there, so the first row stays unblamed and each
        // later one is reported.
        content.expect(sold.emplace(row.shop_id, row.goods_id).second, row, "goods_id",
                       "goods once in a shop",
                       "it sells " + std::to_string(row.goods_id) + " already");
        checkOffer(content, row);
    }
    for (const NpcRow& npc : content.tables.TB_npc) checkKeeper(content, npc, shops);
}

}  // namespace game

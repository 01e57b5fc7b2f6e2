/*
 * Lists the goods of shops and sells them, within a stock shared by the players and a share for
 * each role. Both numbers are a row's limit less what has been counted, and notePurchase raises
 * both counts after a sale. The shared count lives in the world's "shops" record and starts anew
 * when soldToday first sees another day; a role's own lies under "purchases" and is emptied by
 * forgetPurchases.
 */
#include <algorithm>

#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/items/Currency.h"
#include "src/rules/items/ShopGoods.h"

// The mall and the shops in town. Both limits of a row, `goods_num` for all players together and
// `limit_num` for each, hold for a day.

namespace practice {

namespace {

using game::ShopRow;

constexpr int NoLimit = game::ShopGoodsRow::NoLimit;

/// A row's id to how often anybody has bought it today.
Value& soldToday(Role& role) {
    const std::int64_t today = role.server().calendar().today();
    Value& sales = role.world().common("shops");
    if (sales["day"].whole() != today) sales = Value::table({{"day", today}});
    return sales.at("sold");
}

// A negative limit means none. Otherwise a limit of 5 with 3 bought leaves 2, and with 7 bought it
// leaves 0 rather than a negative number.
int leftOf(int limit, const Value& bought) {
    return limit < 0 ? NoLimit : std::max(limit - whole(bought), 0);
}

int stockOf(Role& role, const ShopRow& goods) {
    return leftOf(goods.goods_num, std::as_const(soldToday(role))[goods.id]);
}

int shareOf(Role& role, const ShopRow& goods) {
    return leftOf(goods.limit_num, role.kept("purchases")[goods.id]);
}

// Counts purchases, not pieces: buying a package of 10 three times over puts 30 pieces in the bag
// and adds 3 here.
void notePurchase(Role& role, const ShopRow& goods, int count) {
    const auto counted = [&](Value bought) {
        return bought.set(goods.id, bought[goods.id].whole() + count);
    };
    soldToday(role) = counted(soldToday(role));
    role.keep("purchases", counted(role.kept("purchases")));
}

void listGoods(Role& role, const Request& request) {
    Value shops = Value::table();
    for (const auto& [place, shop] : request.payload[1].entries()) {
        Value rows = Value::list({});
        for (const ShopRow* goods : role.tables().TB_shop.byId()) {
            if (goods->shop_id != whole(shop)) continue;
            rows.append(Value::list({stockOf(role, *goods), shareOf(role, *goods), goods->goods_id,
                                     goods->goods_type, goods->price, goods->price_unit}));
        }
        // A shop without rows is left out of the answer.
        if (rows.size() > 0) shops.set(whole(shop), rows);
    }
    request.reply(msgno::SHOP_GET_SUCCESS, shops);
}

/// The code to answer with. Only a success has changed anything.
int sellGoods(Role& role, const ShopRow& goods, int count) {
    for (const int left : {stockOf(role, goods), shareOf(role, goods)}) {
        if (left == 0) return msgno::SHOP_NOT_NUMBER;
        if (left != NoLimit && left < count) return msgno::SHOP_OVER_LIMIT;
    }
    const game::PropsItemRow* item = role.tables().TB_propsItem.find(goods.goods_id);
    if (item != nullptr && isUsedInVain(role, *item)) return msgno::GROWTH_AT_TOP;
    const auto currency = game::currencyOfPriceUnit(goods.price_unit);
    // The bag's changes take hold with settle() below, so the returns in between leave it as it
    // was. pay acts on the role itself and therefore comes after the last other step that can
    // refuse.
    Belongings items(role);
    // When price_unit stands for no currency, it is the id of the item to pay with.
    if (!currency && !items.spend({goods.price_unit}, goods.price * count)) {
        return msgno::SHOP_NOT_ITEM;
    }
    if (!items.add(goods.goods_id, goods.goods_package * count)) return msgno::BAG_FULL;
    if (currency && !pay(role, game::fieldOf(*currency), std::int64_t{goods.price} * count)) {
        return lackOf(*currency);
    }
    items.settle();
    notePurchase(role, goods, count);
    return msgno::SHOP_BUY_SUCCESS;
}

void buyGoods(Role& role, const Request& request) {
    constexpr int MostAtOnce = 999;
    const ShopRow* goods = game::getItemFromTBShop(whole(request.payload[1]),
                                                   whole(request.payload[2]), role.tables());
    const auto count = game::wholeIn(request.payload[3], 1, MostAtOnce);
    request.reply(goods && count ? sellGoods(role, *goods, *count) : msgno::SHOP_NOT_NUMBER);
}

void forgetPurchases(Role& role) {
    role.keep("purchases", Value::table());
}

}  // namespace

void addMall(Features& features) {
    features.inGame(protocolno::SHOP_GET, listGoods);
    features.inGame(protocolno::SHOP_BUY, buyGoods);
    features.atNewDay(forgetPurchases);
}

}  // namespace practice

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
Value& soldToday(Session& session) {
    const std::int64_t today = session.server().calendar().today();
    Value& sales = session.world().common("shops");
    if (sales["day"].whole() != today) sales = Value::table({{"day", today}});
    return sales.at("sold");
}

int leftOf(int limit, const Value& bought) {
    return limit < 0 ? NoLimit : std::max(limit - whole(bought), 0);
}

int stockOf(Session& session, const ShopRow& goods) {
    return leftOf(goods.goods_num, std::as_const(soldToday(session))[goods.id]);
}

int shareOf(Session& session, const ShopRow& goods) {
    return leftOf(goods.limit_num, session.kept("purchases")[goods.id]);
}

void notePurchase(Session& session, const ShopRow& goods, int count) {
    const auto counted = [&](Value bought) {
        return bought.set(goods.id, bought[goods.id].whole() + count);
    };
    soldToday(session) = counted(soldToday(session));
    session.keep("purchases", counted(session.kept("purchases")));
}

void listGoods(Session& session, const Request& request) {
    Value shops = Value::table();
    for (const auto& [place, shop] : request.payload[1].entries()) {
        Value rows = Value::list({});
        for (const ShopRow* goods : session.tables().TB_shop.byId()) {
            if (goods->shop_id != whole(shop)) continue;
            rows.append(
                Value::list({stockOf(session, *goods), shareOf(session, *goods), goods->goods_id,
                             goods->goods_type, goods->price, goods->price_unit}));
        }
        if (rows.size() > 0) shops.set(whole(shop), rows);
    }
    session.reply(request, msgno::SHOP_GET_SUCCESS, shops);
}

/// The code to answer with. Only a success has changed anything.
int sellGoods(Session& session, const ShopRow& goods, int count) {
    for (const int left : {stockOf(session, goods), shareOf(session, goods)}) {
        if (left == 0) return msgno::SHOP_NOT_NUMBER;
        if (left != NoLimit && left < count) return msgno::SHOP_OVER_LIMIT;
    }
    const auto currency = game::currencyOfPriceUnit(goods.price_unit);
    Belongings items(session);
    if (!currency && !items.spend({goods.price_unit}, goods.price * count)) {
        return msgno::SHOP_NOT_ITEM;
    }
    if (!items.add(goods.goods_id, goods.goods_package * count)) return msgno::BAG_FULL;
    if (currency && !pay(session, game::fieldOf(*currency), std::int64_t{goods.price} * count)) {
        return lackOf(*currency);
    }
    items.settle();
    notePurchase(session, goods, count);
    return msgno::SHOP_BUY_SUCCESS;
}

void buyGoods(Session& session, const Request& request) {
    constexpr int MostAtOnce = 999;
    const ShopRow* goods = game::getItemFromTBShop(whole(request.payload[1]),
                                                   whole(request.payload[2]), session.tables());
    const auto count = game::wholeIn(request.payload[3], 1, MostAtOnce);
    session.reply(request,
                  goods && count ? sellGoods(session, *goods, *count) : msgno::SHOP_NOT_NUMBER);
}

void forgetPurchases(Session& session) {
    session.keep("purchases", Value::table());
}

}  // namespace

void addMall(Features& features) {
    features.inGame(protocolno::SHOP_GET, listGoods);
    features.inGame(protocolno::SHOP_BUY, buyGoods);
    features.atNewDay(forgetPurchases);
}

}  // namespace practice

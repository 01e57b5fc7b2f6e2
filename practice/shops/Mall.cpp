#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "src/rules/items/Currency.h"

namespace practice {

namespace {

/// Of what is sold for a currency and without a limit, such as the smithy's runes.
void buyGoods(Session& session, const Request& request) {
    constexpr int MostAtOnce = 999;
    const auto count = game::wholeIn(request.payload[3], 1, MostAtOnce);
    for (const game::ShopRow& goods : session.server().tables().TB_shop) {
        const auto currency = game::currencyOfPriceUnit(goods.price_unit);
        if (goods.shop_id != request.payload[1].whole() ||
            goods.goods_id != request.payload[2].whole() || !count || !currency ||
            goods.goods_num >= 0 || goods.limit_num >= 0) {
            continue;
        }
        Belongings items(session);
        if (!items.add(goods.goods_id, goods.goods_package * *count)) {
            return session.reply(request, msgno::BAG_FULL);
        }
        if (!pay(session, game::fieldOf(*currency), std::int64_t{goods.price} * *count)) {
            return session.reply(request, currency == game::Currency::Coins
                                              ? msgno::SCENE_NOT_MONEY
                                              : msgno::SCENE_NOT_GOLD);
        }
        items.settle();
        return session.reply(request, msgno::SHOP_BUY_SUCCESS);
    }
    session.reply(request, msgno::SHOP_NOT_NUMBER);
}

}  // namespace

void addMall(Features& features) {
    features.inGame(protocolno::SHOP_BUY, buyGoods);
}

}  // namespace practice

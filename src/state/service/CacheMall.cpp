/*
 * Keeps a local copy of the mall's goods, refreshed by one request for all stocked shops and
 * brought up to date by purchases that the server confirms. The copy belongs to the role that was
 * in play when it arrived; for another role it reads as empty until a new list comes. Screens
 * learn of both through events, which are pushed after the copy has changed.
 */
#include "src/state/service/CacheMall.h"

#include <array>

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/role/DTRole.h"

namespace game {

using namespace engine;

namespace {

/// Nothing is sold for bound ingots.
constexpr std::array StockedShops = {SHOP_TEHUI, SHOP_NO_BIND, SHOP_EXCHANGE};

}  // namespace

void CacheMall::sendGetGoods(int itemId) {
    askForGoods(mVisits, LISTED, itemId);
}

void CacheMall::renewGoods() {
    askForGoods(mRequests, RENEWED);
}

void CacheMall::askForGoods(Requests& requests, const char* news, int itemId) {
    Value shops = Value::list({});
    for (const int shop : StockedShops) shops.append(shop);
    const auto take = [this, news, itemId](const Value& answer) {
        const int code = whole(answer["r"]);
        if (code != msgno::SHOP_GET_SUCCESS) return printErrorCode(code);
        mCustomer = the<DTRole>().mPlayerID;
        for (const int shop : StockedShops) mShops[shop] = readGoods(answer["p"][shop]);
        the<NotifyMgr>().push(news, itemId);
    };
    requests.send(protocolno::SHOP_GET, Value::list({shops}), take);
}

std::vector<ShopGoodsRow> CacheMall::goodsOf(int shopId) const {
    if (mCustomer != the<DTRole>().mPlayerID || !mShops.contains(shopId)) return {};
    return mShops.at(shopId);
}

bool CacheMall::sendBuy(int shopId, int itemId, int count, Requests::Answer answered) {
    const auto follow = [=, this](const Value& answer) {
        const int code = whole(answer["r"]);
        printErrorCode(code);
        if (code == msgno::SHOP_BUY_SUCCESS) {
            // For a shop that the mall does not stock, mShops[shopId] makes an empty list, so that
            // purchase changes no goods but is still told as SOLD.
            for (ShopGoodsRow& goods : mShops[shopId]) {
                if (goods.itemID == itemId) goods.take(count);
            }
            the<NotifyMgr>().push(SOLD, Value::list({shopId, itemId, count}));
        }
        // Outside the success branch, so that it hears refusals too, and last, so that after a
        // success it finds the goods already changed.
        if (answered) answered(answer);
    };
    return mRequests.send(protocolno::SHOP_BUY, Value::list({shopId, itemId, count}), follow);
}

bool CacheMall::isBuying() const {
    return mRequests.isWaiting(protocolno::SHOP_BUY);
}

}  // namespace game

#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "src/net/Requests.h"
#include "src/rules/items/ShopGoods.h"

namespace game {

/// The goods of the mall as the server last listed them for the role in play, and whatever is bought
/// in any shop. The server alone decides whether a purchase is allowed.
class CacheMall {
public:
    /// The event of new goods, with the item that they were asked for.
    static constexpr const char* LISTED = "onMallListed";
    /// The event of new goods for the open mall.
    static constexpr const char* RENEWED = "onMallRenewed";
    /// The event of a purchase, which the limits of the mall's goods have followed: its shop, item
    /// and count.
    static constexpr const char* SOLD = "onMallSold";

    /// Asks for the goods, with which the mall opens, on the shelf of `itemId` if there is one.
    void sendGetGoods(int itemId = 0);
    /// For the open mall, whose limits are others by now.
    void renewGoods();
    std::vector<ShopGoodsRow> goodsOf(int shopId) const;

    /// The player reads what comes of it, and then `answered` hears it. False if nothing went out.
    bool sendBuy(int shopId, int itemId, int count, Requests::Answer answered = {});
    /// Whether a purchase is unanswered.
    bool isBuying() const;

private:
    void askForGoods(Requests& requests, const char* news, int itemId = 0);

    std::map<int, std::vector<ShopGoodsRow>> mShops;
    /// The role that they were listed for.
    std::int64_t mCustomer = 0;
    /// Apart: whoever comes back gets in while the new day's goods are still on their way.
    Requests mVisits;
    Requests mRequests;
};

}  // namespace game

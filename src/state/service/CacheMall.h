#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "src/net/Requests.h"
#include "src/rules/items/ShopGoods.h"

namespace game {

/// The goods of the mall as the server last listed them for the role in play.
class CacheMall {
public:
    /// The event of new goods.
    static constexpr const char* LISTED = "onMallListed";

    /// Asks for the goods, with which the mall opens.
    void sendGetGoods();

    std::vector<ShopGoodsRow> goodsOf(int shopId) const;
    /// Lowers their limits. None when they are no longer listed.
    const ShopGoodsRow* noteBought(int shopId, int itemId, int count);

private:
    std::map<int, std::vector<ShopGoodsRow>> mShops;
    /// The role that they were listed for.
    std::int64_t mCustomer = 0;
    Requests mRequests;
};

}  // namespace game

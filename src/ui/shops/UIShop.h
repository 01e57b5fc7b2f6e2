#pragma once

#include <string>

#include "src/rules/items/ShopGoods.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The shop of somebody in town: his portrait, and the goods that the server lists for him. It
/// shows no limits; the server says so when the day's share is sold.
class UIShop : public UIBase {
public:
    /// {shop_id, npc_id}
    explicit UIShop(const engine::Value& arguments);

protected:
    void onEnter() override;

private:
    void recvGetGoods(const engine::Value& message);
    void initLisItem(const std::vector<ShopGoodsRow>& goods);
    std::shared_ptr<engine::Widget> initBtnItem(const ShopGoodsRow& goods);
    void initImage();
    void sendBuy(int itemId, int count);

    const int mShopID;
    const std::string mNpcID;
};

}  // namespace game

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "src/rules/items/ShopGoods.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The shop of somebody in town: his portrait, and the goods that the server lists for him.
class UIShop : public UIBase {
public:
    /// {shop_id, npc_id}
    explicit UIShop(const engine::Value& arguments);

protected:
    void onEnter() override;

private:
    void recvGetGoods(const engine::Value& message);
    void onSold(const NotifyEvent& sale);
    void initBtnItem(engine::Widget& cell, const ShopGoodsRow& goods);
    void initImage();

    const int mShopID;
    const std::string mNpcID;
    std::vector<ShopGoodsRow> mCurrShop;
    std::optional<RowList> mRows;
};

}  // namespace game

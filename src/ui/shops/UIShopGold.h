#pragma once

#include <optional>
#include <vector>

#include "src/rules/items/ShopGoods.h"
#include "src/ui/common/lists/RowList.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/common/motion/Countdown.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The mall: special offers, goods for ingots, for bound ingots and for exchange stones, a page
/// each. It shows what `CacheMall` knows.
class UIShopGold : public UIBase {
protected:
    void onEnter() override;

private:
    void initPageView(int shopId);
    void refresh();
    void fillCell(engine::Widget& cell, const ShopGoodsRow& goods) const;
    void showExchangeItem();
    /// Also the news that has opened it. Leads to the item that the goods were asked for.
    void onListed(const NotifyEvent& news);

    std::optional<TabGroup> mTabs;
    /// Two goods to a row.
    std::optional<RowList> mRows;
    int mShopId = 0;
    std::vector<ShopGoodsRow> mGoods;
    Countdown mNewDay;
};

}  // namespace game

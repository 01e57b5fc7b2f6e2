#pragma once

#include <map>
#include <optional>

#include "src/rules/items/ShopGoods.h"
#include "src/ui/common/lists/TabGroup.h"
#include "src/ui/stack/UIBase.h"

namespace game {

/// The mall: special offers, goods for ingots, for bound ingots and for exchange stones, a page
/// each. It shows what `CacheMall` knows; a page is drawn when its tab is first chosen, and kept.
/// The server alone decides whether a purchase is allowed.
class UIShopGold : public UIBase {
protected:
    void onEnter() override;

private:
    /// Goods as they lie on a page. This travels with the purchase, so its answer finds them
    /// whatever is shown by then.
    struct Offer {
        int shopId;
        ShopGoodsRow goods;
        engine::Widget* cell;
    };

    void initPageView(int shopId);
    engine::Widget* addPage(int shopId);
    void fillCell(const Offer& offer);
    void showExchangeItem();
    void onBagChanged(const NotifyEvent&) { showExchangeItem(); }
    void sendBuy(const Offer& offer, int count);
    void recvBuy(const Offer& offer, int count, int code);

    std::optional<TabGroup> mTabs;
    /// By their shop's id.
    std::map<int, engine::Widget*> shopViewList;
};

}  // namespace game

/*
 * Two helpers shared by the shop screens: one fills a goods cell, the other opens the item's
 * pop-up. From there the path runs through the buy button and the count dialog to
 * `CacheMall::sendBuy`, after which the pop-up closes.
 */
#include "src/ui/shops/Shopping.h"

#include "src/state/bag/DTBag.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/lines/ItemLines.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/stack/UIBase.h"

namespace game {

using namespace engine;

namespace {

/// For ingots the count's dialog tells what all of it costs.
std::optional<UIUpDown::PriceLine> priceLineOf(const ShopGoodsRow& goods, int bundle) {
    if (currencyOfPriceUnit(goods.price_unit) != Currency::Ingots) return std::nullopt;
    return UIUpDown::PriceLine{the<DTBag>().getName(goods.itemID), static_cast<double>(goods.price),
                               bundle};
}

}  // namespace

void showGoods(Widget& cell, const ShopGoodsRow& goods) {
    constexpr float CurrencyScale = 0.9f;
    constexpr float ItemScale = 0.35f;
    const DTBag& bag = the<DTBag>();
    Widget& grid = *partOf(&cell, "imgGrid");
    // A cell may be filled again on a refresh, so the old item picture has to go before the new
    // one is added.
    grid.removeAllChildren();
    addCentred(grid, getBagGrid({.itemID = goods.itemID}));
    showItemName(&cell, "labName", goods.itemID);

    auto* sign = partOf<Picture>(&cell, "imgMoney");
    sign->setPicture(bag.getPriceUnitTexByPriceUnit(goods.price_unit));
    // A price unit that is no currency is an item, whose picture is drawn at 0.35 instead of 0.9.
    sign->setScale(currencyOfPriceUnit(goods.price_unit) ? CurrencyScale : ItemScale);
}

void offerGoods(ItemMode mode, int shopId, const ShopGoodsRow& goods, int bundle) {
    // The goods are copied, since the button is tapped after this call has returned. The pop-up is
    // held by reference and must still stand when the count is confirmed.
    const auto onBtnBuy = [shopId, goods, bundle](UIBase& popup) {
        const auto buy = [shopId, itemId = goods.itemID, &popup](int count) {
            the<CacheMall>().sendBuy(shopId, itemId, count);
            popup.close();
        };
        chooseCount(&popup, std::nullopt, buy, priceLineOf(goods, bundle));
    };
    showItem({.mode = mode,
              .item = {.itemID = goods.itemID},
              .offer = {goods.price, goods.price_unit, bundle},
              .buttons = {{"购买", onBtnBuy}}});
}

}  // namespace game

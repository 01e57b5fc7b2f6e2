/*
 * Shows one shelf of `CacheMall` at a time, two goods to a row. Choosing a tab sets `mShopId`, and
 * `refresh` then copies that shelf into `mGoods`, from which the row filler reads. News of listed,
 * renewed or sold goods and of changes in the bag comes as events and leads back into the same
 * methods. Tabs and rows must both exist before the first tab is chosen.
 */
#include "src/ui/shops/UIShopGold.h"

#include <algorithm>
#include <array>

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/state/service/ActiveMgr.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/shops/Shopping.h"

namespace game {

using namespace engine;

namespace {

// The order must match the tabs named in `onEnter`, since a tab's index picks its shop here.
constexpr std::array ShopsOfTabs = {SHOP_TEHUI, SHOP_NO_BIND, SHOP_BIND, SHOP_EXCHANGE};
// The length of this array is also the number of goods in a row, used for counting rows and for
// scrolling.
constexpr std::array CellsOfRow = {"itemBg1", "itemBg2"};

std::string whyEmpty(int shopId) {
    const std::string words = "这里暂时没有商品";
    return shopId == SHOP_BIND ? words + "，绑定元宝可以花在听潮港柳七的茶摊" : words;
}

// The shop-wide count and the player's own limit are shown independently: the first unless it
// equals `NoLimit`, the second, with its caption, when `isLimit` says so.
void showLimits(Widget& cell, const ShopGoodsRow& goods) {
    setText(&cell, "labServerLimit", "数量:" + std::to_string(goods.serverLimit))
        ->setVisible(goods.serverLimit != ShopGoodsRow::NoLimit);
    setText(&cell, "labMyLimit", goods.myLimit)->setVisible(goods.isLimit());
    partOf(&cell, "kegou")->setVisible(goods.isLimit());
}

// Both states are set each time, so a cell that is filled anew does not keep the colour or the
// mask of earlier goods.
void showSoldOut(Widget& cell, bool isSoldOut) {
    partOf<Text>(&cell, "labMyLimit")->setTextColor(isSoldOut ? colors::Red : colors::Yellow);
    partOf(&cell, "maskLayer")->setVisible(isSoldOut);
}

/// An old price above 0 stands beside the new one, struck through.
void showPrices(Widget& cell, std::int64_t price, int oldPrice) {
    constexpr float StrikeOverhang = 12;
    constexpr float StrikeThickness = 3;
    // Either the plain price or the panel with both prices is visible. With an old price of 0 the
    // panel's texts are still filled, but hidden.
    setText(&cell, "labMoney", price)->setVisible(oldPrice <= 0);
    partOf(&cell, "curPricePanel")->setVisible(oldPrice > 0);
    setText(&cell, "curPrice", "现：" + std::to_string(price));
    const Text* old = setText(&cell, "oldPrice", "原：" + std::to_string(oldPrice));
    // The line is sized after the text is set, because it follows the text's width: a text 60 wide
    // gets a line of 72 by 3.
    partOf(&cell, "maskLine")
        ->setContentSize({old->contentSize().width + StrikeOverhang, StrikeThickness});
}

void addCornerTag(Widget& grid, const std::string& path) {
    // Anchored by its own upper left corner to the grid's, whatever the size of the tag.
    Picture* tag = grid.add(createImage(path));
    tag->setAnchor({0, 1});
    tag->setPosition({0, grid.contentSize().height});
}

}  // namespace

void UIShopGold::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    whenTapped("btnCancel", [this] { close(); });
    whenTapped("btnRecharge", ActiveMgr::rechargeFun);
    mTabs.emplace(
        root, std::vector<TabGroup::Tab>{{"btnTeHui"}, {"btnGold"}, {"btnBdGold"}, {"btnExchange"}},
        [this](int tab) { initPageView(ShopsOfTabs.at(tab)); });
    mRows.emplace(*widget<ListView>("listView1"), *widget("Panel_Item"),
                  [this](Widget& row, RowList::Id, int index) {
                      // Row 2 starts at goods 4. With five goods its first cell takes number 4,
                      // and the second is hidden because 5 is past the end.
                      std::size_t next = index * CellsOfRow.size();
                      for (const char* name : CellsOfRow) {
                          Widget& cell = *partOf(&row, name);
                          cell.setVisible(next < mGoods.size());
                          if (next < mGoods.size()) fillCell(cell, mGoods[next++]);
                      }
                  });
    // Leads to `initPageView`, which needs `mRows`; hence it comes after both have been set up.
    mTabs->choose(0);
    mNewDay.startDaily([] { the<CacheMall>().renewGoods(); });
    the<NotifyMgr>().reg(CacheMall::LISTED, callback<&UIShopGold::onListed>(this));
    for (const char* event : {CacheMall::RENEWED, CacheMall::SOLD}) {
        the<NotifyMgr>().reg(event, callback<&UIShopGold::refresh>(this));
    }
    the<NotifyMgr>().reg(DTBag::GRID_CHANGED, callback<&UIShopGold::showExchangeItem>(this));
}

// `mShopId` has to be set first, as `refresh` picks the goods by it.
void UIShopGold::initPageView(int shopId) {
    mShopId = shopId;
    refresh();
    widget<ListView>("listView1")->jumpToTop();
    setText(root, "labEmpty", whyEmpty(shopId));
    widget("btnRecharge")->setVisible(shopId != SHOP_EXCHANGE);
}

// Looks through the shelves in tab order for the item in the news. A shelf where it is sold out is
// remembered but the search goes on, so a later shelf that has it wins; if it is sold out
// everywhere, the last one found stays. An item on no shelf leaves the current tab, scrolled to
// the top.
void UIShopGold::onListed(const NotifyEvent& news) {
    int shelf = mTabs->current();
    std::ptrdiff_t place = 0;
    for (int tab = 0; tab < std::ssize(ShopsOfTabs); ++tab) {
        const std::vector<ShopGoodsRow> goods = the<CacheMall>().goodsOf(ShopsOfTabs[tab]);
        const auto found = std::ranges::find(goods, whole(news.data), &ShopGoodsRow::itemID);
        if (found == goods.end()) continue;
        shelf = tab;
        place = found - goods.begin();
        // Where it is sold out, another shelf may still have it.
        if (found->myLimit != 0 && found->serverLimit != 0) break;
    }
    mTabs->choose(shelf);
    // Scrolling follows the choice of the tab, since a page that opens jumps to its top. Place 5
    // in the shelf is in row 5 / 2 = 2.
    mRows->scrollTo(place / std::ssize(CellsOfRow));
}

void UIShopGold::refresh() {
    mGoods = the<CacheMall>().goodsOf(mShopId);
    // Rounded up, so that an odd last one gets a row too: five goods make (5 + 1) / 2 = 3 rows,
    // none make 0.
    mRows->showCount((mGoods.size() + 1) / CellsOfRow.size());
    widget("emptyShelf")->setVisible(mGoods.empty());
    widget("viewExchange")->setVisible(mShopId == SHOP_EXCHANGE && !mGoods.empty());
    showExchangeItem();
}

void UIShopGold::fillCell(Widget& cell, const ShopGoodsRow& goods) const {
    showGoods(cell, goods);
    showLimits(cell, goods);
    showSoldOut(cell, goods.myLimit == 0);

    // Goods that the table does not know are sold singly, at the server's price.
    const ShopRow* printed = getItemFromTBShop(mShopId, goods.itemID);
    const int bundle = printed ? printed->goods_package : 1;
    // An old price is passed on for the `SHOP_TEHUI` shelf alone; elsewhere 0 selects the plain
    // price.
    showPrices(cell, printed ? printed->price : goods.price,
               printed && mShopId == SHOP_TEHUI ? printed->old_price : 0);
    if (printed) addCornerTag(*partOf(&cell, "imgGrid"), printed->tag_path);
    setText(&cell, "lbNum", bundle == 1 ? " " : "x" + std::to_string(bundle));

    // Shop, goods and bundle are captured by value, so the button does not depend on `mShopId` or
    // `mGoods`, which change with the tab.
    addCallBackToGUIButton(&cell, [shopId = mShopId, goods, bundle](Widget&) {
        offerGoods(ItemMode::SHOPGOLD, shopId, goods, bundle);
    });
}

/// What the first goods of the exchange are paid with.
void UIShopGold::showExchangeItem() {
    // Reads the exchange shelf whichever tab is open, so a change in the bag keeps the count
    // current even while the panel is hidden. An empty shelf leaves the panel's contents
    // untouched.
    const std::vector<ShopGoodsRow> goods = the<CacheMall>().goodsOf(SHOP_EXCHANGE);
    if (goods.empty()) return;
    const int unit = goods.front().price_unit;
    widget<Picture>("imgExchange")->setPicture(the<DTBag>().getPriceUnitTexByPriceUnit(unit));
    setText(root, "labExchange", the<DTBag>().getName(unit));
    setText(root, "lbStoneNum", the<DTBag>().getItemCountByItemID(unit));
}

}  // namespace game

#include "src/ui/shops/UIShopGold.h"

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

constexpr std::array ShopsOfTabs = {SHOP_TEHUI, SHOP_NO_BIND, SHOP_BIND, SHOP_EXCHANGE};
constexpr std::array CellsOfRow = {"itemBg1", "itemBg2"};

std::string whyEmpty(int shopId) {
    const std::string words = "这里暂时没有商品";
    return shopId == SHOP_BIND ? words + "，绑定元宝可以花在听潮港柳七的茶摊" : words;
}

void showLimits(Widget& cell, const ShopGoodsRow& goods) {
    setText(&cell, "labServerLimit", "数量:" + std::to_string(goods.serverLimit))
        ->setVisible(goods.serverLimit != ShopGoodsRow::NoLimit);
    setText(&cell, "labMyLimit", goods.myLimit)->setVisible(goods.isLimit());
    partOf(&cell, "kegou")->setVisible(goods.isLimit());
}

void showSoldOut(Widget& cell, bool isSoldOut) {
    partOf<Text>(&cell, "labMyLimit")->setTextColor(isSoldOut ? colors::Red : colors::Yellow);
    partOf(&cell, "maskLayer")->setVisible(isSoldOut);
}

/// An old price above 0 stands beside the new one, struck through.
void showPrices(Widget& cell, std::int64_t price, int oldPrice) {
    constexpr float StrikeOverhang = 12;
    constexpr float StrikeThickness = 3;
    setText(&cell, "labMoney", price)->setVisible(oldPrice <= 0);
    partOf(&cell, "curPricePanel")->setVisible(oldPrice > 0);
    setText(&cell, "curPrice", "现：" + std::to_string(price));
    const Text* old = setText(&cell, "oldPrice", "原：" + std::to_string(oldPrice));
    partOf(&cell, "maskLine")
        ->setContentSize({old->contentSize().width + StrikeOverhang, StrikeThickness});
}

void addCornerTag(Widget& grid, const std::string& path) {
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
    mTabs->choose(0);
    the<NotifyMgr>().reg(DTBag::GRID_CHANGED, callback<&UIShopGold::onBagChanged>(this));
}

void UIShopGold::initPageView(int shopId) {
    const bool isEmpty = the<CacheMall>().goodsOf(shopId).empty();
    widget("emptyShelf")->setVisible(isEmpty);
    setText(root, "labEmpty", whyEmpty(shopId));
    widget("btnRecharge")->setVisible(shopId != SHOP_EXCHANGE);
    widget("viewExchange")->setVisible(shopId == SHOP_EXCHANGE && !isEmpty);
    showExchangeItem();
    if (!shopViewList.contains(shopId)) shopViewList[shopId] = addPage(shopId);
    for (const auto& [id, page] : shopViewList) page->setVisible(id == shopId);
}

Widget* UIShopGold::addPage(int shopId) {
    const auto* model = widget<ListView>("listView1");
    const auto page = std::static_pointer_cast<ListView>(model->clone());
    page->setName("page" + std::to_string(shopId));
    page->removeAllItems();
    const std::vector<ShopGoodsRow> goods = the<CacheMall>().goodsOf(shopId);
    for (auto next = goods.begin(); next != goods.end();) {
        const auto row = partOf(model, "Panel_Item")->clone();
        for (const char* name : CellsOfRow) {
            Widget* cell = partOf(row.get(), name);
            cell->setVisible(next != goods.end());
            if (next != goods.end()) fillCell({shopId, *next++, cell});
        }
        page->append(row);
    }
    return model->parent()->add(page);
}

void UIShopGold::fillCell(const Offer& offer) {
    Widget& cell = *offer.cell;
    const ShopGoodsRow& goods = offer.goods;
    showGoods(cell, goods);
    showLimits(cell, goods);
    showSoldOut(cell, goods.myLimit == 0);

    // Goods that the table does not know are sold singly, at the server's price.
    const ShopRow* printed = getItemFromTBShop(offer.shopId, goods.itemID);
    const int bundle = printed ? printed->goods_package : 1;
    showPrices(cell, printed ? printed->price : goods.price,
               printed && offer.shopId == SHOP_TEHUI ? printed->old_price : 0);
    if (printed) addCornerTag(*partOf(&cell, "imgGrid"), printed->tag_path);
    setText(&cell, "lbNum", bundle == 1 ? " " : "x" + std::to_string(bundle));

    addCallBackToGUIButton(&cell, [this, offer, bundle](Widget&) {
        offerGoods(this, ItemMode::SHOPGOLD, offer.goods, bundle,
                   [this, offer](int count) { sendBuy(offer, count); });
    });
}

/// What the first goods of the exchange are paid with.
void UIShopGold::showExchangeItem() {
    const std::vector<ShopGoodsRow> goods = the<CacheMall>().goodsOf(SHOP_EXCHANGE);
    if (goods.empty()) return;
    const int unit = goods.front().price_unit;
    widget<Picture>("imgExchange")->setPicture(the<DTBag>().getPriceUnitTexByPriceUnit(unit));
    setText(root, "lbStoneNum", the<DTBag>().getItemCountByItemID(unit));
}

void UIShopGold::sendBuy(const Offer& offer, int count) {
    ask(protocolno::SHOP_BUY, Value::list({offer.shopId, offer.goods.itemID, count}),
        [this, offer, count](const Value& answer) {
            // The goods that are left are listed anew.
            if (isUnanswered(answer)) return the<CacheMall>().sendGetGoods();
            recvBuy(offer, count, whole(answer["r"]));
        });
}

void UIShopGold::recvBuy(const Offer& offer, int count, int code) {
    printErrorCode(code);
    if (code != msgno::SHOP_BUY_SUCCESS) return;
    const ShopGoodsRow* left = the<CacheMall>().noteBought(offer.shopId, offer.goods.itemID, count);
    if (left == nullptr) return;
    showLimits(*offer.cell, *left);
    if (offer.shopId == SHOP_TEHUI) showSoldOut(*offer.cell, left->myLimit == 0);
}

}  // namespace game

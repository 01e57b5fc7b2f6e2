/*
 * Asks the server for one shop's goods on opening and builds the list from the answer. From then
 * on sales are followed through `CacheMall::SOLD`: the shop's own copy of the goods is reduced and
 * the list is drawn again from it. A tap on a cell hands the goods to `offerGoods`.
 */
#include "src/ui/shops/UIShop.h"

#include "src/base/NumberHelpers.h"
#include "src/state/service/CacheMall.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/shops/Shopping.h"
#include "src/ui/stack/Taps.h"
#include "src/world/story/PlotMgr.h"

namespace game {

using namespace engine;

UIShop::UIShop(const Value& arguments)
    : mShopID(whole(arguments["shop_id"], SHOP_TYPE_1)), mNpcID(arguments["npc_id"].text()) {}

void UIShop::onEnter() {
    UIBase::onEnter();
    UIBagMoney::addTo(*this);
    whenTapped("btnClose", [this] { close(); });
    fetch(protocolno::SHOP_GET, Value::list({Value::list({mShopID})}),
          [this](const Value& message) { recvGetGoods(message); });
}

void UIShop::recvGetGoods(const Value& message) {
    constexpr int Columns = 2;
    const int code = whole(message["r"]);
    if (code != msgno::SHOP_GET_SUCCESS) return printErrorCode(code);
    mCurrShop = readGoods(message["p"][mShopID]);
    // The filler reads `mCurrShop` by index at the time a cell is filled, so changing that vector
    // and refreshing the rows is enough to show new limits.
    mRows.emplace(
        *widget<ListView>("lisItem"), *loadPart("res/ui/UIShopItem.json"),
        [this](Widget& cell, RowList::Id, int index) { initBtnItem(cell, mCurrShop.at(index)); },
        Columns);
    mRows->showCount(mCurrShop.size());
    initImage();
    // Registered after `mRows` exists, because `onSold` uses it without a check.
    the<NotifyMgr>().reg(CacheMall::SOLD, callback<&UIShop::onSold>(this));
}

// The event's data holds the shop at 1, the item at 2 and the count at 3. Sales in other shops are
// passed over.
void UIShop::onSold(const NotifyEvent& sale) {
    if (whole(sale.data[1]) != mShopID) return;
    for (ShopGoodsRow& goods : mCurrShop) {
        if (goods.itemID == whole(sale.data[2])) goods.take(whole(sale.data[3]));
    }
    mRows->refresh();
}

void UIShop::initBtnItem(Widget& cell, const ShopGoodsRow& goods) {
    showGoods(cell, goods);
    setText(&cell, "labMoney", goods.price);
    Text* const limit = setText(&cell, "labMyLimit", "今日可购 " + std::to_string(goods.myLimit));
    limit->setVisible(goods.isLimit());
    if (goods.myLimit == 0) limit->setTextColor(colors::Red);
    // The tap keeps its own copy of the goods, so a pop-up gets the limits as they stood when the
    // cell was filled.
    whenTappedIn(&cell, "imgBg", [this, goods] { offerGoods(ItemMode::SHOP, mShopID, goods); });
}

void UIShop::initImage() {
    setPicture(root, "imgHalfBody", PlotMgr::getHalfIconPath(mNpcID));
    if (const NpcRow* keeper = the<Tables>().TB_npc.find(mNpcID)) {
        setText(root, "labKeeper", keeper->npcname);
    }
}

}  // namespace game

#include "src/ui/shops/UIShop.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/common/Taps.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/UIBagMoney.h"
#include "src/ui/shops/Shopping.h"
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
    mRows.emplace(
        *widget<ListView>("lisItem"), *loadPart("res/ui/UIShopItem.json"),
        [this](Widget& cell, RowList::Id, int index) { initBtnItem(cell, mCurrShop.at(index)); },
        Columns);
    mRows->showCount(mCurrShop.size());
    initImage();
}

void UIShop::initBtnItem(Widget& cell, const ShopGoodsRow& goods) {
    showGoods(cell, goods);
    setText(&cell, "labMoney", goods.price);
    whenTappedIn(&cell, "imgBg", [this, goods] { offerGoods(ItemMode::SHOP, mShopID, goods); });
}

void UIShop::initImage() {
    setPicture(root, "imgHalfBody", PlotMgr::getHalfIconPath(mNpcID));
    if (const NpcRow* keeper = the<Tables>().TB_npc.find(mNpcID)) {
        setText(root, "labKeeper", keeper->npcname);
    }
}

}  // namespace game

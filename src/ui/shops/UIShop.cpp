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
    const int code = whole(message["r"]);
    if (code != msgno::SHOP_GET_SUCCESS) return printErrorCode(code);
    initLisItem(readGoods(message["p"][mShopID]));
    initImage();
}

void UIShop::initLisItem(const std::vector<ShopGoodsRow>& goods) {
    constexpr Size RowSize{520, 103};
    for (auto next = goods.begin(); next != goods.end();) {
        const auto row = make<Widget>();
        row->setContentSize(RowSize);
        for (const float left : {0.0f, RowSize.width / 2}) {
            if (next != goods.end()) row->add(initBtnItem(*next++))->setPosition({left, 0});
        }
        widget<ListView>("lisItem")->append(row);
    }
}

std::shared_ptr<Widget> UIShop::initBtnItem(const ShopGoodsRow& goods) {
    const auto cell = loadPart("res/ui/UIShopItem.json");
    showGoods(*cell, goods);
    setText(cell.get(), "labMoney", goods.price);
    whenTappedIn(cell.get(), "imgBg", [this, goods] {
        offerGoods(this, ItemMode::SHOP, goods, 1,
                   [this, goods](int count) { sendBuy(goods.itemID, count); });
    });
    return cell;
}

void UIShop::initImage() {
    setPicture(root, "imgHalfBody", PlotMgr::getHalfIconPath(mNpcID));
    if (const NpcRow* keeper = the<Tables>().TB_npc.find(mNpcID)) {
        setText(root, "labKeeper", keeper->npcname);
    }
}

void UIShop::sendBuy(int itemId, int count) {
    ask(protocolno::SHOP_BUY, Value::list({mShopID, itemId, count}),
        [](const Value& answer) { printErrorCode(whole(answer["r"])); });
}

}  // namespace game

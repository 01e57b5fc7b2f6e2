/*
 * Builds a row of the recharge list from one or two packages, each a card loaded from the same
 * layout. A tap on a card only shows a notice.
 */
#include "src/ui/vip/RechargeItem.h"

#include "src/tables/Tables.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

RechargeItem::RechargeItem(const RechargeRow& data1, const RechargeRow* data2) {
    // The first card sets the row's size, which is two cards wide even without a second, so a lone
    // package stays at the left.
    const Size card = add(createItem(data1))->contentSize();
    if (data2 != nullptr) add(createItem(*data2))->setPosition({card.width, 0});
    setContentSize({2 * card.width, card.height});
}

std::shared_ptr<Widget> RechargeItem::createItem(const RechargeRow& package) {
    const auto layout = loadPart("res/ui/UIRechargeItem.json");
    Widget* const card = layout.get();
    const bool isGold = package.type == RechargeRow::TypeIs::gold;
    partOf(card, "img_hot")->setVisible(package.isRecom);
    partOf(card, "img_name_yueka")->setVisible(!isGold);
    auto* amount = partOf<DigitLabel>(card, "alb_nb");
    amount->setText(std::to_string(package.amount));
    amount->setVisible(isGold);
    Widget* unit = partOf(card, "img_name_x");
    unit->setVisible(isGold);
    // The amount has its text by now; its width goes with its digits, and the unit is placed by
    // it.
    placeAfter(*unit, *amount);
    setPicture(card, "img_ico", package.icon);
    setText(card, "lb_gift", "另外赠送" + std::to_string(package.amount) + "元宝");
    setText(card, "lb_price", "充值" + std::to_string(package.price) + "元");
    addCallBackToGUIButton(card, [](Widget&) {
        constexpr double Seconds = 1.5;
        showRedNotice("暂未开放充值!!! ", Seconds);
    });
    return layout;
}

}  // namespace game

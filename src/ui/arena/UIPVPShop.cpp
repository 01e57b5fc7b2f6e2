/*
 * Shows the arena's goods seat by seat and leads a tap through the item's pop-up and a question to
 * a request. Sending marks nothing as bought: `BOUGHT` marks the one seat, and the renewal events
 * redraw them all. Goods may change while a question is open, so the player's answer is checked
 * against what he was shown before anything is sent.
 */
#include "src/ui/arena/UIPVPShop.h"

#include <utility>

#include "src/base/NumberHelpers.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/ColouredText.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

using namespace engine;

namespace {

std::string nameOfGoods(const DTPVP::Seat& goods) {
    return the<DTBag>().getName(goods.item_id) + " *" + std::to_string(goods.num);
}

}  // namespace

void UIPVPShop::onEnter() {
    UIBase::onEnter();
    onRenewed();
    whenTapped("btnRefresh", [this] { askForNewGoods(); });
    whenTapped("btnReturn", [this] { close(); });
    the<NotifyMgr>().reg(DTPVP::BOUGHT, callback<&UIPVPShop::onBought>(this));
    for (const char* event : {DTPVP::RENEWED, DTPVP::SHOP_RENEWED, DTPVP::SHOP_TOLD}) {
        the<NotifyMgr>().reg(event, callback<&UIPVPShop::onRenewed>(this));
    }
    tellGuide();
}

void UIPVPShop::onRenewed() {
    initListView();
    mUntilNewGoods.start(the<DTPVP>().shop_time, [this](std::int64_t left) {
        setText(root, "labTime", "下次自动刷新时间: " + clockText(left));
        // Writes the seconds left back into `shop_time`, so that a redraw goes on counting from
        // there and not from an old value. `isOver` holds only for the step down to 0: after 1, a
        // 0 asks for new goods; after 0, another 0 does not, so a count that starts at 0 cannot
        // ask over and over.
        const bool isOver = std::exchange(the<DTPVP>().shop_time, left) > 0 && left == 0;
        // Nobody should pay for other goods than he sees.
        if (isOver) the<DTPVP>().renewShop();
    });
}

Widget* UIPVPShop::seatButton(int seat) const {
    return widget("btnGrid" + std::to_string(seat));
}

void UIPVPShop::updateLabPoint() {
    setText(root, "labPoint", "竞技点: " + std::to_string(the<DTPVP>().player_info.point));
}

void UIPVPShop::onBought(const NotifyEvent& seat) {
    updateLabPoint();
    // The event's data is the seat's number, the same that the button's name ends in.
    partOf(seatButton(whole(seat.data)), "imgOcc")->setVisible(true);
}

void UIPVPShop::initListView() {
    updateLabPoint();
    const auto& shop = the<DTPVP>().shop;
    const DTBag& items = the<DTBag>();
    // Seats count from 1, like the buttons' names. A seat missing from `shop` has its button
    // hidden, and the rest of the loop is skipped because `at` would throw.
    for (int seat = 1; seat <= DTPVP::Seats; ++seat) {
        Widget* const button = seatButton(seat);
        button->setVisible(shop.contains(seat));
        if (!shop.contains(seat)) continue;
        const DTPVP::Seat& goods = shop.at(seat);
        Picture* const frame =
            setPicture(button, "imgItem", items.getQualityTexture(goods.item_id));
        // The frame outlives a redraw. Without this, each new icon would be laid over the ones
        // before.
        frame->removeAllChildren();
        addCentred(*frame, createImage(items.getIcon(goods.item_id)));
        setText(button, "labName", nameOfGoods(goods), items.getQualityColor(goods.item_id));
        setText(button, "labCost", "竞技点: " + std::to_string(goods.price));
        partOf(button, "imgOcc")->setVisible(goods.isBought);
        // Captures just the number, so that a tap looks up what the seat holds by then.
        addCallBackToGUIButton(button, [this, seat](Widget&) { showGoods(seat); });
    }
}

void UIPVPShop::showGoods(int seat) {
    const auto found = the<DTPVP>().shop.find(seat);
    if (found == the<DTPVP>().shop.end() || found->second.isBought) return;
    // A copy, because the shop may change while the pop-up is open, and `onBtnBuy` needs what the
    // player was shown for its question and its comparison.
    const DTPVP::Seat goods = found->second;
    const auto buy = [this, seat, goods](UIBase& popup) { onBtnBuy(seat, goods, popup); };
    showItem({.mode = ItemMode::PVPSHOP,
              .item = {.itemID = goods.item_id},
              .buttons = {{"购买", whileAlive(this, buy)}}});
}

void UIPVPShop::onBtnBuy(int seat, const DTPVP::Seat& goods, UIBase& popup) {
    askThen(&popup,
            "是否花费" + std::to_string(goods.price) + "竞技点购买" + nameOfGoods(goods) + "?",
            [seat, goods, &popup] {
                // New goods may have come meanwhile.
                const auto& shop = the<DTPVP>().shop;
                // `contains` has to come first, since `at` throws for a seat that is gone. When
                // the goods differ, nothing is sent, but the pop-up closes all the same.
                if (shop.contains(seat) && shop.at(seat) == goods) the<DTPVP>().sendBuy(seat);
                popup.close();
            });
}

void UIPVPShop::askForNewGoods() {
    const auto question =
        createRichTextByString("#0xFFFFFF是否花费#0xffd4002元宝#0xFFFFFF刷新物品?", 28);
    // The whole shop is captured as it was when the question was put. If it differs once the
    // player agrees, no request goes out and he does not pay to replace goods he has not seen.
    askThen(this,
            ConfirmContent{.showType = ConfirmContent::OwnNode, .userDefinedLayout = question},
            [asked = the<DTPVP>().shop] {
                // New goods may have come meanwhile, for nothing.
                if (the<DTPVP>().shop == asked) the<DTPVP>().sendRefresh();
            });
}

}  // namespace game

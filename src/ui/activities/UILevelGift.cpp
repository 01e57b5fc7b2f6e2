/*
 * Draws the gift that LevelGift::current gives, with its cut price and its rewards, and sells it.
 * Entering wires the buttons, draws through refresh and then registers for ActiveMgr::CHANGED.
 * Each change that names LEVEL_GIFT runs refresh again, so whatever it calls has to bear
 * repetition. A purchase goes from the button through a question to a request, whose success only
 * brings a notice.
 */
#include "src/ui/activities/UILevelGift.h"

#include <cmath>

#include "src/state/service/ActiveMgr.h"
#include "src/state/service/LevelGift.h"
#include "src/ui/activities/rows/RewardCells.h"
#include "src/ui/common/Asking.h"
#include "src/ui/common/Notices.h"
#include "src/ui/common/lines/Lines.h"
#include "src/ui/common/lines/Rewards.h"
#include "src/ui/hud/menu/UIMainMenu.h"

namespace game {

using namespace engine;

namespace {

/// In tenths of the old price; all ten where there is none.
std::int64_t discountOf(const PriceCut& price) {
    // The 10.0 keeps the division from cutting off: 30 instead of 40 gives 7.5 and shows 8. By
    // default llrint rounds halves to the even number, so 25 instead of 100 gives 2.5 and shows 2.
    return price.old > 0 ? std::llrint(10.0 * price.now / price.old) : 10;
}

}  // namespace

void UILevelGift::notifyStateChange() {
    the<NotifyMgr>().push(
        UIMainMenu::TopBarEvent,
        Value::table({{"btnName", "dengjilibao"}, {"isShow", LevelGift::isShowLevelGiftIcon()}}));
}

void UILevelGift::onEnter() {
    UIBase::onEnter();
    // Has to come before refresh, which ends in removing every node that is still listed here.
    mGrids.clear();
    whenTapped("backBtn", [this] { close(); });
    whenTapped("rechargeBtn", ActiveMgr::rechargeFun);
    refresh();
    the<NotifyMgr>().reg(ActiveMgr::CHANGED, callback<&UILevelGift::onDataChange>(this));
}

// Without any offers the window says so and closes. With offers but no current gift, it leaves
// what is on the screen untouched.
void UILevelGift::refresh() {
    if (!LevelGift::areOffered()) {
        constexpr double Seconds = 2;
        showNotice("找不到当前礼包等级数据", Seconds);
        // The closing is left to an action, because onEnter still has a step to do after refresh
        // returns.
        runAction(act::sequence(act::wait(0), act::call([this] { close(); })));
    } else if (const auto gift = LevelGift::current()) {
        initUI(*gift);
    }
}

void UILevelGift::initUI(const LevelGift& gift) {
    widget("offer")->setVisible(true);
    widget("labNoGift")->setVisible(false);
    setText(root, "titleLevelNum", gift.row->rewardConditions);
    setText(root, "nowPriceNum", gift.row->gift_value.now);
    setText(root, "oldPriceNum", gift.row->gift_value.old);
    setText(root, "discountNum", discountOf(gift.row->gift_value));

    Button& buy = *widget<Button>("buyBtn");
    // ISRECEIVE is the only state in which the gift can be bought; the title below follows the
    // same state.
    setBtnState(&buy, gift.state == ActivityStatus::ISRECEIVE);
    buy.setTitle(gift.state == ActivityStatus::HASRECEIVE   ? "已购买"
                 : gift.state == ActivityStatus::NOTRECEIVE ? "不可购买"
                                                            : "购买");
    // Captures a copy, since `gift` refers to a local of refresh that is gone by the time of a
    // tap.
    whenTapped("buyBtn", [this, gift] { onPayBtn(gift); });
    initRewardItems(gift);
}

void UILevelGift::initRewardItems(const LevelGift& gift) {
    constexpr float Gap = 20;
    // Takes the cells of the last drawing away first, and leaves the list empty for the new ones.
    for (Node* grid : std::exchange(mGrids, {})) grid->removeFromParent();
    const Node& begin = *widget("itemBeginNode");
    Point place = begin.position();
    for (const RewardEntry& reward : rewardsOfRole(gift.row->id)) {
        const auto pair = rewardPairOf(reward);
        // A reward without a pair takes no place, so the row has no gap.
        if (!pair) continue;
        Node* const grid = begin.parent()->add(rewardCell(*pair));
        // Anchored at the middle of its left edge, so `place` is where a cell begins: one at 50
        // that is 100 wide puts the next at 170.
        grid->setAnchor({0, 0.5f});
        grid->setPosition(place);
        place.x += grid->contentSize().width + Gap;
        mGrids.push_back(grid);
    }
}

void UILevelGift::onPayBtn(const LevelGift& gift) {
    constexpr double Seconds = 4;
    const Value order =
        Value::table({{"activity_id", gift.row->id}, {"instance_id", gift.instance_id}});
    const std::string question =
        "您将支付" + std::to_string(gift.row->gift_value.now) + "元宝购买该礼包, 确定吗?";
    // The order is copied into the callback, which may run long after this call has ended.
    askThen(this, question, [this, order] {
        ask(protocolno::ACTIVE_GET_REWARD, order, [](const Value& answer) {
            if (!isCallbackSuccess(answer)) return;
            showNotice("购买成功, 物品已存入背包!", Seconds);
        });
    });
}

void UILevelGift::onDataChange(const NotifyEvent& event) {
    for (const auto& [place, type] : event.data["changeActivityTypes"].entries()) {
        // Returns at the first match, so a change that names the type twice draws once.
        if (type.whole() == ACTIVITY_TYPE::LEVEL_GIFT) return refresh();
    }
}

}  // namespace game

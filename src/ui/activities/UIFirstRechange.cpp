/*
 * Shows the first recharge's reward in up to four cells over a tiled background. The button first
 * leads to the recharge; unless the reward's state is NOTRECEIVE, a ClaimButton then takes it
 * over, with the reward's id and what the cells have drawn.
 */
#include "src/ui/activities/UIFirstRechange.h"

#include "src/ui/activities/rows/RewardCells.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

void UIFirstRechange::onEnter() {
    UIBase::onEnter();
    whenTapped("returnBtn", [this] { close(); });
    whenTapped("RechangeBtn", ActiveMgr::rechargeFun);
    tileBackground();

    const int giftId = ActiveMgr::firstRechargeRewardId();
    const FramedCells cells{"item", 4, [](std::int64_t count) { return std::to_string(count); }};
    const auto drawn = cells.fill(root, rewardsOfRole(giftId));

    const auto state = the<ActiveMgr>().getRewardState(ACTIVITY_TYPE::FIRST_RECHARGE, giftId);
    if (state == ActivityStatus::NOTRECEIVE) return;
    setPicture(root, "BtnIcon", "res/ui/FirstRecharge/BtnReward.png");
    // The empty title makes ClaimButton switch the button without writing words on it.
    mClaim.emplace(*widget<Button>("RechangeBtn"), "");
    mClaim->offer(giftId, drawn);
    mClaim->setBtnState(state);
}

void UIFirstRechange::tileBackground() {
    Widget& area = *widget("tiles");
    const Size room = area.contentSize();
    // Goes row by row: with room for 250 and tiles 100 wide, x runs 0, 100, 200, and 300 starts
    // the next row.
    for (Point next{0, 0}; next.y < room.height;) {
        Picture* const tile = area.add(createImage("res/ui/FirstRecharge/wendi.png"));
        const Size size = tile->contentSize();
        // A picture without size would never move `next` on, and the loop would not end.
        if (size.width <= 0 || size.height <= 0) return;
        tile->setAnchor({0, 0});
        tile->setPosition(next);
        next.x += size.width;
        if (next.x >= room.width) next = {0, next.y + size.height};
    }
}

}  // namespace game

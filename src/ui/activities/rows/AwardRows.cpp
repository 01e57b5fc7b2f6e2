/*
 * Fills one layout per row from a reward's id. The rows with a button hand that id and the drawn
 * rewards to their ClaimButton, while their state comes later through setBtnState.
 * ActiveAwardItemN has no button and adds what it drew to the caller's list instead.
 */
#include "src/ui/activities/rows/AwardRows.h"

#include "src/ui/activities/rows/RewardCells.h"
#include "src/ui/common/lines/Amounts.h"
#include "src/ui/common/lines/Lines.h"

namespace game {

using namespace engine;

namespace {

constexpr int CellsOfClaimRow = 3;

}  // namespace

ActiveAwardItem::ActiveAwardItem(int rewardId) : ClaimRow("UIActiveAwardItem1", "btn_award") {
    setText(root, "lab_award_titel", titleOfReward(rewardId));
    mClaim.offer(rewardId, fillRewardCells(root, CellsOfClaimRow, rewardsOfRole(rewardId)));
}

ActiveAwardItemH::ActiveAwardItemH(int rewardId) : ClaimRow("UIActiveAwardItem3", "btn_award") {
    setText(root, "lab_award_titel", titleOfReward(rewardId));
    std::vector<RewardPair> flying;
    if (const auto rewards = rewardsOfRole(rewardId); !rewards.empty()) {
        const RewardEntry& first = rewards.front();
        setText(root, "lab_award_count", exactAmount(first.count));
        // Only a currency has such a pair, so the dereference below always finds one. For other
        // kinds the count is shown, but no icon is set and nothing flies.
        if (const auto money = moneyPairOf(first)) {
            setPicture(root, "img_award_ico", signOf(*currencyOfRewardKind(first.kind)))
                ->setVisible(true);
            flying.push_back(*money);
        }
    }
    // Offered even if the list was empty, so the button still claims this id.
    mClaim.offer(rewardId, flying);
}

RewardItem::RewardItem(int rewardId) : ClaimRow("rewardItem", "rewardBtn") {
    setText(root, "rewardTitle", titleOfReward(rewardId));
    const FramedCells cells{"Item", CellsOfClaimRow, exactAmount};
    mClaim.offer(rewardId, cells.fill(root, rewardsOfRole(rewardId)));
}

ActiveAwardItemN::ActiveAwardItemN(int rewardId, int offset, std::vector<RewardPair>& itemNewsPool)
    : ActivityPart("UIActiveAwardItem2") {
    constexpr float Stagger = 70;
    // The offset tells the row: 0 is row 0, 4 is row 1 and moves right, 8 is row 2 and does not.
    if (offset / Cells % 2 == 1) root->setX(root->x() + Stagger);
    std::ranges::copy(fillRewardCells(root, Cells, rewardsOfRole(rewardId), offset),
                      std::back_inserter(itemNewsPool));
}

}  // namespace game

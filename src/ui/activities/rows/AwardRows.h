#pragma once

#include <vector>

#include "src/ui/activities/rows/ActivityPart.h"
#include "src/ui/activities/rows/ClaimButton.h"

namespace game {

// The rows in which activities list their rewards. Each is made from an id of `TB_activityreward`.

/// A row with a button that claims its reward.
class ClaimRow : public ActivityPart {
public:
    void setBtnState(ActivityStatus::RewardState state) { mClaim.setBtnState(state); }

protected:
    ClaimRow(const std::string& layout, std::string_view button)
        : ActivityPart(layout), mClaim(part<engine::Button>(button)) {}

    ClaimButton mClaim;
};

/// The title and up to three rewards.
class ActiveAwardItem : public ClaimRow {
public:
    explicit ActiveAwardItem(int rewardId);
};

/// One line: the title and the first reward, which is money.
class ActiveAwardItemH : public ClaimRow {
public:
    explicit ActiveAwardItemH(int rewardId);
};

/// An older look of `ActiveAwardItem`, which no panel uses.
class RewardItem : public ClaimRow {
public:
    explicit RewardItem(int rewardId);
};

/// Four rewards of a longer list, without a button. Every second such row stands further right.
class ActiveAwardItemN : public ActivityPart {
public:
    static constexpr int Cells = 4;

    /// Shows those from `offset` on, and adds them to `itemNewsPool`.
    ActiveAwardItemN(int rewardId, int offset, std::vector<RewardPair>& itemNewsPool);
};

}  // namespace game

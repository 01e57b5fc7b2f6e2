#pragma once

#include <vector>

#include "src/tables/Tables.h"

namespace game {

// How the rewards of an activity are read from its rows, by the panels that show them and the
// server that pays them alike.

/// The kind of a `RewardEntry` that names an item; `currencyOfRewardKind` knows the others.
constexpr int ItemRewardKind = 4;

/// What panels with a single button claim; 0 for an activity without rewards.
inline int firstRewardOf(const ActivityRow& activity) {
    return activity.activity_list.empty() ? 0 : activity.activity_list.front();
}

/// What that reward of an activity brings a role of that profession; one without a list of its own
/// takes the first. Nothing for no row.
inline std::vector<RewardEntry> rewardsOf(const ActivityrewardRow* row, int profession) {
    if (row == nullptr || row->rewardItem.empty()) return {};
    const bool hasOwn = profession >= 1 && profession <= std::ssize(row->rewardItem);
    return row->rewardItem[hasOwn ? profession - 1 : 0];
}

}  // namespace game

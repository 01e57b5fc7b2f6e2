#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "src/rules/items/ActivityRewards.h"
#include "src/rules/quests/QuestRules.h"

namespace game {

// The activities' layouts bring their own cells, numbered from 1, and these functions fill them. A
// tap on an item shows it in detail. Each gives what it has drawn, to be flown into the hero.

/// What that row of `TB_activityreward` brings the role in play.
std::vector<RewardEntry> rewardsOfRole(int rewardId);
/// Its `rewardTitle`; empty without a row.
std::string titleOfReward(int rewardId);

/// None for a kind that has no icon.
std::optional<RewardPair> rewardPairOf(const RewardEntry& reward);
/// The same for coins, ingots and bound ingots alone.
std::optional<RewardPair> moneyPairOf(const RewardEntry& reward);

/// Fills "item_1", with "img_ico1" and "lab_num1", and so on with the rewards from `offset` on.
/// Cells that are left over stay hidden.
std::vector<RewardPair> fillRewardCells(const engine::Node* root, int cells,
                                        const std::vector<RewardEntry>& rewards, int offset = 0);

/// Cells that are the icon themselves, each on an "itemBg" and with an "itemNum".
struct FramedCells {
    /// What the cells are called before their number.
    std::string name;
    int count;
    std::string (*countText)(std::int64_t);

    /// Whatever is no money counts as an item.
    std::vector<RewardPair> fill(const engine::Node* root,
                                 const std::vector<RewardEntry>& rewards) const;
};

}  // namespace game

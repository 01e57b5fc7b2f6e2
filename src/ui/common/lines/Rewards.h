#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/widget/Button.h"
#include "engine/widget/Picture.h"
#include "src/rules/quests/QuestRules.h"

namespace game {

// Rewards as every screen shows them: a row of cells, and the button that claims them.

/// The cell of one reward, whether it is a currency, an item or a soul. A tap on an item shows it
/// in detail. A word that names no currency gives an empty cell.
std::shared_ptr<engine::Picture> rewardCell(const RewardPair& reward);

/// Empties `holder` and lays a cell for each reward into it from the left, as high as it is, or
/// smaller where only then all find room.
void showRewards(engine::Node& holder, const std::vector<RewardPair>& rewards, float gap = 10);
void showRewards(engine::Node& holder, const std::vector<ItemCount>& items, float gap = 10);

/// In words: "止血草*5".
std::string itemTimes(const ItemCount& item);

enum class Claim { NotYet, Ready, Taken };
/// As activities number it: 1 ready, 2 taken, all else not yet.
Claim claimOf(int status);

/// The button beside rewards: only `Ready` can be tapped, and `Taken` reads "已领取".
void showClaim(engine::Button& button, Claim claim, const std::string& title = "领取");

}  // namespace game

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/widget/Widget.h"
#include "src/rules/quests/QuestRules.h"

namespace game {

// What the player has gained rests for a moment above all screens, and then flies to where it is
// kept.

/// Adds `copy` to `screen` where `original` is seen, and lets it go towards the bag.
void flyToBag(engine::Node& screen, std::shared_ptr<engine::Widget> copy,
              const engine::Node& original);

/// Lays a cell for each reward across the scene. One after the other they shrink to the point that
/// `goalOf` names when their turn comes.
void flyRewards(engine::Node& scene, const std::vector<RewardPair>& rewards,
                const std::function<engine::Point(const engine::Node& cell)>& goalOf);

}  // namespace game

#pragma once

#include <cstdint>

#include "engine/data/Value.h"

namespace game {
class Tables;
struct PlayerLevRow;
}  // namespace game

namespace practice {

// What follows from a role's experience. These read a saved record, so they serve for residents and
// for roles that are not in play too.

/// The level that a role has reached with its experience.
int levelOf(const game::Tables& tables, const engine::Value& player);

/// What a role of that level is like; none when the tables do not know its profession.
const game::PlayerLevRow* growthOf(const game::Tables& tables, const engine::Value& player);

/// What it takes to get through the level that a role has reached; 0 for the highest, which has no
/// end.
std::int64_t experienceOfLevel(const game::Tables& tables, const engine::Value& player);

}  // namespace practice

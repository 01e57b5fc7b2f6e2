#pragma once

#include <optional>

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

class Monster;

// Monsters that other monsters call. The server knows nothing of them. What is to happen at a death
// is left with the role at the first tick, since its mind ends before its last movement does.

/// Puts one on the tile of `place`, looking the same way as its caller; with a `life`, it dies
/// after so many seconds. None for an unknown monster, and where too many are already.
Monster* callMinion(Role& caller, int monsterId, engine::Point place, std::optional<double> hp,
                    double life);

/// Those that the row's `deadCallMoster` names will appear around the role when it has died.
BTNode BTRegisterDieCallMonsters(Blackboard& board, const MonsterRow& row);
/// All whose mother the role is will die when it has.
BTNode BTRegisterDieRemoveAllBelongEntitys(Blackboard& board);

}  // namespace game

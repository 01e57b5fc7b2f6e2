#pragma once

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

// What a monster does until it has a target. Its post is where it stands when the tree is built.
// Whoever steps into its `activationArea` becomes its target at once; who stays in the strip behind
// that, after a while.

/// The one that the row's `alertType` names.
BTNode BTGuard(Blackboard& board, const MonsterRow& row);

/// Goes back to its post, sleeps there, and wakes up when somebody comes.
BTNode BTFunAndCheckTarget(Blackboard& board, const MonsterRow& row);
/// Goes back to its post and stands there.
BTNode BTStandAndCheckTarget(Blackboard& board, const MonsterRow& row);
/// Walks to and fro between its post and `patrolArea` from there.
BTNode BTPatrolAndCheckTarget(Blackboard& board, const MonsterRow& row);

/// The strip right behind the activation range.
engine::Rect getAlertRange(const MonsterRow& row);

}  // namespace game

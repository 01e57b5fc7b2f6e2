#pragma once

#include <string>

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

// What a mind does within one tick, and two things that it does beside whatever else it is doing.

/// Forces the role into the state, and fails when the tables forbid that. A role that is in it
/// already is left alone.
BTNode BTChangeState(Blackboard& board, std::string state);
/// Makes `tempTarget` the target; there must be one. A boss shows its bar from then on.
BTNode BTLockTempTarget(Blackboard& board);
/// Plays the movement on the body, whatever the state, unless it is playing already.
BTNode BTPlayMovement(Blackboard& board, std::string movement);

/// Runs `child` with the role's face held towards its target.
BTNode BTFaceToTarget(Blackboard& board, BTNode child);
/// Makes whoever hits the role at this moment its target; fails when nobody does.
BTNode getBehitChangeTargetTree(Blackboard& board);
/// Runs that before every tick of `child`.
BTNode BTBehitChangeTarget(Blackboard& board, BTNode child);

}  // namespace game

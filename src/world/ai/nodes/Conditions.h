#pragma once

#include <string>

#include "src/world/ai/library/BTNodeCondition.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

// What trees ask about the fight. They speak of two kinds of rectangles, whose edges belong to
// them. A range lies around the role: x and y are its centre, and x is ahead of wherever the role
// looks. An area lies at the target: x and y are its lower-left corner, and it is never mirrored.

BTNodeCondition BTIsHaveTarget(const Blackboard& board);
BTNodeCondition BTIsInState(const Blackboard& board, std::string state);
/// Holds when the skill is ready.
BTNodeCondition BTIsSkillHaveCD(const Blackboard& board, std::string skillId);
/// Whether a living enemy other than the target stands in the range, of those for whom `isMeant`
/// holds, if given. One of them, by chance, becomes `tempTarget`.
BTNodeCondition BTIsRangeHaveEnemy(Blackboard& board, const engine::Rect& range,
                                   std::function<bool(const Entity&)> isMeant = {});
BTNodeCondition BTIsTargetInRange(const Blackboard& board, const engine::Rect& range);
/// Whether one can stand on a corner of the area, or on the middle of its left or right edge.
BTNodeCondition BTIsAreaIegal(const Blackboard& board, const engine::Rect& area);
BTNodeCondition BTIsTargetToTheRight(const Blackboard& board);
BTNodeCondition BTIsTargetBelow(const Blackboard& board);
/// Only in the very moment in which a hit on the role is announced.
BTNodeCondition BTIsRightNowBeHit(const Blackboard& board);

/// Whether a skill of that range reaches the other. The role turns to him before it strikes, so it
/// does not matter where it looks, and the range's y too points to his side.
bool isInReachOf(const Entity& role, const engine::Rect& range, const Entity& other);
/// Whether the picture shows the victim but not the striker, whose blow would come out of nowhere.
bool isUnseenBy(const Entity& victim, const Entity& striker);

}  // namespace game

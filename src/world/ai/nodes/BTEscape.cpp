/*
 * Builds a tree that flees into one of two areas, the one away from the target if it is free and
 * else the other.
 */
#include "src/world/ai/nodes/BTEscape.h"

#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTMoveToRectsRandomPos.h"
#include "src/world/ai/nodes/Conditions.h"

namespace game {

BTEscape::BTEscape(Blackboard& board, AiEscapeType escapeType, const engine::Rect& rect1,
                   const engine::Rect& rect2) {
    using namespace bt;
    // The first area is meant to be the left or upper one, so a target to the right or below makes
    // it the far side.
    const auto prefersFirst = escapeType == AiEscapeType::LeftRight ? BTIsTargetToTheRight(board)
                                                                    : BTIsTargetBelow(board);
    const auto firstIsFree = BTIsAreaIegal(board, rect1);
    const auto secondIsFree = BTIsAreaIegal(board, rect2);
    const auto walkInto = [&board](const engine::Rect& area) {
        return engine::make<BTMoveToRectsRandomPos>(board, std::vector{area});
    };
    // Exactly one condition holds in each case: with the target to the right and the left blocked
    // it goes right, even if that is blocked too.
    mAiTree = selector({
        ifDo((prefersFirst && firstIsFree) || (!prefersFirst && !secondIsFree), walkInto(rect1)),
        ifDo((!prefersFirst && secondIsFree) || (prefersFirst && !firstIsFree), walkInto(rect2)),
    });
}

}  // namespace game

/*
 * Runs at the target until a skill can be cast, then casts it, and guards while there is no
 * target. The goal of the run comes from getTargetPoint, which reckons from where the role stands
 * when it is asked.
 */
#include "src/world/ai/minds/AiTouch.h"

#include "engine/base/Errors.h"
#include "src/base/GeometryHelpers.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTMoveToPoint.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ai/nodes/Guards.h"
#include "src/world/ai/nodes/Minions.h"

namespace game {

using namespace bt;

namespace {

constexpr float ChargeStep = 100;

}  // namespace

BTNode AiTouch::createAiTree() {
    const BTNode fight = selector({
        onlyWhile(!canCast(),
                  engine::make<BTMoveToPoint>(blackboard, [this] { return getTargetPoint(); })),
        cast(),
    });
    return sequence({
        BTRegisterDieCallMonsters(blackboard, row()),
        selector({
            ifDo(!BTIsHaveTarget(blackboard), BTGuard(blackboard, row())),
            onlyWhile(BTIsHaveTarget(blackboard), fight),
        }),
    });
}

engine::Point AiTouch::getTargetPoint() const {
    const Entity* target = blackboard.target.get();
    // The tree asks for a point only under the condition that there is a target, so this holds
    // there.
    engine::check(target != nullptr, "a charge needs a target");
    const engine::Point here = blackboard.model.position();
    // A target 30 to the right still gives a goal 100 to the right, 70 beyond it.
    return here + directionOf(target->position() - here) * ChargeStep;
}

}  // namespace game

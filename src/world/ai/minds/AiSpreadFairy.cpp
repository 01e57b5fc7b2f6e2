/*
 * Replaces the escape with one that walks to the side away from the target when that is free, and
 * otherwise teleports if it can. The walks and drawHidingPlace use the same two side areas, but
 * the hiding place is drawn only when the teleport is cast.
 */
#include "src/world/ai/minds/AiSpreadFairy.h"

#include "engine/base/Errors.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTAttack.h"
#include "src/world/ai/nodes/Chance.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/ground/Ground.h"

namespace game {

using namespace bt;

namespace {

// Bounds the search where blocked tiles fill both sides. At the limit there is no place, and
// BTAttack then leaves the skill uncast.
constexpr int MostHidingDraws = 30;

}  // namespace

BTNode AiSpreadFairy::getEscapeTree() {
    const engine::Rect left = areas().getLeftEscapeRect();
    const engine::Rect right = areas().getRightEscapeRect();
    const auto prefersLeft = BTIsTargetToTheRight(blackboard);
    const auto leftIsFree = BTIsAreaIegal(blackboard, left);
    const auto rightIsFree = BTIsAreaIegal(blackboard, right);
    // The skill is looked up while the tree is built, so a monster without a position skill fails
    // there and not in the middle of a fight.
    const auto canTeleport = BTIsSkillHaveCD(blackboard, getTeleportSkill().skillId);
    const auto isHardPressed =
        !isAnyReady(AiSkillType::attack) && BTIsTargetInRange(blackboard, areas().getAttackRect());
    const BTNode teleport = engine::make<BTAttack>(blackboard, getTeleportSkill(),
                                                   [this] { return drawHidingPlace(); });

    // With the target to the right and the left blocked, both walks are refused if the teleport is
    // ready. If it is not, the second one leads right, towards the target.
    const BTNode flee = selector({
        ifDo((prefersLeft && leftIsFree) || (!prefersLeft && !rightIsFree && !canTeleport),
             walkInto({left})),
        ifDo((!prefersLeft && rightIsFree) || (prefersLeft && !leftIsFree && !canTeleport),
             walkInto({right})),
        teleport,
    });
    // The guard breaks off a walk under way as soon as the monster is hard pressed and can
    // teleport.
    return selector({
        onlyWhile(!(isHardPressed && canTeleport), flee),
        teleport,
    });
}

const SkilldataRow& AiSpreadFairy::getTeleportSkill() const {
    const Skills found = getSkillsByType(AiSkillType::position);
    engine::check(!found.empty(), "AiSpreadFairy找不到瞬移类型的技能");
    return *found.front();
}

std::optional<engine::Point> AiSpreadFairy::drawHidingPlace() const {
    const Entity* target = blackboard.target.get();
    if (target == nullptr) return std::nullopt;
    const std::vector sides{areas().getLeftEscapeRect(), areas().getRightEscapeRect()};
    for (int draw = 0; draw < MostHidingDraws; ++draw) {
        const engine::Point place = getRandomPos(sides, target->position());
        if (!target->stage().ground().tiles().isBlockTileWithPoint(place)) return place;
    }
    return std::nullopt;
}

}  // namespace game

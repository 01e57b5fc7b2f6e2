/*
 * Spreads one cast over several ticks. The first run chooses the skill, turns the role towards the
 * target noted in skillTargets and enters the skill; later runs only watch the role's state and
 * succeed once it is no skill state. The node keeps no record of which skill it entered.
 */
#include "src/world/ai/nodes/BTAttack.h"

#include "engine/base/Errors.h"

namespace game {

BTAttack::BTAttack(Blackboard& board, SkillChoice dynamicGetSkill)
    : mBoard(board), mGetSkill(std::move(dynamicGetSkill)) {}

BTAttack::BTAttack(Blackboard& board, const SkilldataRow& skill, PlaceChoice getSkillParamPos)
    : mBoard(board),
      mGetSkill([&skill] { return &skill; }),
      mGetPlace(std::move(getSkillParamPos)) {}

bool BTAttack::isInSkill() const {
    return StateMgr::isSkillState(mBoard.model.state);
}

bool BTAttack::isActionCanBeStop() {
    if (isInSkill()) return false;
    // Without this the next run would take the old cast for finished and succeed without casting.
    setRunning(false);
    return true;
}

BTree BTAttack::run() {
    if (isRunning()) return answer(isInSkill() ? BTree::RES_WAIT : BTree::RES_SUCCESS);
    setRunning(true);
    enterToSkill();
    trace();
    return BTree::RES_WAIT;
}

void BTAttack::enterToSkill() {
    const SkilldataRow* skill = mGetSkill();
    engine::check(skill != nullptr, "找不到可用的技能id");
    Role& role = mBoard.model;
    Entity* inReach = mBoard.skillTargets[skill->skillId].get();
    // With nobody noted the role keeps its direction. At equal x it turns to -1, at equal y to
    // DOWN.
    if (inReach != nullptr) {
        role.updateDirection(role.x() < inReach->x() ? 1 : -1);
        role.yDirection = role.y() < inReach->y() ? ELEMENTDIRE::UP : ELEMENTDIRE::DOWN;
    }
    if (skill->skillBehaveType == SkilldataRow::SkillBehaveTypeIs::position) {
        castAtPlace(*skill);
    } else if (const std::vector<Entity*> targets = getSkillTargets(*skill, inReach);
               targets.empty()) {
        role.skillActionSpecialInstance.enterToSkill(skill->skillId);
    } else {
        role.skillActionSpecialInstance.enterToSkill(skill->skillId, targets);
    }
}

/// The role is there at once, and the skill's movement shows how it appears.
void BTAttack::castAtPlace(const SkilldataRow& skill) {
    engine::check(static_cast<bool>(mGetPlace), "BTAttack:getSkillParamPos 请重写我");
    const std::optional<engine::Point> place = mGetPlace();
    // The place is settled before the cast, and the role moves only once the skill is accepted. A
    // missing place or a refused cast leaves it where it stands.
    if (place && mBoard.model.skillActionSpecialInstance.enterToSkill(skill.skillId)) {
        mBoard.model.setPosition(*place);
    }
}

std::vector<Entity*> BTAttack::getSkillTargets(const SkilldataRow& skill, Entity* inReach) const {
    if (skill.targetType == SkilldataRow::TargetTypeIs::all) return getEnemysByEntity(mBoard.model);
    if (skill.targetType == SkilldataRow::TargetTypeIs::one && inReach != nullptr) return {inReach};
    // Reached by a skill for one target with nobody noted, and by the remaining target types; the
    // skill is then entered without a list.
    return {};
}

}  // namespace game

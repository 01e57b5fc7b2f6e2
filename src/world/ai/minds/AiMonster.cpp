/*
 * Sets up a mind from its role's monster row, which gives areas, skills and speed. canCast and
 * cast both go through getAvailableAttackSkill, so one override changes both.
 */
#include "src/world/ai/minds/AiMonster.h"

#include "engine/base/Errors.h"
#include "src/world/ai/library/Drawing.h"
#include "src/world/ai/nodes/BTAttack.h"
#include "src/world/ai/nodes/Chance.h"

namespace game {

namespace {

const MonsterRow& monsterRowOf(const Role& role) {
    engine::check(role.monsterData != nullptr, "怪物表未配:" + role.armatureId() + "的数据");
    return *role.monsterData;
}

AiAreas areasOfMonster(const MonsterRow& row) {
    return {row.wanderArea, row.attackArea, row.attackDistance};
}

}  // namespace

// The row is checked before the base is built, since row() later follows the pointer without a
// test.
AiMonster::AiMonster(Role& monster)
    : AiEntity(monster, areasOfMonster(monsterRowOf(monster)), monsterRowOf(monster).skillIds) {
    monster.speed = row().attributes["speed"];
}

const SkilldataRow* AiMonster::getAvailableAttackSkill() {
    return anyOneOf(getAvailableAttacks());
}

BTNodeCondition AiMonster::canCast() {
    // Test and cast draw separately, so the skill that is cast may be another than the one found
    // here.
    return bt::when([this] { return getAvailableAttackSkill() != nullptr; });
}

BTNode AiMonster::cast() {
    return engine::make<BTAttack>(blackboard, [this] { return getAvailableAttackSkill(); });
}

}  // namespace game

/*
 * Hands out the buffs in the running skill's row. For the SKILL kind the caster gets his own and a
 * cure also serves the stored targets; for other kinds, caster and victim are served separately,
 * each against his own count. The counts last until reset.
 */
#include "src/world/role/skills/SkillTrigger.h"

#include "src/world/role/Role.h"

namespace game {

void SkillTrigger::check(SKILL_TRIGGER_TARGET kind, Entity* victim) {
    const SkilldataRow* skill = mRole.skillData.skill;
    if (skill == nullptr) return;
    if (kind == SKILL_TRIGGER_TARGET::SKILL) {
        if (skill->skillBehaveType == SkilldataRow::SkillBehaveTypeIs::cure) cure(*skill);
        return addBuffWithPassive(mRole, skill->useSelfBuff);
    }

    const int limit = skill->takeEffectNumber;
    // takeCount must be asked last, because asking already uses up a share. A hit with no buffs to
    // give, or on someone not meant, costs nothing.
    if (!skill->hitSelfBuff.empty() && takeCount(mRole, limit)) {
        addBuffWithPassive(mRole, skill->hitSelfBuff);
    }
    if (!skill->hitTriggerBuff.empty() && isPassiveTriggerEntityValid(victim) &&
        isMeant(*victim, skill->hitTriggerType) && takeCount(*victim, limit)) {
        addBuffWithPassive(*victim, skill->hitTriggerBuff, mRole.entityId);
    }
}

// Blows pass through friends, so no hit would ever bring a cure to them.
void SkillTrigger::cure(const SkilldataRow& skill) {
    // Cures are not counted, so takeEffectNumber does not limit them.
    for (const std::string& targetId : mRole.dstEntityHitTable) {
        Entity* patient = mRole.stage().getEntity(targetId);
        if (isPassiveTriggerEntityValid(patient) && isMeant(*patient, skill.hitTriggerType)) {
            addBuffWithPassive(*patient, skill.hitTriggerBuff, mRole.entityId);
        }
    }
}

bool SkillTrigger::isMeant(const Entity& victim, int hitTriggerType) const {
    switch (hitTriggerType) {
        case 0: return false;
        case SkilldataRow::HitTriggerTypeIs::anyone: return true;
        case SkilldataRow::HitTriggerTypeIs::enemies: return isEnemyEntity(mRole, victim);
        default: return isFriendEntity(mRole, victim);
    }
}

bool SkillTrigger::takeCount(const Entity& receiver, int limit) {
    // With a limit of 2 the counts 0 and 1 pass and the third call finds 2. A limit of zero or
    // less lets everything through uncounted.
    return limit <= 0 || mCounts[receiver.entityId]++ < limit;
}

bool isPassiveTriggerEntityValid(const Entity* entity) {
    // A null pointer fails the cast and gives false, so callers may dereference after a true.
    return dynamic_cast<const Role*>(entity) != nullptr && !entity->isDead();
}

void addBuffWithPassive(Entity& receiver, const std::vector<int>& buffIds,
                        const std::string& giverId) {
    if (buffIds.empty() || receiver.isDead()) return;
    std::vector<BuffToAdd> buffs;
    for (const int buffId : buffIds) buffs.push_back({.buffId = buffId, .createEntityId = giverId});
    receiver.buffInfoInstance.addBuffs(buffs);
}

void removeBuffWithPassive(Entity& receiver, const std::vector<int>& buffIds) {
    if (!buffIds.empty() && !receiver.isDead()) receiver.buffInfoInstance.removeBuffs(buffIds);
}

}  // namespace game

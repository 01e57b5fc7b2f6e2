#pragma once

#include <map>
#include <string>
#include <vector>

#include "src/world/entity/Entity.h"

namespace game {

class Actor;

/// Gives the buffs that the running skill's row names: to the caster when it starts, to caster and
/// victim when it hits, each no more often than the row allows. A cure gives those of a hit to its
/// targets when it starts.
class SkillTrigger {
public:
    explicit SkillTrigger(Actor& role) : mRole(role) {}

    void check(SKILL_TRIGGER_TARGET kind, Entity* victim = nullptr);
    /// Nobody has had any yet.
    void reset() { mCounts.clear(); }

private:
    void cure(const SkilldataRow& skill);
    bool isMeant(const Entity& victim, int hitTriggerType) const;
    /// Counts one more for the receiver, unless he has had his share.
    bool takeCount(const Entity& receiver, int limit);

    Actor& mRole;
    std::map<std::string, int> mCounts;
};

/// Whether it is a living role, to which a skill or a passive skill may give buffs.
bool isPassiveTriggerEntityValid(const Entity* entity);
/// Both do nothing to the dead.
void addBuffWithPassive(Entity& receiver, const std::vector<int>& buffIds,
                        const std::string& giverId = "");
void removeBuffWithPassive(Entity& receiver, const std::vector<int>& buffIds);

}  // namespace game

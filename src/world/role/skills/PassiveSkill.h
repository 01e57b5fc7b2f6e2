#pragma once

#include <string>
#include <vector>

#include "src/world/entity/Entity.h"

namespace game {

class Role;

/// The passive skills that wait for something to happen, and then give buffs or act. Those that
/// always hold are in the attributes, and those that save a dying player are the server's.
class PassiveSkill {
public:
    explicit PassiveSkill(Role& role) : mRole(role) {}

    /// One that it has already is not added again.
    void add(const std::string& passiveId);
    /// This has happened; `other` is the other party of a hit.
    void check(PASSIVE_SKILL_TYPE type, Entity* other = nullptr);
    void update(double seconds);

private:
    struct Passive {
        const PassiveSkillDataRow* row;
        double cooldown = 0;
        /// One that waits for hit points keeps its buffs on until its condition fails.
        bool isTakeEffect = false;
    };
    using Parameters = std::vector<std::string>;

    bool isConditionValid(const PassiveSkillDataRow& row) const;
    void takeEffect(const PassiveSkillDataRow& row, Entity* other);
    void letLoose(const std::string& autoId);
    void actionCreateFlyprop(const Parameters& autoIds);
    void actionRangeAttack(const Parameters& parameters);
    void actionCreateCloned(const Parameters& parameters);

    Role& mRole;
    std::vector<Passive> mPassives;
};

}  // namespace game

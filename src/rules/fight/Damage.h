#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/Random.h"
#include "src/rules/fight/FinalAttributeMap.h"
#include "src/rules/fight/OriginAttributeSet.h"

namespace game {

// What one hit does. The client works this out for every hit and tells the server.

enum HurtBehaviorType {
    /// The projectile's owner is gone.
    HURT_BEHAVIOR_TYPE_NONE = 0,
    HURT_BEHAVIOR_TYPE_PHYSICALE = 1,
    HURT_BEHAVIOR_TYPE_MAGIC = 2,
    HURT_BEHAVIOR_TYPE_CRIT = 3,
    HURT_BEHAVIOR_TYPE_ELUSION = 4,
    HURT_BEHAVIOR_TYPE_NOT_BREAK_DEFENCE = 5,
};
enum SkillHurtType { SKILL_HURT_TYPE_PHYSICALE = 1, SKILL_HURT_TYPE_MAGIC = 2 };

/// What strikes: from the row of the skill or of the projectile, and from the skill's level.
struct Blow {
    int hurt_type = SKILL_HURT_TYPE_PHYSICALE;
    double hurt_number = 0;
    /// Stays 1 for a projectile.
    double levelHurtRatio = 1;
    /// For a projectile that of its owner's running skill, 1 when there is none.
    double fixed_hurt = 1;
};

/// Who strikes: for a projectile its owner.
struct Attacker {
    const FinalAttributeMap& attribute;
    int level = 1;
    /// Only barriers have one: 0 deals their attack, any other that many percent of the target's
    /// greatest hit points. They never miss.
    std::optional<int> barrierDamageType{};
};

/// As it is made, it is the outcome of a projectile without an owner.
struct HurtOutcome {
    HurtBehaviorType type = HURT_BEHAVIOR_TYPE_NONE;
    std::int64_t hurt = 0;
    std::int64_t suckBlood = 0;

    bool operator==(const HurtOutcome&) const = default;
};

/// The formula of all fights. A hit draws four times: whether it lands, whether it is critical, to
/// which side it strays and how far. A dodged one draws once, a barrier's never.
HurtOutcome attack1(const Blow& blow, const Attacker& attacker, const FinalAttributeMap& target,
                    engine::Random& random);

/// What only the second formula asks for.
struct AttackExtras {
    /// The attacker's, buffs included.
    AttributePair suckBlood{};
    /// The share of its maker's damage that a clone deals.
    double hurtRatio = 1;
    /// The target's race, one of `MonsterRow::PhyleIs`; 0 for none.
    int phyle = 0;
};

/// A second formula, with ratings read as percent chances, races and stolen life. No fight uses it.
HurtOutcome attack(const Blow& blow, const Attacker& attacker, const FinalAttributeMap& target,
                   const AttackExtras& extras, engine::Random& random);

}  // namespace game

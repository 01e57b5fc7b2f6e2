#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

namespace game {

/// The key of an attribute. Those that the code speaks of have a name, which is also their `key`
/// in the attribute table; whatever else the designers put there is numbered from `firstUnnamed`.
// clang-format off
enum class Attr : std::uint8_t {
    hp, maxHp, hpRecovery,
    physicalAttack, magicAttack, physicalAbsorb, magicAbsorb,
    hitTarget, elusion, crit, toughness, fatal,
    speed, cooldown, cutBoneHurtRate,
    suckBlood, allAttack, allAbsorb, armorBreak, physicalImmunity, magicImmunity, critHarm, hurtRatio,
    humanDamage, godDamage, bogyDamage, ghostDamage,
    unbeatable, vertigo, durance, silent, immobility, endure,
    physicalFullImmunity, magicFullImmunity,
    vertigoImmunity, immobilityImmunity, silentImmunity, speedImmunity,
    energy, maxEnergy, energyRecovery,
    rage, maxRage, rageRecovery,
    sowrdkee, maxSowrdkee, sowrdkeeRecovery,
    glamour, maxGlamour, glamourRecovery,
    bwh, strength, agility, brains,
    firstUnnamed,
};
// clang-format on

/// How many keys there may be, named or not.
constexpr std::size_t MostAttributes = 128;

/// Monsters, barriers and projectiles have `NO_PROFESSION`.
enum Profession {
    NO_PROFESSION = 0,
    ROLE_PROFESSION_KNIFE = 1,
    ROLE_PROFESSION_SWORD = 2,
    ROLE_PROFESSION_DANCER = 3,
};

/// What a profession pays its skills with.
struct EnergyKeys {
    Attr current;
    Attr max;
    Attr recovery;
};

constexpr std::optional<EnergyKeys> energyKeysOf(int profession) {
    switch (profession) {
        case ROLE_PROFESSION_KNIFE:
            return EnergyKeys{Attr::rage, Attr::maxRage, Attr::rageRecovery};
        case ROLE_PROFESSION_SWORD:
            return EnergyKeys{Attr::sowrdkee, Attr::maxSowrdkee, Attr::sowrdkeeRecovery};
        case ROLE_PROFESSION_DANCER:
            return EnergyKeys{Attr::glamour, Attr::maxGlamour, Attr::glamourRecovery};
        default: return std::nullopt;
    }
}

}  // namespace game

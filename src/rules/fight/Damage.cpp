/*
 * Turns the attributes of two fighters and the data of a blow into a kind of hurt and whole
 * amounts. Both formulas let a barrier strike first and without any draw, then test for a dodge,
 * take defence from attack, and add the critical part and the random spread. They return as soon
 * as the outcome is settled, so the number of draws depends on the path taken. Nothing is stored
 * between calls: the random source is the one thing that changes, and reordering its draws changes
 * the results that a given sequence leads to.
 */
#include "src/rules/fight/Damage.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/data/Value.h"

namespace game {

namespace {

// A share of 1, while the two limits below are percents; `attack1` multiplies it by 100 before it
// meets them.
constexpr double BestHitChance = 0.98;
constexpr double WorstHitPercent = 50;
constexpr double MostCritPercent = 50;
constexpr double CritFactor = 1.5;
constexpr int MostSpreadPerMille = 50;

/// The attributes by which one type of hurt goes.
struct HurtKeys {
    HurtBehaviorType type;
    Attr attack;
    Attr absorb;
    Attr immunity;
};

HurtKeys hurtKeysOf(const Blow& blow) {
    if (blow.hurt_type == SKILL_HURT_TYPE_PHYSICALE) {
        return {HURT_BEHAVIOR_TYPE_PHYSICALE, Attr::physicalAttack, Attr::physicalAbsorb,
                Attr::physicalImmunity};
    }
    engine::check(blow.hurt_type == SKILL_HURT_TYPE_MAGIC, "未知的技能类型(物攻,魔攻)");
    return {HURT_BEHAVIOR_TYPE_MAGIC, Attr::magicAttack, Attr::magicAbsorb, Attr::magicImmunity};
}

// Rounds towards minus infinity, so -0.5 becomes -1. The clamp comes first because casting a
// double that does not fit into the integer is undefined.
std::int64_t roundedDown(double hurt) {
    constexpr double beyondAnyLife = 1e15;
    return static_cast<std::int64_t>(std::floor(std::clamp(hurt, -beyondAnyLife, beyondAnyLife)));
}

double drawPercent(engine::Random& random) {
    return static_cast<double>(random.whole(0, 100));
}

/// From 0 towards 1: the higher the level, the more rating it takes to get there.
double shareOfRating(double lead, double levelTerm) {
    return lead > 0 ? lead / (lead + levelTerm) : 0;
}

void logDraw(const char* what, double chance, double drawn) {
    if (!engine::log::isDebug()) return;
    engine::log::debug(std::string(what) + " " + engine::numberText(chance) + " " +
                       engine::numberText(drawn));
}

// As a share, an attack of 5 against 2000 greatest hit points deals 5 * 2000 / 100 = 100. The
// target's absorb and immunity play no part.
HurtOutcome hitOfBarrier(const Attacker& barrier, const FinalAttributeMap& target) {
    const double attack = barrier.attribute[Attr::physicalAttack];
    const bool isShare = barrier.barrierDamageType != 0;
    return {HURT_BEHAVIOR_TYPE_PHYSICALE,
            roundedDown(isShare ? attack * target[Attr::maxHp] / 100 : attack)};
}

// The order of the array is the meaning of `phyle`: 1 picks the first entry, and numbers outside
// the array give no bonus.
double bonusAgainstRace(const FinalAttributeMap& attacker, int phyle) {
    constexpr std::array races = {Attr::humanDamage, Attr::godDamage, Attr::bogyDamage,
                                  Attr::ghostDamage};
    return phyle >= 1 && phyle <= std::ssize(races) ? attacker[races[phyle - 1]] : 0;
}

}  // namespace

HurtOutcome attack1(const Blow& blow, const Attacker& attacker, const FinalAttributeMap& target,
                    engine::Random& random) {
    if (engine::log::isDebug()) {
        engine::log::debug("技能伤害系数。。。。HurtRatio " +
                           engine::numberText(blow.levelHurtRatio));
    }
    // Asks whether there is a type, not whether it is other than 0, so a barrier of type 0 also
    // ends here.
    if (attacker.barrierDamageType) return hitOfBarrier(attacker, target);
    const FinalAttributeMap& own = attacker.attribute;
    // Level 10 gives 5500. Negative levels count as 0, which keeps the term at 5000 or more and
    // the divisions by it away from zero.
    const double levelTerm = std::max(attacker.level, 0) * 50.0 + 5000;

    const double dodging = shareOfRating(target[Attr::elusion] - own[Attr::hitTarget], levelTerm);
    // A dodging share of 0.2 leaves (0.98 - 0.2) * 100 = 78 percent; a share of 0.6 would leave 38
    // and is raised to 50.
    const double hitPercent = std::max((BestHitChance - dodging) * 100, WorstHitPercent);
    const double hitDraw = drawPercent(random);
    logDraw("闪避.....000", hitPercent, hitDraw);
    if (hitPercent < hitDraw) return {HURT_BEHAVIOR_TYPE_ELUSION};

    const HurtKeys keys = hurtKeysOf(blow);
    HurtBehaviorType type = keys.type;
    const double factor = blow.hurt_number * blow.levelHurtRatio;
    // The difference is held at 1 or more, so the sign of the hurt is that of the factor. A factor
    // of 0 passes the next test and leaves just the fixed hurt.
    double hurt = std::max(own[keys.attack] - target[keys.absorb], 1.0) * factor;
    if (hurt < 0) return {HURT_BEHAVIOR_TYPE_NOT_BREAK_DEFENCE};

    const double keenness = shareOfRating(own[Attr::crit] - target[Attr::toughness], levelTerm);
    const double critPercent = std::min(keenness * 100, MostCritPercent);
    const double critDraw = drawPercent(random);
    logDraw("暴击概率...", critPercent, critDraw);
    if (critDraw <= critPercent) {
        // At level 10 a `fatal` of 1100 adds 1100 / 5500 = 0.2, so the hurt is multiplied by 1.7.
        // It is not capped as the chance is.
        hurt *= CritFactor + own[Attr::fatal] / levelTerm;
        type = HURT_BEHAVIOR_TYPE_CRIT;
    }

    const double side = drawPercent(random) > 50 ? 1 : -1;
    const auto spread = static_cast<double>(random.whole(0, MostSpreadPerMille));
    // The fixed hurt is neither raised by a critical hit nor spread: 1000 with 20 fixed, a spread
    // of 30 and side -1 comes to 1000 + 20 - 30 = 990.
    return {type, roundedDown(hurt + blow.fixed_hurt + hurt * spread / 1000 * side)};
}

HurtOutcome attack(const Blow& blow, const Attacker& attacker, const FinalAttributeMap& target,
                   const AttackExtras& extras, engine::Random& random) {
    if (attacker.barrierDamageType) return hitOfBarrier(attacker, target);
    const FinalAttributeMap& own = attacker.attribute;
    // Here `elusion` is itself the percent, with no level term and no limits.
    if (drawPercent(random) < target[Attr::elusion]) return {HURT_BEHAVIOR_TYPE_ELUSION};

    const HurtKeys keys = hurtKeysOf(blow);
    const double strength = own[Attr::allAttack] + own[keys.attack];
    // Armour break can use up the defence but not push it below 0, so it never adds to the
    // strength.
    const double defence =
        std::max(target[Attr::allAbsorb] + target[keys.absorb] - own[Attr::armorBreak], 0.0);
    const double factor =
        blow.hurt_number * blow.levelHurtRatio * (1 - target[keys.immunity] / 100);
    // Strength 300, defence 100 and factor 1.5 give 200 * 1.5 + 1 = 301. Strength below defence
    // makes this negative under a positive factor.
    const double base = (strength - defence) * factor + 1;
    if (base < 0) return {HURT_BEHAVIOR_TYPE_NOT_BREAK_DEFENCE};

    // Worked from the base alone, before critical, race and spread: a base of 301 with 10 percent
    // and 5 flat steals 30.1 + 5, rounded down to 35. Negative parts count as 0.
    const double stolen =
        base * extras.hurtRatio * std::max(extras.suckBlood.percent.value_or(0), 0.0) / 100 +
        std::max(extras.suckBlood.flat, 0.0);
    const bool isCrit = drawPercent(random) < own[Attr::crit];
    const double critExtra = isCrit ? base * (0.5 + own[Attr::critHarm] / 100) : 0;
    const double raceExtra = base * bonusAgainstRace(own, extras.phyle) / 100;

    // Critical and race parts are both taken from the base and added, so they do not multiply each
    // other. An own `hurtRatio` of 20 means times 1.2; one below -100 counts as -100 and leaves no
    // hurt.
    const double hurt = (base + critExtra + raceExtra) * (0.9 + 0.2 * random.real()) *
                        extras.hurtRatio * std::max(100 + own[Attr::hurtRatio], 0.0) / 100;
    // Hurt that would round down to 0 is reported as not getting through, and the life worked out
    // above is then not handed over.
    if (hurt < 1) return {HURT_BEHAVIOR_TYPE_NOT_BREAK_DEFENCE};
    return {isCrit ? HURT_BEHAVIOR_TYPE_CRIT : keys.type, roundedDown(hurt), roundedDown(stolen)};
}

}  // namespace game

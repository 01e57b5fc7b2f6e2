/*
 * Checks the two damage formulas, attack1 and attack, against numbers worked out by hand. Since
 * attack1 draws at random, the tests look for a seed whose first draws fall into the wanted ranges
 * and hand that generator to the formula. This ties them to the number, order and range of the
 * draws in attack1: hit, critical, side, then spread. No table is read here, so plain TEST is
 * enough.
 */
#include "src/rules/fight/Damage.h"
#include "tests/rules/fight/SmallTables.h"

namespace game {

namespace {

/// What the next hit shall draw; what is left out may be anything.
struct Draws {
    // The hit chance does not fall below 50 in these tests, so a draw up to 50 lands whatever the
    // elusion.
    std::pair<int, int> hit{0, 50};
    // The critical chance stops at 50, so a draw from 51 on is an ordinary hit.
    std::pair<int, int> crit{51, 100};
    // Above 50 the spread is added, otherwise it is taken away.
    std::pair<int, int> side{0, 100};
    // Counted in tenths of a percent: 20 means 2 percent.
    std::pair<int, int> spread{0, 50};
};

engine::Random drawing(const Draws& draws) {
    engine::Random random;
    // There is no upper end: a range that can't be drawn, such as a hit of 101, would keep this
    // loop running for good.
    for (std::uint64_t seed = 1;; ++seed) {
        random.seed(seed);
        const auto next = [&](int most, std::pair<int, int> wanted) {
            const std::int64_t drawn = random.whole(0, most);
            return drawn >= wanted.first && drawn <= wanted.second;
        };
        if (next(100, draws.hit) && next(100, draws.crit) && next(100, draws.side) &&
            next(50, draws.spread)) {
            // The trial has used up the draws, so the generator is set back to let the formula
            // receive the same four.
            random.seed(seed);
            return random;
        }
    }
}

HurtOutcome hitOf(const Blow& blow, const FinalAttributeMap& attacker,
                  const FinalAttributeMap& target, const Draws& draws) {
    engine::Random random = drawing(draws);
    return attack1(blow, {attacker, 10}, target, random);
}

constexpr Blow Cut{.hurt_number = 1.5};

}  // namespace

TEST(DamageTest, AHitIsAttackLessDefenceTimesItsFactorsAndStraysALittle) {
    const FinalAttributeMap hero{{Attr::physicalAttack, 300}, {Attr::magicAttack, 90}};
    const FinalAttributeMap wolf{{Attr::physicalAbsorb, 100}, {Attr::magicAbsorb, 500}};
    // (300 - 100) x 1.5 + 1 = 301, and 2 percent more is 307.02. With the side at 50 it is 2
    // percent less, 294.98, which is rounded to 295.
    EXPECT_EQ(hitOf(Cut, hero, wolf, {.side = {51, 51}, .spread = {20, 20}}),
              (HurtOutcome{HURT_BEHAVIOR_TYPE_PHYSICALE, 307}));
    EXPECT_EQ(hitOf(Cut, hero, wolf, {.side = {50, 50}, .spread = {20, 20}}).hurt, 295);

    const Draws even{.spread = {0, 0}};
    // 200 x 1.5 x 2 + 40 = 640; the last number of the blow is added after the factors.
    EXPECT_EQ(hitOf({SKILL_HURT_TYPE_PHYSICALE, 1.5, 2, 40}, hero, wolf, even).hurt, 640);
    // 90 - 500 is below zero and counts as 1, so 1 x 3 + 1 = 4 is still dealt.
    EXPECT_EQ(hitOf({SKILL_HURT_TYPE_MAGIC, 3}, hero, wolf, even),
              (HurtOutcome{HURT_BEHAVIOR_TYPE_MAGIC, 4}));
    // Here the result itself is negative, 200 x -1 + 1 = -199, and that makes the blow fail to
    // break the defence.
    EXPECT_EQ(hitOf({.hurt_number = -1}, hero, wolf, even).type,
              HURT_BEHAVIOR_TYPE_NOT_BREAK_DEFENCE);
    EXPECT_EQ(errorOf([&] { hitOf({.hurt_type = 3}, hero, wolf, even); }),
              "未知的技能类型(物攻,魔攻)");
}

TEST(DamageTest, DodgingBeginsAboveTheHitChance) {
    // From elusion to the highest draw that still hits, with hitTarget at 230. The chance stays at
    // 98 for an elusion of 0 as well as 230, and even a billion can't press it below 50.
    const std::map<double, int> lastThatLands = {{0, 98}, {230, 98}, {461, 93}, {1e9, 50}};
    for (const auto& [elusion, last] : lastThatLands) {
        const auto typeAt = [&, dodging = elusion](int drawn) {
            return hitOf(Cut, {{Attr::hitTarget, 230}}, {{Attr::elusion, dodging}},
                         {.hit = {drawn, drawn}})
                .type;
        };
        EXPECT_EQ(typeAt(last), HURT_BEHAVIOR_TYPE_PHYSICALE) << elusion;
        EXPECT_EQ(typeAt(last + 1), HURT_BEHAVIOR_TYPE_ELUSION) << elusion;
    }
}

TEST(DamageTest, ACriticalHitNeedsADrawWithinItsChance) {
    const FinalAttributeMap wolf{{Attr::physicalAbsorb, 100}, {Attr::toughness, 100}};
    // From crit to the highest draw that is critical. A draw equal to the chance counts, so even a
    // crit of 0 succeeds on a draw of 0.
    const std::map<double, int> lastThatIsCritical = {{0, 0}, {300, 3}, {1e9, 50}};
    for (const auto& [crit, last] : lastThatIsCritical) {
        const FinalAttributeMap hero{
            {Attr::physicalAttack, 300}, {Attr::crit, crit}, {Attr::fatal, 550}};
        const auto at = [&](int drawn) {
            return hitOf(Cut, hero, wolf,
                         {.crit = {drawn, drawn}, .side = {51, 100}, .spread = {20, 20}});
        };
        EXPECT_EQ(at(last), (HurtOutcome{HURT_BEHAVIOR_TYPE_CRIT, 490})) << crit;
        EXPECT_EQ(at(last + 1).hurt, 307) << crit;
    }
}

TEST(DamageTest, ABarrierDealsItsAttackOrThatManyPercentWithoutADraw) {
    const FinalAttributeMap trap{{Attr::physicalAttack, 10}};
    const FinalAttributeMap hero{
        {Attr::maxHp, 2000}, {Attr::elusion, 1e9}, {Attr::physicalAbsorb, 50}};
    engine::Random random;
    // A copy made before the calls: if both generators give the same next number, neither call has
    // drawn.
    engine::Random untouched = random;
    // Neither the huge elusion nor the absorb of 50 has a say; the attack of 10 arrives as it is.
    EXPECT_EQ(attack1({}, {trap, 1, 0}, hero, random).hurt, 10);
    // With 1 as the last number the 10 is read as percent of the target's maxHp: 2000 x 10% = 200.
    EXPECT_EQ(attack1({}, {trap, 1, 1}, hero, random).hurt, 200);
    EXPECT_EQ(random.real(), untouched.real());
}

TEST(DamageTest, TheSecondFormulaKnowsRacesImmunityAndStolenLife) {
    const FinalAttributeMap hero{{Attr::allAttack, 100}, {Attr::physicalAttack, 199},
                                 {Attr::armorBreak, 50}, {Attr::crit, 101},
                                 {Attr::critHarm, 50},   {Attr::ghostDamage, 100},
                                 {Attr::hurtRatio, 100}};
    const FinalAttributeMap ghost{{Attr::physicalAbsorb, 150}, {Attr::physicalImmunity, 50}};
    engine::Random random;
    random.seed(1);
    // The base is (299 - 100) x 2 x 0.5 + 1 = 200; as much again for the critical hit and for the
    // race.
    const HurtOutcome hit = attack({.hurt_number = 2}, {hero}, ghost,
                                   {.suckBlood = {3, 10}, .hurtRatio = 0.5, .phyle = 4}, random);
    EXPECT_EQ(hit.type, HURT_BEHAVIOR_TYPE_CRIT);
    // The seed is fixed, but the spread is not chosen as it is for attack1, so a tenth either way
    // is allowed.
    EXPECT_NEAR(static_cast<double>(hit.hurt), 600, 60);
    EXPECT_EQ(hit.suckBlood, 13);
    EXPECT_EQ(attack(Cut, {hero}, {{Attr::elusion, 101}}, {}, random).type,
              HURT_BEHAVIOR_TYPE_ELUSION);
    // 299 against 999 - 50 = 949 is negative. Unlike in attack1, the difference is not lifted to
    // 1, so the defence holds.
    EXPECT_EQ(attack(Cut, {hero}, {{Attr::allAbsorb, 999}}, {}, random).type,
              HURT_BEHAVIOR_TYPE_NOT_BREAK_DEFENCE);
}

}  // namespace game

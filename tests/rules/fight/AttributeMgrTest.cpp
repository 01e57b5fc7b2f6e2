/*
 * Checks how a set of attributes, kept as flat and percent parts, becomes the final numbers of an
 * entity. Two tests work on OriginAttributeSet alone; the others pass such a set to AttributeMgr,
 * which builds a FinalAttributeMap from it, and one test then updates that map under changing
 * buffs. The expected numbers follow from the rows of the fixture, so a row changed there can
 * break a test here.
 */
#include "tests/rules/fight/SmallTables.h"

namespace game {

using AttributeMgrTest = SmallTables;

TEST_F(AttributeMgrTest, APercentPartIsAShareOfTheFlatOneButRecoveryOfTheGreatestEnergy) {
    const OriginAttributeSet set{.numbers = {{Attr::physicalAttack, {200, 50}},
                                             {Attr::speed, {200, -100}},
                                             {Attr::maxHp, {200}},
                                             {Attr::maxRage, {100, 10}},
                                             {Attr::maxEnergy, {20, 0}},
                                             {Attr::rageRecovery, {3, 5}},
                                             {Attr::energyRecovery, {1, 0}}}};
    EXPECT_EQ(set.getValueWithOrginAttribute(Attr::physicalAttack), 300);
    EXPECT_EQ(set.getValueWithOrginAttribute(Attr::speed), 0);
    EXPECT_EQ(set.getValueWithOrginAttribute(Attr::maxHp), 200);
    // The greatest energy is added to the greatest rage before the percent part applies: (100 +
    // 20) x 1.1 = 132.
    EXPECT_EQ(set.getValueWithOrginAttribute(Attr::maxRage), 132);
    // Energy recovery joins the flat part, and the percent is taken of the 132 above rather than
    // of the flat 3: 3 + 1 + 5% of 132 = 10.6.
    EXPECT_DOUBLE_EQ(*set.getValueWithOrginAttribute(Attr::rageRecovery), 10.6);
    EXPECT_EQ(set.getValueWithOrginAttribute(Attr::crit), std::nullopt);
}

TEST_F(AttributeMgrTest, ASumKeepsPartsApartAndAbsentOnesAbsent) {
    const OriginAttributeSet one{{{Attr::crit, {5}}, {Attr::speed, {100, 10}}},
                                 {{Attr::vertigo, true}, {Attr::silent, false}}};
    const OriginAttributeSet other{{{Attr::crit, {2}}, {Attr::speed, {0, -30}}},
                                   {{Attr::vertigo, false}}};
    // Like is added to like: the percents of speed give 10 - 30 = -20. A flag that is true on one
    // side and false on the other comes out true.
    const OriginAttributeSet sum{{{Attr::crit, {7}}, {Attr::speed, {100, -20}}},
                                 {{Attr::vertigo, true}, {Attr::silent, false}}};
    EXPECT_EQ(one + other, sum);
    // Neither side has a percent part for crit, and the sum may not invent one: a part that is
    // missing is not equal to a part of 0.
    EXPECT_NE((one + other).pair(Attr::crit), (AttributePair{7, 0}));
    EXPECT_EQ(sum.getNewOrginAttributeByRatio(0.5).pair(Attr::speed), (AttributePair{50, -10}));
}

TEST_F(AttributeMgrTest, ANewMapHoldsTheKeysOfItsProfessionAndBeginsFull) {
    const auto& rules = the<AttributeMgr>();
    const OriginAttributeSet given{.numbers = {{Attr::maxHp, {400, 50}}, {Attr::hitTarget, {500}}}};
    const OriginAttributeSet origin = rules.getEntityWholeOrginAttribute(1, given);

    const FinalAttributeMap knife = rules.getEntityWholeAttribute(1, origin);
    // Hit points are not in the given set. Their row names maxHp as its initRelation, so they
    // start at 400 x 1.5 = 600.
    EXPECT_EQ(knife[Attr::hp], 600);
    // The max column of the row cuts the given 500 down to 90.
    EXPECT_EQ(knife[Attr::hitTarget], 90);
    EXPECT_TRUE(knife.has(Attr::rage) && knife.has(Attr::vertigo));
    EXPECT_TRUE(knife.has(*rules.getKey("luck"))) << "a key that only the designers know";
    EXPECT_FALSE(knife.has(*rules.getKey("charm"))) << "it has no flat row";
    EXPECT_FALSE(knife.has(Attr::maxEnergy)) << "hidden";

    // The row of maxRage names profession 1, so profession 2 does not get the key from the same
    // origin set.
    EXPECT_FALSE(rules.getEntityWholeAttribute(2, origin).has(Attr::maxRage));
    EXPECT_FALSE(rules.getEntityWholeOrginAttribute(NO_PROFESSION, given).has(Attr::maxEnergy));
    // With false as the last argument the map leaves out hp and rage, the two rows marked
    // isDynamic.
    const FinalAttributeMap sheet = rules.getEntityWholeAttribute(1, origin, {}, false);
    EXPECT_FALSE(sheet.has(Attr::hp) || sheet.has(Attr::rage));
    EXPECT_EQ(errorOf([&] { rules.getEntityWholeOrginAttribute(1, {}); }),
              "AttributeMgr:getEntityWholeOrginAttribute orginAttribute为nil");
}

TEST_F(AttributeMgrTest, AnUpdateTellsOnlyChangesThatCanBeSeenAndKeepsHitPointsWithinBounds) {
    const auto& rules = the<AttributeMgr>();
    const OriginAttributeSet origin = rules.getEntityWholeOrginAttribute(
        1,
        {.numbers = {{Attr::maxHp, {400}}, {Attr::physicalAttack, {500}}, {Attr::speed, {200}}}});
    FinalAttributeMap map = rules.getEntityWholeAttribute(1, origin);
    map.set(Attr::hp, 300);
    // The buffs passed in are the whole of what is active and not an addition to the last call, so
    // an empty set undoes the buffs before it.
    const auto update = [&](const OriginAttributeSet& buff) {
        return rules.updateAttribute(map, 1, origin, buff);
    };
    // Brings the map to its state without buffs first; what this call reports is dropped, so the
    // expectations below see only later changes.
    update({});

    // The attack falls to 500 x 0.9 = 450 in the map, yet the returned list stays empty: it names
    // only some of the changed keys.
    EXPECT_EQ(update({.numbers = {{Attr::physicalAttack, {0, -10}}}}), std::vector<Attr>{});
    EXPECT_EQ(map[Attr::physicalAttack], 450);
    EXPECT_EQ(map[Attr::hp], 300);
    EXPECT_EQ(update({.flags = {{Attr::vertigo, true}}}), std::vector{Attr::vertigo});
    // The end of a state is reported just as its beginning is.
    EXPECT_EQ(update({}), std::vector{Attr::vertigo});
    EXPECT_EQ(update({.numbers = {{Attr::speed, {1}}}}), std::vector{Attr::speed});

    // 400 - 1000 would be -600, but the min column of maxHp holds it at 1, and hp is then cut to
    // its new upper bound.
    update({.numbers = {{Attr::maxHp, {-1000}}}});
    EXPECT_EQ(map[Attr::maxHp], 1);
    EXPECT_EQ(map[Attr::hp], 1) << "a curse on the greatest hit points does not kill";
}

TEST_F(AttributeMgrTest, OneAttributeRaisesOthersFirstForAllThenByProfession) {
    // This row has to be written before the first call of the<AttributeMgr>() below.
    rows("TB_role_baseUp", "1\n    playerType: 1\n    key: strength\n    physicalAttack: 2\n");
    const OriginAttributeSet origin{
        .numbers = {{Attr::bwh, {10}}, {Attr::strength, {5}}, {Attr::physicalAttack, {100, 50}}}};
    const FinalAttributeMap knife = the<AttributeMgr>().getEntityWholeAttribute(1, origin);
    EXPECT_EQ(knife[Attr::strength], 15);
    // The order matters: bwh first lifts strength to 5 + 10 = 15, then strength gives 15 x 2 = 30
    // flat attack, and the 50 percent applies last, which makes 195.
    EXPECT_EQ(knife[Attr::physicalAttack], (100 + 30) * 1.5);
    EXPECT_EQ(the<AttributeMgr>().getEntityWholeAttribute(2, origin)[Attr::physicalAttack], 150);
}

}  // namespace game

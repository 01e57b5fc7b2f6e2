/*
 * Checks what happens to a table of buffs when buffs are added, added again, pushed out or
 * refused. The tests add through BuffMgr, age an entry by writing its times directly, and read the
 * result back as held ids, entry fields or summed attributes. A BuffTable keeps one entry for each
 * group, while the final attribute map beside it tells which immunities are in force; the tests
 * fill that map by hand.
 */
#include "src/rules/fight/BuffMgr.h"
#include "tests/rules/fight/SmallTables.h"

namespace game {

namespace {

class BuffMgrTest : public SmallTables {
protected:
    // The values are the buff_id numbers of the table below, so the order here must follow its
    // rows.
    enum {
        Slow = 1,
        Crawl,
        Haste,
        Fury,
        Stun,
        Poison,
        Shield,
        Sure,
        Clear,
        LateRage,
        Tired,
        Leech
    };

    BuffMgrTest() {
        rows("TB_Buff", R"(
buff_id | group_id | buff_type | trigger_type | composition_type | max_superposition | duration | interval_time | start_time | buff_effect
1  | 1 | harmful | lasting  | restart | 1 | 5 |   |   | (2502, -50)
2  | 1 | harmful | lasting  | restart | 1 | 5 |   |   | (2502, -80), (6, -5)
3  | 3 | good    | lasting  | extend  | 3 | 5 |   |   | (2502, 30)
4  | 4 | good    | lasting  | stack   | 3 | 5 |   |   | (6, 10)
5  | 5 | harmful | lasting  | restart | 1 | 5 |   |   | (2701)
6  | 6 | harmful | repeated | stack   | 9 | 5 | 1 | 0 | (1, -2, percent), (6, -99)
7  | 7 | good    | lasting  | restart | 1 | 2 |   |   | (2601)
8  | 8 | good    | lasting  | restart | 1 | 2 |   |   | (2806)
9  | 9 | good    | lasting  | restart | 1 | 2 |   |   | (2803)
10 | 2 | good    | repeated | restart | 1 | 9 | 1 | 3 | (111, 5)
11 | 11 | harmful | lasting  | restart | 1 | 5 |   |   | (2502, 50), (6, -5), (2503, 2)
12 | 12 | harmful | repeated | restart | 1 | 5 | 1 |   | (1, 20)
)");
    }

    // The 7.5 seconds and the count of 2 matter only for a buff from the SERVER; otherwise the
    // duration comes from the row and the count grows by one.
    BuffsAdded add(int buffId, BUFF_FROM_TYPE from = BUFF_FROM_TYPE::NORMAL) {
        return the<BuffMgr>().addBuffs(map, profession, table, {{buffId, 7.5, 2}}, from);
    }
    // The table is keyed by group and not by buff id: LateRage is buff 10 but sits in group 2.
    BuffEntry& entry(int buffId) { return table.at(the<BuffMgr>().getGroupId(buffId)); }
    AttributePair added(Attr key) { return the<BuffMgr>().updateBuffAttribute(table).pair(key); }
    std::vector<int> held() const {
        std::vector<int> ids;
        for (const auto& [group, each] : table) ids.push_back(each.buffId);
        return ids;
    }

    FinalAttributeMap map;
    int profession = NO_PROFESSION;
    BuffTable table;
};

}  // namespace

TEST_F(BuffMgrTest, StacksGrowToTheirLimitAndEachAdditionRestartsTheTime) {
    for (const double attack : {10, 20, 30}) {
        EXPECT_TRUE(add(Fury).isUpdateAttribute);
        EXPECT_EQ(added(Attr::physicalAttack).flat, attack);
    }
    entry(Fury).curtDuration = 4;
    // At the limit of 3 nothing changes in the attributes, so no update is asked for, but the time
    // still starts again.
    EXPECT_FALSE(add(Fury).isUpdateAttribute);
    EXPECT_EQ(entry(Fury).count, 3);
    EXPECT_EQ(entry(Fury).curtDuration, 0);

    // The server's word replaces what is held rather than adding to it: the count goes from 3 down
    // to 2, and the attack from 30 to 20.
    add(Fury, BUFF_FROM_TYPE::SERVER);
    EXPECT_EQ(entry(Fury).duration, 7.5);
    EXPECT_EQ(added(Attr::physicalAttack).flat, 20);
}

TEST_F(BuffMgrTest, ExtendingAddsOneDurationToWhatIsLeftUpToItsLimit) {
    // Sets how long the buff has already run, adds it once more and returns the seconds that are
    // left.
    const auto leftAfterAddingAt = [this](double seconds) {
        entry(Haste).curtDuration = seconds;
        EXPECT_FALSE(add(Haste).isUpdateAttribute);
        return entry(Haste).duration - entry(Haste).curtDuration;
    };
    add(Haste);
    // 5 - 2 = 3 seconds were left, and 5 more make 8.
    EXPECT_EQ(leftAfterAddingAt(2), 8);
    // The duration is now 10 with 6 gone; 4 + 5 = 9. A whole span of 5 that has passed is then
    // taken off both numbers, which leaves 10 and 1.
    EXPECT_EQ(leftAfterAddingAt(6), 9);
    EXPECT_EQ(entry(Haste).curtDuration, 1);
    EXPECT_EQ(leftAfterAddingAt(1), 14);
    // The duration has reached 3 x 5 = 15 and grows no further, so 15 - 1 = 14 comes out twice.
    EXPECT_EQ(leftAfterAddingAt(1), 14);
}

TEST_F(BuffMgrTest, AGroupHoldsItsLatestBuffAndGoesOnlyByThatOnesId) {
    add(Slow, BUFF_FROM_TYPE::FRAMEEVENT);
    add(Haste, BUFF_FROM_TYPE::FRAMEEVENT);
    EXPECT_TRUE(add(Crawl).isUpdateAttribute);
    // Crawl has taken the place of Slow in group 1: -80 + 30 = -50, without the -50 of Slow.
    EXPECT_EQ(added(Attr::speed), (AttributePair{0, -50}));

    EXPECT_FALSE(BuffMgr::removeBuffs(table, {Slow}));
    // This takes Haste only. Crawl was added as a NORMAL buff, and the origin of Slow before it
    // does not pass on to it.
    EXPECT_TRUE(BuffMgr::removeFrameEventBuffs(table));
    EXPECT_EQ(held(), std::vector<int>{Crawl});
    EXPECT_TRUE(BuffMgr::removeBuffs(table, {Crawl}));
    EXPECT_TRUE(table.empty());
}

TEST_F(BuffMgrTest, ARepeatingBuffKeepsItsBeatWhenItIsAddedAgain) {
    // A start_time of 0 asks for the first effect at once; the second addition below must not
    // trigger it again.
    EXPECT_EQ(add(Poison), (BuffsAdded{.isTriggerAtOnce = true}));
    entry(Poison).repeat->curtInterval = 0.4;
    EXPECT_EQ(add(Poison), BuffsAdded{});
    EXPECT_EQ(entry(Poison).repeat->curtInterval, 0.4);
    EXPECT_EQ(entry(Poison).count, 2);
    // The entry keeps the amount of a single stack although its count is 2.
    EXPECT_EQ(entry(Poison).dynamicEffects.at(Attr::hp).amount, -2);
    // A repeated buff gives nothing to the lasting sum, not even the -99 attack of its row.
    EXPECT_TRUE(the<BuffMgr>().updateBuffAttribute(table).empty());

    add(LateRage);
    EXPECT_EQ(held(), std::vector<int>{Poison}) << "a monster has no rage";
    profession = ROLE_PROFESSION_KNIFE;
    EXPECT_EQ(add(LateRage), BuffsAdded{});
    EXPECT_EQ(entry(LateRage).repeat->validTime, 3);
}

TEST_F(BuffMgrTest, InvulnerabilityShedsAndRefusesAllHarm) {
    for (const int buff : {Slow, Poison, Fury, Shield}) add(buff);
    // Shield comes last and drives out Slow and Poison, while the good Fury stays. The ids are
    // listed in the order of their groups.
    EXPECT_EQ(held(), (std::vector<int>{Fury, Shield}));
    map.set(Attr::unbeatable, 1);
    EXPECT_EQ(add(Stun), BuffsAdded{});
    add(Haste);
    EXPECT_EQ(held(), (std::vector<int>{Haste, Fury, Shield}));
}

TEST_F(BuffMgrTest, WhatAHarmfulBuffTakesMayBeWrittenWithoutAMinus) {
    add(Tired);
    // The row says 50 without a sign; a harmful buff turns it into -50, while an amount already
    // negative, such as the -5 below, stays as it is.
    EXPECT_EQ(added(Attr::speed).percent, -50);
    EXPECT_EQ(added(Attr::physicalAttack).flat, -5);
    EXPECT_EQ(added(Attr::cooldown).flat, 2) << "waiting longer is worse";
    add(Leech);
    EXPECT_EQ(entry(Leech).dynamicEffects.at(Attr::hp).amount, -20);
}

TEST_F(BuffMgrTest, AnImmunityTakesAwayAndKeepsOffOnlyWhatItIsAgainst) {
    for (const int buff : {Crawl, Haste, Stun, Sure, Clear}) add(buff);
    // Clear removes Stun as a whole. Crawl stays in the table because Sure is only against its
    // speed part, so the -80 is gone and the -5 attack is left.
    EXPECT_EQ(held(), (std::vector<int>{Crawl, Haste, Sure, Clear}));
    EXPECT_EQ(added(Attr::speed).percent, 30);
    EXPECT_EQ(added(Attr::physicalAttack).flat, -5);

    // What is kept off is read from this map and not from the buffs held: Clear is still in the
    // table, but with vertigoImmunity at 0 Stun gets in.
    map = {{Attr::speedImmunity, 1}, {Attr::vertigoImmunity, 0}};
    // Slow has no effect besides the speed that is blocked, so it is not held; Crawl, from the
    // same group, is gone afterwards too.
    add(Slow);
    add(Haste);
    add(Stun);
    EXPECT_EQ(held(), (std::vector<int>{Haste, Stun, Sure, Clear}));
}

TEST_F(BuffMgrTest, NoneIsAddedForANoughtAndAnUnknownBuffStopsTheCall) {
    EXPECT_EQ(add(0), BuffsAdded{});
    EXPECT_EQ(errorOf([this] { add(404); }), "BuffMgr:isAddBuffValid data为nil 404");
    EXPECT_TRUE(table.empty());
}

}  // namespace game

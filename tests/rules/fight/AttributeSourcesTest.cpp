/*
 * Checks how the attributes of players, monsters, barriers, projectiles and souls are gathered
 * from their table rows, and how FightingPower weighs the result into one number. The fixture
 * writes rows for each source of a player; the tests then ask AttributeSources for sums and
 * FightingPower for the worth of sets and pieces of equipment. The numbers in effects such as (6,
 * 300) are attributeId values of TB_attribute, here 300 of flat physicalAttack.
 */
#include "src/rules/fight/FightingPower.h"
#include "tests/rules/fight/SmallTables.h"

namespace game {

namespace {

using engine::Value;

/// Each source adds to the attack in a decimal place of its own.
class AttributeSourcesTest : public SmallTables {
protected:
    AttributeSourcesTest() {
        rows("TB_createRole", "1\n    armature: 7\n");
        rows("TB_armature", "7\n    speed: 320\n");
        rows("TB_player_lev", R"(
id | profession | lv | maxHp | physicalAttack | maxRage | speed
1  | 1          | 10 | 1000  | 1              | 100     | 5
)");
        rows("TB_equipment", R"(
id | profession | dress_location | attribute_1 | additive_attribute | skill_id_list
11 | 1          | weapon         | 6, 10       | (30, 8), (124, 50) |
12 | 0          | weapon         | 8, 3        | (999, 1), (8, 2)   |
13 | 2          | weapon         | 6, 900      |                    |
14 | 0          | belt           | 2, 5        |                    |
15 | 0          | weapon         | 6, 1        |                    | (5, 22)
)");
        // The rows stand out of level order, so a right answer can't come from reading them from
        // top to bottom.
        rows("TB_tpromote", R"(
id | hero_id | level | levelExp | addAttribute
3  | 1       | 3     | 48       | (6, 300)
1  | 1       | 1     | 14       | (6, 100)
2  | 1       | 2     | 30       | (6, 200), (124, 7)
)");
        // Only skills whose startCondition is always count towards a sheet; the 5000 of skill 23
        // would show up in the sum at once if it were taken.
        rows("TB_passiveSkillData", R"(
skillId | startCondition | selfEffect
21      | always         | (124, 50)
22      | always         | (6, 1000)
23      | isHit          | (6, 5000)
)");
        rows("TB_halo", "id | step | lev | add_property\n1 | 1 | 2 | (6, 10000)\n");
        rows("TB_mount_star",
             "id | mount_id | star | add_property\n1 | 1 | 1 | (6, 100000)\n"
             "2 | 2 | 1 | (6, 200000)\n");
        rows("TB_mount_lev", "id | mount_id | lev | add_property\n1 | 2 | 2 | (6, 400000)\n");
        rows("TB_qianghua", "id | additive_attribute\n113 | (6, 1000000)\n1710 | (6, 2000000)\n");
        // Row 113 is bait: the player has a quality for slot 2 only, so its 50 million must stay
        // out.
        rows("TB_jinglian", "id | additive_attribute\n113 | (6, 50000000)\n121 | (6, 10000000)\n");
    }
};

}  // namespace

TEST_F(AttributeSourcesTest, APlayerIsTheSumOfAllHisSources) {
    const auto mount = [](int star, int lev) {
        return Value::table({{"star", star}, {"lev", lev}});
    };
    const PlayerSources player{
        .profession = 1,
        .level = 10,
        .equips = {{1, {.itemID = 11, .itemStr = 9}}, {2, {.itemID = 404}}},
        .heroBooks = heroBookExpOf(Value::table({{"data", Value::table({{"1", 14}, {9, 99}})}})),
        .passiveSkills = {"21", "22", "23", "404"},
        .halo = HaloData::of(Value::table({{"step", "1"}, {"lev", "2"}})),
        .mounts = MountData::of(
            Value::table({{"all_mount", Value::table({{"1", mount(1, 2)}, {"2", mount(1, 2)}})}})),
        .equipUp = {.up_lev = {{1, 3}, {7, 10}, {2, 999'999'999}}, .up_quality = {{2, 1}}}};

    const FinalAttributeMap sheet = the<AttributeSources>().getPlayerStaticAttribute(player);
    // Level 1, piece 10, book 200, skill 1'000, halo 10'000, mounts 100'000 + 200'000 + 400'000,
    // strengthening 2 x-rows of 1'000'000 + 2'000'000, quality 10'000'000. A wrong digit therefore
    // points at the source that went missing or was counted twice.
    EXPECT_EQ(sheet[Attr::physicalAttack], 13'711'211);
    EXPECT_EQ(sheet[Attr::hitTarget], 8);
    EXPECT_EQ(sheet[Attr::speed], 320) << "the figure's, whatever the level says";
    // 100 from the level and 7 from the book; the 50 of the piece and the 50 of skill 21 are left
    // out.
    EXPECT_EQ(sheet[Attr::maxRage], 107) << "only levels and books raise a profession's own keys";
    EXPECT_FALSE(sheet.has(Attr::hp));
}

TEST_F(AttributeSourcesTest, ABooksLevelBeginsWhereTheLastEndedAndStopsAtTheTop) {
    // levelExp is where a level ends, not where it begins: level 1 lasts to 13 and 14 is already
    // level 2. The last level has no end, so 48 and more stay at 3.
    const std::map<int, int> levels = {{0, 1},  {13, 1}, {14, 2},  {29, 2},
                                       {30, 3}, {48, 3}, {9999, 3}};
    for (const auto& [exp, level] : levels) {
        EXPECT_EQ(the<AttributeSources>().getSkyBookLevelByExp(1, exp), level) << exp;
    }
    // A book without rows has level 0.
    EXPECT_EQ(the<AttributeSources>().getSkyBookLevelByExp(2, 20), 0);
}

TEST_F(AttributeSourcesTest, MonstersBarriersProjectilesAndSoulsComeFromTheirRows) {
    rows("TB_monster", "5\n    passiveSkillId: 22, 23\n    physicalAttack: 30\n    maxRage: 9\n");
    rows("TB_barrier", "6\n");
    rows("TB_soul", "7\n    activeAttr1: 5, 6, 10\n    activeAttr2: 6, 6, 100\n");
    const auto& sources = the<AttributeSources>();
    const OriginAttributeSet monster =
        sources.getMonsterOrginAttribute(*the<Tables>().TB_monster.find(5));
    // 30 from the monster's own row and 1000 from skill 22; skill 23 waits for a hit and is left
    // out.
    EXPECT_EQ(monster.pair(Attr::physicalAttack).flat, 1030);
    EXPECT_FALSE(monster.has(Attr::maxRage));
    // The barrier's row is empty, yet the set still holds maxHp.
    EXPECT_TRUE(
        sources.getBarrierOrginAttribute(*the<Tables>().TB_barrier.find(6)).has(Attr::maxHp));
    EXPECT_EQ(sources.getFlyPropOrginAttribute().pair(Attr::maxHp).flat, 1);
    // An entry gives the level it needs, the attribute and the amount. At level 5 the first one
    // counts with 10, while the second needs level 6.
    EXPECT_EQ(sources.getAttributeWithSouls(1, {{7, 5}}).pair(Attr::physicalAttack).flat, 10);
}

TEST_F(AttributeSourcesTest, FightingPowerIsTheWeightedSumRoundedDown) {
    const auto& power = the<FightingPower>();
    // 10.75 x 2 = 21.5, and the fraction is dropped.
    EXPECT_EQ(power.getFighting({.numbers = {{Attr::physicalAttack, {10.75}}}}), 21);
    // Flat and percent parts have weights of their own: 10 x 2 + 5 x 10 = 70. The flag adds its 3
    // by being in the set, even though it is false.
    EXPECT_EQ(power.getFighting({{{Attr::physicalAttack, {10, 5}}}, {{Attr::unbeatable, false}}}),
              73);
    // 10 x 2 for the attack and 8 x 1 for hitTarget; maxRage has no weight in its row.
    EXPECT_EQ(power.getEquipFighting(11), 28);
    EXPECT_EQ(power.getEquipFighting(404), 0);

    const EquipSummary summary = power.getEquipMainAttInfo(12);
    // The additive attribute 999 has no row in TB_attribute and is passed over, so the text shows
    // the next one.
    EXPECT_EQ(summary.name + " " + summary.value + " " + summary.addition, "外攻 3% 外攻+2%");
    EXPECT_EQ(summary.fighting, 50);
}

TEST_F(AttributeSourcesTest, APieceIsComparedWithWhatIsWornInItsSlot) {
    const auto compared = [](int piece, int worn, int strengthened = 0) {
        return the<FightingPower>().isEquipFightUp(
            {.itemID = piece}, 1, {{1, {.itemID = worn, .itemStr = strengthened}}});
    };
    EXPECT_EQ(compared(12, 11), 1);
    EXPECT_EQ(compared(11, 12), -1);
    EXPECT_EQ(compared(11, 11), 0);
    // Piece 13 has 900 attack and would win by far; the profession is looked at before the power.
    EXPECT_EQ(compared(13, 11), 0) << "for another profession";
    EXPECT_EQ(compared(14, 12), 1) << "its own slot is empty";
    // The worn piece is worth only 1 x 2 = 2 against 28 until its skill_id_list entry (5, 22)
    // begins to count at strengthening 5.
    EXPECT_EQ(compared(11, 15, 4), 1);
    EXPECT_EQ(compared(11, 15, 5), -1) << "the worn piece has a skill at that level";
}

}  // namespace game

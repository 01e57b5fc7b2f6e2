/*
 * Pins down how the text of a table turns into typed rows, and what a designer is told when it
 * does not. The first two tests read good text, where an empty list of messages means success, and
 * then look at the rows found by id. The last two hand faulty text to proofread and compare the
 * whole list of messages, so a missing, reworded or additional one fails. Each test starts from
 * its own AllTables, into which nothing has been read yet.
 */
#include <gtest/gtest.h>

#include "src/tables/RowLines.h"
#include "src/tables/Tables.h"

using namespace game;

namespace {

TEST(TableReaderTest, ReadsRowsAsBlocksAndAsLines) {
    AllTables tables;
    EXPECT_EQ(tables.TB_monster.read(R"(
# The first ones a player meets.
12001001
    mosterName: 竹妖
    mosterType: elite
    appearEffectArmature: 13030001, action, 1.5
    activationArea: 100, 0, 300, 200
    deadCallMoster: (12001002, 2, 0), (12001003, 1, 5.5)
    dropMoney: 1000000|1|330
    maxHp: 420

12001002 like 12001001
    mosterName: 小竹妖
    fleeChance: 0.5, 0.25,
        0.25
)"),
              std::vector<std::string>());
    const MonsterRow* monster = tables.TB_monster.find(12001001);
    ASSERT_NE(monster, nullptr);
    EXPECT_EQ(monster->mosterName, "竹妖");
    EXPECT_EQ(monster->mosterType, MonsterRow::MosterTypeIs::elite);
    // The parts of a value fill its fields by position, so the third one, 1.5, is the scale.
    EXPECT_EQ(monster->appearEffectArmature->scale, 1.5);
    EXPECT_EQ(monster->activationArea, (engine::Rect{100, 0, 300, 200}));
    EXPECT_EQ(monster->deadCallMoster.at(1).life, 5.5);
    EXPECT_EQ(monster->dropMoney.numbers, (std::vector<std::int64_t>{1000000, 1, 330}));
    // The text sets maxHp like a field of its own, but it lands in the attributes under that name.
    EXPECT_EQ(monster->attributes["maxHp"], 420);
    // The text does not mention this field, so the row keeps its default.
    EXPECT_TRUE(monster->isBeHitMove);

    const MonsterRow* small = tables.TB_monster.find(12001002);
    ASSERT_NE(small, nullptr);
    // A row that is like another keeps its own id; what it does not set itself, such as maxHp 420
    // below, comes from the other row.
    EXPECT_EQ(small->mosterId, 12001002);
    EXPECT_EQ(small->mosterName, "小竹妖");
    EXPECT_EQ(small->attributes["maxHp"], 420);
    // The last 0.25 stands on a deeper line of its own and still belongs to the list that the
    // comma left open.
    EXPECT_EQ(small->fleeChance, (std::vector<double>{0.5, 0.25, 0.25}));

    EXPECT_EQ(tables.TB_shop.read("id | shop_id | tag_path | price\n"
                                  "1  | special |          | 150\n"
                                  "2  | 99      | a.png    | 50\n"),
              std::vector<std::string>());
    // The cell holds the word special, which reads as the number 102.
    EXPECT_EQ(tables.TB_shop.find(1)->shop_id, 102);
    EXPECT_EQ(tables.TB_shop.find(1)->price, 150);
    EXPECT_EQ(tables.TB_shop.find(2)->tag_path, "a.png");

    EXPECT_EQ(tables.TB_propsItem.read("1\n    describe_main: 一\\n二\n        三\n"),
              std::vector<std::string>());
    // Both ways to break a line give the same result: the backslash and n written out in the text,
    // and a deeper line that continues the value.
    EXPECT_EQ(tables.TB_propsItem.find(1)->describe_main, "一\n二\n三");
}

/// Exported tables have brackets around every list and every argument.
TEST(TableReaderTest, ReadsWhatAnExportHasAsWhatDesignersWrite) {
    AllTables tables;
    // Fatal on failure, because the lookups below use the rows without a check for null.
    ASSERT_EQ(tables.TB_newGuide.read(R"(
1
    endGuideCondition: 2, (800)
    sceneGuideEffect: (26000027, action), (660, 130, 10), 2, 往前走, (760, 270)
2
    endGuideCondition: 3, (1: 1101, 2: 2101)
    uiTips: (guideSkillTips, (1: ((0, 1), (1101)))), (isloadMonster, (0))
3
    endGuideCondition: 4, (3)
4
    endGuideCondition: kind: button, button: 3
    sceneGuideEffect: (effect: (26000027, action), rotation: 1), ((26000027, action), (1, 2, 3))
5
    endGuideCondition: button, 3
    uiTips: (guideSkillTips, skills: (1: ((0, 1), 1101))), (isloadMonster, 0)
)"),
              std::vector<std::string>());
    // Dereferences the result of find directly, so pass only ids that the text above defines.
    const auto step = [&](int id) -> const NewGuideRow& { return *tables.TB_newGuide.find(id); };
    EXPECT_EQ(step(1).endGuideCondition.x, 800);
    // The value begins with a bracket, yet its five parts make one effect and not five. Row 4 puts
    // a bracket around each whole effect and so gets two.
    ASSERT_EQ(step(1).sceneGuideEffect.size(), 1u);
    EXPECT_EQ(step(1).sceneGuideEffect[0].labelPosition.x, 760);
    EXPECT_EQ(step(2).endGuideCondition.skill.at("2"), "2101");
    // Three spellings of one condition: 4 with a bracketed 3, both parts by name, and the word
    // button followed by 3.
    for (const int id : {3, 4, 5}) EXPECT_EQ(step(id).endGuideCondition.button, 3) << id;
    // Row 2 has brackets around the single values 1101 and 0, and row 5 has none; row 5 also names
    // its skills. Both have to give equal tips.
    for (const int id : {2, 5}) {
        ASSERT_EQ(step(id).uiTips.size(), 2u);
        EXPECT_EQ(step(id).uiTips[0].skills.at("1").buttons, (std::vector<int>{0, 1}));
        EXPECT_EQ(step(id).uiTips[0].skills.at("1").icon, "1101");
        EXPECT_EQ(step(id).uiTips[1].codes, std::vector<int>{0});
    }
    ASSERT_EQ(step(4).sceneGuideEffect.size(), 2u);
    EXPECT_EQ(step(4).sceneGuideEffect[0].rotation, 1);

    ASSERT_EQ(tables.TB_skilldata.read(R"(
1
    specialSkillType: 4, ((1, (80, 0, 160, 90), 2, 3), (3, (1001)), (3, ("1002")))
2
    specialSkillType: 11, 0.2
)"),
              std::vector<std::string>());
    const auto& choices = tables.TB_skilldata.find("1")->specialSkillType->choices;
    EXPECT_EQ(choices.at(0).area.width, 160);
    EXPECT_EQ(choices.at(0).no, 3);
    // These are texts, so the plus joins 1001 and 1002 rather than adding them. One was written
    // bare and the other in quotes, and neither keeps any quotes.
    EXPECT_EQ(choices.at(1).skill + choices.at(2).skill, "10011002");
    EXPECT_EQ(tables.TB_skilldata.find("2")->specialSkillType->data, 0.2);

    ASSERT_EQ(
        tables.TB_barrage.read("1\n    barrageData: (一粟, -1, 3, 一, 二), (@1, -1, -1, (三))\n"),
        std::vector<std::string>());
    const auto& talk = tables.TB_barrage.find(1)->barrageData;
    // The lines come last in an entry, so they may follow one by one without a bracket of their
    // own, as 一 and 二 do here, or inside one, as 三 does below.
    EXPECT_EQ(talk.at(0).lines, (std::vector<std::string>{"一", "二"}));
    EXPECT_EQ(talk.at(1).lines, std::vector<std::string>{"三"});

    ASSERT_EQ(tables.TB_monster.read("1\n    skillCallMoster: (1, ((2, 3, 0.5), (4)))\n"
                                     "    mosterStrength: 1.5\n"),
              std::vector<std::string>());
    const auto& called = tables.TB_monster.find(1)->skillCallMoster.at(0).monsters;
    EXPECT_EQ(called.at(0).monster, 2);
    // The entry (4) gives the first part alone; the parts left out are no error.
    EXPECT_EQ(called.at(1).monster, 4);
}

TEST(TableReaderTest, TellsADesignerOfEachSlipOnce) {
    AllTables tables;
    const struct {
        // In the first slip the literal is split after the byte order mark, since the digit 1
        // right behind it would be taken into the last hex escape. That mark and the plus sign in
        // +60 are both accepted.
        const char* text;
        /// Empty where all is well.
        const char* told;
    } slips[] = {
        {"\xEF\xBB\xBF"
         "1\n    probability: +60",
         ""},
        {"one\n    loop: 1", "line 1, row one: expected a whole number, but found \"one\""},
        {"    loop: 1", "line 1, loop: expected a row's id, at the very left, above its fields"},
        {"1\nloop: 1",
         "line 2, row 1, loop: expected fields to be set in, but this one stands at the very left"},
        {"1\n    loop 1",
         "line 2, row 1: expected a field's name, a narrow colon and its value, but found \"loop "
         "1\""},
        {"1\n    lopo: 1",
         "line 2, row 1, lopo: expected a field of this table, perhaps loop, but it has none of "
         "that name"},
        {"1\n    loop: 1\n    loop: 0",
         "line 3, row 1, loop: expected every field once in a row, but line 2 has it too"},
        {"1 | 1\n2 | 0",
         "line 1, row 1: expected a line with the names of the fields above the first row, "
         "beginning with soundId, but there is none"},
        {"soundId | loop | loop\n1 | 1 | 0",
         "line 1, loop: expected every heading once, but this one stands twice"},
        {"soundId | loop\n1 | 1 | 0",
         "line 2, row 1: expected no more cells than there are headings"},
        {"soundId | loop\n1 | 1\n|\n2| 0\n3|0",
         "line 3: expected a blank on both sides of each bar between cells, and no bars in an "
         "empty line"}};
    for (const auto& [text, told] : slips) {
        RowLines lines;
        std::vector<std::string> expected;
        if (*told != '\0') expected.push_back("data/TB_sound.txt, " + std::string(told));
        EXPECT_EQ(tables.TB_sound.proofread(text, lines), expected) << text;
    }
}

TEST(TableReaderTest, TellsADesignerOfEachSlipInAValue) {
    AllTables tables;
    // Held by their common base, so that tables with different rows fit into one list of slips.
    AnyTable& monsters = tables.TB_monster;
    AnyTable& scenes = tables.ScenesGridAndDistributeData;
    const struct {
        AnyTable& table;
        const char* field;
        const char* value;
        const char* told;
    } slips[] = {
        {monsters, "HPslotNumber", "3000000000",
         "expected a number from -2147483648 to 2147483647, but found 3000000000"},
        {monsters, "isBeHitMove", "maybe", "expected yes or no (1 or 0), but found \"maybe\""},
        {monsters, "mosterName", "Bamboo", "expected words for the players, but found \"Bamboo\""},
        {monsters, "mosterName", "竹妖 # 待改名",
         "expected remarks on lines of their own, since players would read \"# 待改名\""},
        {monsters, "mosterName", "\"竹妖\"",
         "expected words without \"quotes\" around them, since players would read those too"},
        {monsters, "mosterName", "#0xff竹",
         "expected six digits of a colour behind #0x, but found 2"},
        {monsters, "dropMoney", "1000000|one|330",
         "expected numbers such as 14020301|2, but found \"one|330\""},
        {monsters, "dieEffect", "\"13030051, die", "expected a closing quote \""},
        {monsters, "dieEffect", "13030051, die, 1, 2",
         "expected nothing behind the last part of SizedEffect, but there is more; a text with a "
         "comma needs \"quotes\""},
        {monsters, "deadCallMoster", "(12001001, 1, 0), 12001002",
         "expected a bracket ( before the parts of CallAtDeath"},
        {monsters, "deadCallMoster", "(12001001, 1, 0",
         "expected a comma or a closing bracket ) after a part of CallAtDeath"},
        {monsters, "deadCallMoster", "(monster: 12001001, count: 1, count: 2)",
         "expected everything once, but count stands twice"},
        {monsters, "deadCallMoster", "（12001001，1）",
         "expected a whole number, but found \"（12001001，1）\"; ， has to be narrow"},
        {scenes, "gridEventData", "notAllowToWalk: 89.6",
         "expected a tile such as 89_6, but found \"89.6\""},
        {scenes, "gridEventData", "(1_1)", "expected a name and a colon before each entry"},
        {scenes, "monsterDistribuiteData", "(33_9: (12001001, left)",
         "expected a comma or a closing bracket ) after an entry"}};
    for (const auto& [table, field, value, told] : slips) {
        RowLines lines;
        const std::string text = "12000001\n    " + std::string(field) + ": " + value;
        EXPECT_EQ(table.proofread(text, lines),
                  std::vector{table.path() + ", line 2, row 12000001, " + field + ": " + told});
    }
    RowLines lines;
    EXPECT_EQ(monsters.proofread("12000001\n    maxHp: 5", lines),
              std::vector<std::string>{"data/TB_monster.txt, line 1, row 12000001, armature: "
                                       "expected a row of TB_armature, but there is none"});
}

}  // namespace

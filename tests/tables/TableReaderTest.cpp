#include <gtest/gtest.h>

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
    EXPECT_EQ(monster->appearEffectArmature->scale, 1.5);
    EXPECT_EQ(monster->activationArea, (engine::Rect{100, 0, 300, 200}));
    EXPECT_EQ(monster->deadCallMoster.at(1).life, 5.5);
    EXPECT_EQ(monster->dropMoney.numbers, (std::vector<std::int64_t>{1000000, 1, 330}));
    EXPECT_EQ(monster->attributes["maxHp"], 420);
    EXPECT_TRUE(monster->isBeHitMove);

    const MonsterRow* small = tables.TB_monster.find(12001002);
    ASSERT_NE(small, nullptr);
    EXPECT_EQ(small->mosterId, 12001002);
    EXPECT_EQ(small->mosterName, "小竹妖");
    EXPECT_EQ(small->attributes["maxHp"], 420);
    EXPECT_EQ(small->fleeChance, (std::vector<double>{0.5, 0.25, 0.25}));

    EXPECT_EQ(tables.TB_shop.read("id | shop_id | tag_path | price\n"
                                  "1  | special |          | 150\n"
                                  "2  | 99      | a.png    | 50\n"),
              std::vector<std::string>());
    EXPECT_EQ(tables.TB_shop.find(1)->shop_id, 102);
    EXPECT_EQ(tables.TB_shop.find(1)->price, 150);
    EXPECT_EQ(tables.TB_shop.find(2)->tag_path, "a.png");

    EXPECT_EQ(tables.TB_propsItem.read("1\n    describe_main: 一\\n二\n        三\n"),
              std::vector<std::string>());
    EXPECT_EQ(tables.TB_propsItem.find(1)->describe_main, "一\n二\n三");
}

}  // namespace

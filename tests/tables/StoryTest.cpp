/*
 * Checks a built package against rules of balance and layout. Each test loads its own tables, and
 * SetUp stops it when there are no quests. Two tests walk rows and look up ids in other tables,
 * while the third reads a table's raw text.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "engine/file/Files.h"
#include "src/tables/Tables.h"

using namespace game;

namespace {

/// The content that the game ships with, as a player goes through it.
class StoryTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_GT(tables.TB_plotQuest.size(), 0u) << "no package was built"; }

    Tables tables{engine::Files(PACKAGE_FOLDER)};
};

TEST_F(StoryTest, RewardsWithGearThatCanBeWornAtOnce) {
    for (const PlotQuestRow& quest : tables.TB_plotQuest) {
        if (quest.questType != PlotQuestRow::QuestTypeIs::main) continue;
        for (const ProfessionItem& reward : quest.itemReward) {
            const EquipmentRow* piece = tables.TB_equipment.find(reward.id);
            if (piece) {
                EXPECT_LE(piece->lv, quest.acceptLevel) << quest.refid << ": " << piece->name;
            }
        }
    }
}

TEST_F(StoryTest, NobodyGrowsRichBySynthesis) {
    const auto price = [&](int id) {
        const PropsItemRow* item = tables.TB_propsItem.find(id);
        return item && item->can_sell ? item->sell_money : 0;
    };
    for (const HechengdaojuRow& recipe : tables.TB_hechengdaoju) {
        int cost = recipe.money;
        // A part that is unknown or cannot be sold adds nothing. With money 100 and 3 parts at 10
        // the cost is 130, so 2 products may sell at 65 each, but not at 66.
        for (const ItemCount& part : recipe.value) cost += price(part.id) * part.count;
        EXPECT_LE(price(recipe.id) * recipe.num, cost) << recipe.id;
    }
}

TEST_F(StoryTest, AShopsRowCanBeCopiedIntoAnother) {
    std::istringstream lines(engine::readWhole(PACKAGE_FOLDER "/data/TB_shop.txt"));
    std::string first;
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with("id ")) continue;
        std::erase(line, ' ');
        if (first.empty()) first = line;
        // A later heading may stop early but not go beyond the first: after id|a|b, id|a passes
        // and id|a|b|c fails.
        EXPECT_TRUE(first.starts_with(line)) << line << "\nstands in another order than\n" << first;
    }
    EXPECT_FALSE(first.empty());
}

}  // namespace

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/file/Files.h"
#include "src/tables/Tables.h"

using namespace game;

namespace {

/// The content that the game ships with, as a player goes through it.
class StoryTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_GT(tables.TB_plotQuest.size(), 0u) << "no package was built"; }

    void enter(const PlotQuestRow& quest) {
        const GamelevelRow* level = tables.TB_gamelevel.find(quest.follow);
        ASSERT_NE(level, nullptr);
        const GamecharpterRow* chapter = tables.TB_gamecharpter.find(level->belongChapterId);
        ASSERT_NE(chapter, nullptr);
        EXPECT_LE(std::max(level->needRoleLevel, chapter->needRoleLevel), quest.acceptLevel);
        for (const int earlier : {level->precondition, chapter->preFubenId}) {
            EXPECT_TRUE(earlier == 0 || cleared.contains(earlier)) << "needs " << earlier;
        }
        cleared.insert(level->fubenID);
    }

    void meet(const PlotQuestRow& quest, const QuestTarget& target) {
        const NpcRow* person = tables.TB_npc.find(target.npcRefId);
        ASSERT_NE(person, nullptr);
        EXPECT_EQ(person->sceneId, std::to_string(target.sceneRefId)) << person->npcname;
        const WorldMapRow* town = tables.TB_worldMap.find(target.sceneRefId);
        ASSERT_NE(town, nullptr);
        EXPECT_LE(town->activeLevel, quest.acceptLevel);
    }

    Tables tables{engine::Files(PACKAGE_FOLDER)};
    std::set<int> cleared;
};

TEST_F(StoryTest, AsksNewHeroForNothingThatComesLater) {
    std::set<int> done;
    for (const PlotQuestRow& quest : tables.TB_plotQuest) {
        if (quest.questType != PlotQuestRow::QuestTypeIs::main) continue;
        SCOPED_TRACE(std::to_string(quest.refid) + " " + quest.name);
        for (const int earlier : quest.preQuestId) EXPECT_TRUE(done.contains(earlier));
        for (const QuestTarget& target : quest.target) {
            if (target.orderType == QuestTarget::OrderTypeIs::clear) enter(quest);
            if (target.orderType == QuestTarget::OrderTypeIs::talk) meet(quest, target);
        }
        for (const ProfessionItem& reward : quest.itemReward) {
            const EquipmentRow* piece = tables.TB_equipment.find(reward.id);
            if (piece) {
                EXPECT_LE(piece->lv, quest.acceptLevel) << piece->name << " is too heavy yet";
            }
        }
        done.insert(quest.refid);
    }
}

TEST_F(StoryTest, NobodyGrowsRichBySynthesis) {
    const auto price = [&](int id) {
        const PropsItemRow* item = tables.TB_propsItem.find(id);
        return item && item->can_sell ? item->sell_money : 0;
    };
    for (const HechengdaojuRow& recipe : tables.TB_hechengdaoju) {
        int cost = recipe.money;
        for (const ItemCount& part : recipe.value) cost += price(part.id) * part.count;
        EXPECT_LE(price(recipe.id) * recipe.num, cost) << recipe.id;
    }
}

}  // namespace

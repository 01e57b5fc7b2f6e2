#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/ai/minds/AiEntity.h"
#include "src/world/role/Monster.h"
#include "tests/world/scene/OnMap.h"

namespace game {

namespace {

class MindsOnMapTest : public OnMap {
protected:
    MindsOnMapTest() { engine::Services::lend<Minds>(minds); }

    Monster& wolfAt(float x) {
        const auto wolf =
            Monster::create(map().stage(), {.id = 1, .monsterId = Wolf, .position = {x, 100}});
        map().stage().addEntity(wolf);
        return *wolf;
    }

    AiMgr& minds = the<AiMgr>();
};

}  // namespace

TEST_F(MindsOnMapTest, MindsLiveAsLongAsTheirMapAndAWorldBossWaitsForItsStart) {
    showMap(Bamboo);
    wolfAt(600);
    pass(8);
    EXPECT_FALSE(sentOf(protocolno::COMMON_PLAYER_HURT).empty());

    the<SceneMgr>().endFightManagers();
    EXPECT_EQ(minds.find("monster1"), nullptr);
    EXPECT_FALSE(minds.isStarted());
    showMap(the<Tables>().TB_worldboss.find(1)->mapID);
    EXPECT_FALSE(minds.isStarted());
}

TEST_F(MindsOnMapTest, TheOwnHeroFightsByHimselfWithHisBlowsAndHisButtons) {
    showMap(Bamboo);
    ASSERT_TRUE(minds.bindingAiToPlayer(map().stage()));
    std::vector<std::string> expected = the<Tables>().TB_createRole.find(1)->normalattackA;
    for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
        if (id != "1011") expected.push_back(id);
    }
    const auto mind = minds.find(hero().entityId);
    std::vector<std::string> known;
    for (const SkilldataRow* skill : mind->skills()) known.push_back(skill->skillId);
    EXPECT_EQ(known, expected);

    minds.bindingAiToPlayer(map().stage());
    EXPECT_EQ(minds.find(hero().entityId), mind) << "a second mind is refused";
    const Monster& wolf = wolfAt(1400);
    pass(2);
    EXPECT_EQ(mind->blackboard.target.get(), &wolf);
    EXPECT_GT(hero().x(), 400);
}

}  // namespace game

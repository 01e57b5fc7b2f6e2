/*
 * Plays whole fights in the client against the practice server and compares what the two say. Each
 * test sends a request through enter, which waits for the expected scene, and then looks at the
 * entities on the map or strikes down the monsters until the stage has a result.
 */
#include "src/net/GnetMgr.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/StepUntil.h"

namespace game {

namespace {

/// The real client in the practice server's fights: both must mean the same by what they say.
class ServedFightsLongTest : public ScreenTest {
protected:
    ServedFightsLongTest() { logInAsHero(60); }

    template <class Condition>
    void waitUntil(Condition isSo) {
        // The condition is asked before each second passes, so one that already holds costs no
        // time, and after 90 seconds the test fails.
        for (int second = 0; second < 90 && !isSo(); ++second) passSeconds(1);
        ASSERT_TRUE(isSo());
    }
    void enter(int message, const Value& payload, int map) {
        the<GnetMgr>().send(message, payload);
        stepUntil([&] {
            server->step(0);
            return the<SceneMgr>().getSceneId() == map;
        });
    }
    static std::vector<Entity*> all(ENTITYTYPE type) {
        return the<SceneMgr>().getEntitiesByType(type);
    }
    static void expectUnhurt(ENTITYTYPE type) {
        // With nobody there the loop below would compare nothing and still pass.
        ASSERT_FALSE(all(type).empty());
        for (const Entity* entity : all(type)) {
            EXPECT_EQ(entity->attribute[Attr::hp], entity->attribute[Attr::maxHp])
                << entity->entityId;
        }
    }
    void slayAllUntilTheResult() {
        waitUntil([] {
            // Each look strikes whoever stands there at that moment, so waves that come later fall
            // as well.
            for (Entity* monster : all(ENTITYTYPE::MONSTER))
                monster->updateInfoInstance.addHurt(1e8);
            MapScene* const map = the<SceneMgr>().getMap();
            return map != nullptr && map->stage().hasEctypeResult();
        });
    }
};

}  // namespace

TEST_F(ServedFightsLongTest, BothSidesAgreeOnHitPointsAndALevelIsWonAndLeft) {
    // The request names the dungeon, 18010001, while the wait is for its map, 18020001.
    enter(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18010001}}), 18020001);
    waitUntil([] { return !all(ENTITYTYPE::MONSTER).empty(); });
    for (const auto type : {ENTITYTYPE::PLAYER, ENTITYTYPE::MONSTER, ENTITYTYPE::BARRIER})
        expectUnhurt(type);
    slayAllUntilTheResult();
    enter(protocolno::COMMON_SCENE_CHANGE, {}, 18029000);
    // Until the town's HUD has entered.
    passSeconds(0.1);
}

TEST_F(ServedFightsLongTest, AResidentStandsInTheArenaAsTheServerRatesHim) {
    enter(protocolno::ARENA_FIGHT_PEOPLE, Value::table({{"ranking", 121}}), 18029030);
    waitUntil([] { return all(ENTITYTYPE::PLAYER).size() == 2; });
    expectUnhurt(ENTITYTYPE::PLAYER);
}

TEST_F(ServedFightsLongTest, AWorldBossComesAndFalls) {
    enter(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}), 18029031);
    slayAllUntilTheResult();
}

}  // namespace game

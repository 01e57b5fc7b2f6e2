/*
 * Opens the world map, travels to a town through the confirming question, and checks on a second
 * opening which towns the server's update has left open.
 */
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class WorldMapScreenTest : public Challenger {};

TEST_F(WorldMapScreenTest, TheMapLeadsToOpenTownsAfterAQuestion) {
    logInAsHero(20);
    play(R"(
        open UIWorldMap
        expect sign
        expect text {TB_plotQuest 16000060 name}
        # What comes while it is open counts the next time.
        server pushes WORLD_MAP_UPDATE [18029000]
        tap tingchao
        wait for text 是否前往 【{TB_worldMap 18029001 townName}】
        tap text 确定
        expect sent COMMON_SCENE_CHANGE {"map_id": 18029001}
    )");
    ASSERT_TRUE(passUntil([] { return the<SceneMgr>().getSceneId() == 18029001; }));
    play("server pushes WORLD_MAP_UPDATE [18029000]\n wait 0.2\n open UIWorldMap\n expect no sign");
    // The pushed list holds only 18029000, so tingchao, which led to 18029001, is now dim.
    EXPECT_FALSE(part("tingchao").isBright());
    EXPECT_TRUE(part("moya").isTouchEnabled());
}

}  // namespace
}  // namespace game

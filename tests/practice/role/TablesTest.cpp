/*
 * Starts servers on small tables written to a temporary folder and checks that these decide how a
 * role grows, which skills it has and who stands in its town. The package has to be written before
 * the server that is given it.
 */
#include "tests/practice/Client.h"
#include "tests/support/TempFolder.h"

namespace practice {
namespace {

TEST(PracticeTablesTest, SayHowRolesGrowAndWhoStandsInTown) {
    const TempFolder package;
    package.write("data/TB_player_lev.txt", R"(
10001001
    profession: 1
    lv: 1
    up_exp: 100
    skill_list: 20000100
    maxHp: 420

10001002 like 10001001
    lv: 2
    up_exp: 300
    skill_list: 20000100, 20000200
    maxHp: 500
)");
    package.write("data/TB_npc.txt", R"(
11000921
    npcname: 掌柜
    sceneId: 18029000
11000922
    sceneId: 18029001
)");
    Server server({.package = package});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    EXPECT_EQ(mei.hear(protocolno::SKILL_QUERY)["p"], Value::table({{20000100, 1}}));
    // Of the two, just the one whose `sceneId` is the scene where he begins is announced.
    EXPECT_EQ(mei.hear(protocolno::COMMON_ENTER_GAME)["p"]["npc"], Value::list({11000921}));

    // This is exactly the `up_exp` of level 1, so reaching the number is enough for level 2.
    server.between([&] { server.world().player(id).at("basic").set("exp", 100); });
    mei.say(protocolno::COMMON_SCENE_COMPLETE);
    const Value shown = mei.hear(protocolno::COMMON_FIRST_IN_SCENE)["p"];
    EXPECT_EQ(shown[4].whole(), 2);
}

TEST(PracticeTablesTest, AReadyMadeHeroDoesWithoutASoulThatNoDungeonLeaves) {
    const TempFolder package;
    package.write("data/TB_soul.txt", "12010001\n    map: 404\n");
    Server server({.package = package});
    Client mei(server);
    mei.enterAsHero(20);
    EXPECT_TRUE(mei.hear(protocolno::SOUL_QUERY_LIST)["p"].has("open"));
}

}  // namespace
}  // namespace practice

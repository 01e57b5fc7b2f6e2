/*
 * Plays one small level three times, with 2, 0 and 1 deaths, and checks the stars, stones and
 * experience that passLevel books for it.
 */
#include "practice/copies/Story.h"
#include "tests/practice/Client.h"
#include "tests/support/TempFolder.h"

namespace practice {
namespace {

TEST(PracticeCopiesTest, PayTheMostForTheFirstTimeAndWithoutAScratch) {
    const TempFolder package;
    package.write("data/TB_gamelevel.txt", R"(
18010001
    dropexp: 40
    dropSP: 2
    dropitem: 14010009, 1
    first_through: 14010009, 10
    first_reward: 14010009, 100
    levelID: 18020001, 18020002
)");
    package.write("data/TB_propsItem.txt", R"(
14010009
    name: 石
    count: 999
)");
    Server server({.package = package});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    const auto pass = [&](int deaths) {
        server.between(
            [&] { passLevel(*server.playing(id), 18010001, {.deaths = deaths, .seconds = 60}); });
        return mei.hear(protocolno::SCENE_STATISTICS_UPDATE)["p"]["scene_type_one"][18010001][2];
    };
    mei.hear(protocolno::COMMON_ENTER_GAME);
    const auto stones = [&] { return server.world().players()[id]["bag"][1][2].whole(); };
    // The first pass pays 10 + 1 stones. The first one without a death adds 100 + 1, making 112,
    // and the third just the drop of 1. That third pass still reads 3 stars, since the better
    // earlier result is kept.
    EXPECT_EQ(pass(2).whole(), 2);
    EXPECT_EQ(stones(), 11);
    EXPECT_EQ(pass(0).whole(), 3);
    EXPECT_EQ(stones(), 112);
    EXPECT_EQ(pass(1).whole(), 3);
    EXPECT_EQ(stones(), 113);
    EXPECT_EQ(server.world().players()[id]["basic"]["exp"].whole(), 120);
}

}  // namespace
}  // namespace practice

/*
 * Checks the caches around copies: levels and their stars, the time limit, team seats, the
 * labyrinth, and buffs. Server messages are pushed in, good ones and failed ones, and the tests
 * compare what is kept, what is told on the bus and what a logout clears. The tests on levels rely
 * on the small tables below, which the fixture reads in after the role has logged in.
 */
#include "engine/base/Clock.h"
#include "engine/scene/Director.h"
#include "src/state/challenges/CacheDailyChallenge.h"
#include "src/state/challenges/TeamMgr.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "src/state/copies/CacheClearanceDesc.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/role/CacheBuff.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

namespace {

// Three levels in a row over two chapters: the last one waits for 18010002, the end of the first
// chapter.
constexpr const char* Levels = R"(
18010001
    belongChapterId: 18000001
18010002
    belongChapterId: 18000001
    precondition: 18010001
18010003
    belongChapterId: 18000002
    precondition: 18010002
)";
constexpr const char* Chapters = R"(
18000001
    charpterLevelID: 18010001, 18010002
18000002
    charpterLevelID: 18010003
)";

// The second number of the inner list is the stars, as getFubenStar() later returns them.
Value passed(int level, int stars) {
    return Value::table({{"scene_type_one", Value::table({{level, Value::list({1, stars})}})}});
}

}  // namespace

class CopiesTest : public Played {
protected:
    CopiesTest() {
        auto& tables = the<Tables>();
        tables.TB_gamelevel.read(Levels);
        tables.TB_gamecharpter.read(Chapters);
        the<engine::Director>().show(std::make_shared<engine::Scene>());
        the<engine::Director>().step();
    }
    void wait(double seconds) { the<engine::Director>().run(seconds); }
};

TEST_F(CopiesTest, PassedLevelsOpenTheNextChapter) {
    const CacheFuben& copies = the<CacheFuben>();
    // Open although 18010001 has not been passed yet. The level in the next chapter is closed, and
    // so is 7, which no table knows.
    EXPECT_TRUE(copies.isOpen(18010002));
    EXPECT_FALSE(copies.isOpen(18010003));
    EXPECT_FALSE(copies.isOpen(7));
    push(protocolno::SCENE_STATISTICS_UPDATE, passed(18010001, 2));
    push(protocolno::SCENE_STATISTICS_UPDATE, passed(18010002, 3));
    // A failed message must not count, even with a full payload, so this level keeps 0 stars.
    push(protocolno::SCENE_STATISTICS_UPDATE, passed(18010003, 1), msgno::FAILED);
    EXPECT_EQ(copies.getFubenStar(18010001), 2);
    EXPECT_EQ(copies.getFubenStar(18010002), 3);
    EXPECT_EQ(copies.getFubenStar(18010003), 0);
    EXPECT_TRUE(copies.isOpen(18010003));
    EXPECT_EQ(the<CacheDailyChallenge>().eliteLeftTimes, 5);
    cleanStateAtLogout();
    EXPECT_TRUE(copies.getPassedFubenIdTable().empty());
}

TEST_F(CopiesTest, TheTimeLimitStandsUntilTheNextOne) {
    engine::Services::provide<engine::Clock>(std::make_unique<engine::ManualClock>());
    Heard conditions(CacheClearanceDesc::TOLD);
    push(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", 300}}));
    // Neither wipes the 300 told before nor tells of a change.
    push(protocolno::COMMON_ECTYPE_OVER_TYPE, {}, msgno::FAILED);
    EXPECT_EQ(the<CacheClearanceDesc>().getClearanceDesc()->limit_time, 300);
    EXPECT_EQ(conditions.times, 1);
}

TEST_F(CopiesTest, NewsOfAnUnknownSeatOrLabyrinthChangesNothing) {
    // There is no seat 9, so the player is dropped instead of stored.
    const Value ninth = Value::list({Value::table({{"key", 9}, {"name", "阿青"}})});
    EXPECT_TRUE(TeamRoomData::of(Value::table({{"player_info", ninth}})).player_info.empty());
    Heard changes(UILabyrinthMgr::CHANGED);
    push(protocolno::MAZE_UPDATE, Value::table({{"today_lev", 3}}));
    EXPECT_EQ(changes.times, 0);
}

TEST_F(CopiesTest, BuffsRunOutAndWaitForTheServer) {
    TestScene scene(SCENE_TYPE_ONE);
    Heard seconds(CacheBuff::COUNTED);
    CacheBuff& buffs = the<CacheBuff>();
    // Tells of one buff as the server does: by player, then by buff, with its time and count.
    const auto change = [&](int buff, double time) {
        const Value values = Value::table({{"time", time}, {"count", 1}});
        push(protocolno::BUFF_CHANGE_INFOR,
             Value::table({{playerId, Value::table({{buff, values}})}}));
    };
    change(7, 2);
    change(8, 90);
    EXPECT_EQ(scene.buffs.size(), 2u);
    // Buff 7 had 2 seconds and stays at 0 instead of vanishing, since its removal is left to the
    // server. Buff 8 goes from 90 to 87.
    for (int second = 0; second < 3; ++second) the<engine::Scheduler>().step(1);
    EXPECT_EQ(buffs.getBuffsByPlayerId(playerId), (std::vector<ServerBuff>{{7, 0, 1}, {8, 87, 1}}));
    EXPECT_EQ(seconds.times, 3);
    // Also names a buff and a player that are not held; both must do no harm.
    push(protocolno::BUFF_REMOVE_INFOR,
         Value::table({{playerId, Value::list({7, 8, 9})}, {playerId + 1, Value::list({7})}}));
    EXPECT_TRUE(buffs.getBuffsByPlayerId(playerId).empty());
    EXPECT_TRUE(scene.buffs.empty());
    // Gives the logout something to clear.
    change(7, 2);
    cleanStateAtLogout();
    EXPECT_TRUE(buffs.getBuffsByPlayerId(playerId).empty());
}

}  // namespace game

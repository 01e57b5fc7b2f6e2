/*
 * Feeds news, rankings and lists of bosses to the cache and checks what it keeps and which events
 * it sends. The scene's type is switched on the way, because it decides whether news also starts a
 * fight.
 */
#include "src/state/challenges/CacheWorldBoss.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

using WorldBossTest = Played;

TEST_F(WorldBossTest, BossesAndRankingsFollowTheServer) {
    TestScene scene(SCENE_TYPE_TOWN);
    Heard starts("WorldBossStartTime"), changes(CacheWorldBoss::CHANGED);
    CacheWorldBoss& bosses = the<CacheWorldBoss>();
    const auto news = [&](int boss, int status) {
        const Value action = Value::table({{"wid", boss}, {"status", status}});
        push(protocolno::PUSH_WORLDBOSSS_INFO, Value::table({{"type", 1}, {"action", action}}));
    };
    news(2, 1);
    // Boss 9 is ignored: two messages leave one boss and one change.
    news(9, 1);
    EXPECT_EQ(bosses.bossData.size(), 1u);
    EXPECT_EQ(starts.times, 0);
    EXPECT_EQ(changes.times, 1);
    scene.type = SCENE_TYPE_WORLDBOSS;
    // The same news as before, but now the role stands in the boss scene, so the start is told.
    news(2, 1);
    EXPECT_EQ(starts.times, 1);

    const Value best = Value::list({Value::table({{"player_name", "阿青"}, {"player_hurt", 9}})});
    push(protocolno::GUILD_UPDATE_BLOOD,
         Value::table({{"rank", best}, {"self_hurt", 4}, {"total_hurt", 13}}));
    EXPECT_EQ(bosses.myData.totalHurt, 13);
    // Lacks self_hurt, so the 4 told before falls back to 0.
    push(protocolno::PUSH_WORLDBOSSS_INFO,
         Value::table({{"type", 2}, {"action", Value::table({{"rank", best}})}}));
    EXPECT_EQ(bosses.myData.hurt, 0);
    EXPECT_EQ(bosses.rankData.size(), 1u);
    EXPECT_EQ(bosses.rankData.at(0).player_name, "阿青");

    // Of nine entries the cache keeps four.
    push(protocolno::CHECK_WORLDBOSSS_INFO, Value::list(std::vector<Value>(9, Value::table({}))));
    EXPECT_EQ(bosses.bossData.size(), 4u);
    // Nobody has answered, so it is asked again.
    bosses.bossData.clear();
    push(protocolno::CHECK_WORLDBOSSS_INFO, {}, msgno::NO_ANSWER);
    EXPECT_EQ(bosses.bossData.size(), 4u);
}

}  // namespace game

/*
 * Drives the world boss screen with canned server answers, pushed boss states and short tap
 * scripts, then reads what is shown or sent. The long tests go on into the fight, slay until a
 * confirm box exists, and follow what comes after: the way back to town, or the boss standing
 * there again.
 */
#include "src/state/followers/SceneFollowers.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class WorldBossScreenTest : public Challenger {};
class WorldBossScreenLongTest : public Challenger {};

TEST_F(WorldBossScreenTest, TheBossScreenGoesToTheLastOpenBossOrTheNextToCome) {
    struct Case {
        std::array<int, 4> states;
        int chosen;
        bool canJoin;
    };
    logInAsHero(60);
    play("server answers CHECK_WORLDBOSSS_INFO 2\n open UIWorldBoss");
    play("tap boss_2\n expect no chose_2\n expect no join");
    // A state of 0 marks a boss as over, -1 as still to come, and 1 or 2 as open to join. In 1,
    // -1, 1, -1 bosses 1 and 3 are open and the later one, 3, is chosen. In 0, -1, -1, -1 none is
    // open, so the first to come, 2, is taken. Four zeros fall back to 1.
    for (const Case& c : {Case{{0, -1, 2, -1}, 3, true},
                          {{0, 0, 0, 0}, 1, false},
                          {{0, -1, -1, -1}, 2, false},
                          {{1, -1, 1, -1}, 3, true}}) {
        Value states = Value::list({});
        for (const int status : c.states) states.append(Value::table({{"status", status}}));
        push(protocolno::CHECK_WORLDBOSSS_INFO, states);
        EXPECT_TRUE(part("chose_" + std::to_string(c.chosen)).isVisible()) << c.chosen;
        EXPECT_EQ(part("join").isVisible(), c.canJoin);
        EXPECT_EQ(part("over_1").isVisible(), c.states[0] == 0);
        // Boss 4 is not open in any case, so join must vanish. The tap also leaves 4 chosen, so
        // the next push has to move the choice itself.
        play("tap boss_4\n expect chose_4\n expect no join");
    }
}

TEST_F(WorldBossScreenTest, ARefusalIsKnownByItsNumberAlone) {
    logInAsHero(60);
    server->setCourier([](Value message) -> std::vector<practice::Server::Delivery> {
        if (message["m"].whole() == protocolno::COMMON_SCENE_ENTER_WORLDBOSS) message.set("g", {});
        return {{message}};
    });
    play("server answers COMMON_SCENE_ENTER_WORLDBOSS 2\n tap shijieboss\n tap join");
    play("wait for text 失败\n tap join\n expect sent COMMON_SCENE_ENTER_WORLDBOSS");
}

TEST_F(WorldBossScreenLongTest, AWorldBossIsJoinedFromTheMenuAndLeftAfterHisFall) {
    logInAsHero(60);
    play("tap shijieboss\n tap join\n expect sent COMMON_SCENE_ENTER_WORLDBOSS");
    slayUntil([] { return the<UIMgr>().isExistConfirm(); });
    // The same comes after a closing cut-scene.
    the<UIMgr>().closeConfirm();
    // The box was closed just before, so the 确定 tapped below must come from this call.
    the<SceneMgr>().plotEndPlayCallback(Plots::END);
    play("wait 0.1\n expect no UILevelClearing\n tap text 确定");
    awaitTown();
}

TEST_F(WorldBossScreenLongTest, TheLastBossComesBackWhenHisTimeHasBeenCountedDown) {
    const WorldbossRow& last = *the<Tables>().TB_worldboss.inOrder().back();
    logInAsHero(60);
    server->setTime(MkTime(2024, 5, 1, last.optime.hour, last.optime.minute, 0));
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", last.mapID}}));
    slayUntil([] { return the<UIMgr>().isExistConfirm(); });
    ASSERT_TRUE(passUntil([] {
        const auto monsters = the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER);
        // A fallen boss may still be listed, so only a living monster counts as his return.
        return std::ranges::any_of(monsters, [](const Entity* boss) { return !boss->isDead(); });
    }));
    play("expect text 即将刷新\nexpect text 00:00:00");
}

}  // namespace
}  // namespace game

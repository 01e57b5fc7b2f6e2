#include <cstdlib>
#include <new>

#include "tests/engine/SilentRenderer.h"
#include "tests/ui/InFight.h"

namespace {
thread_local std::int64_t allocationsSoFar = 0;
}

[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocationsSoFar;
    if (void* place = std::malloc(size)) return place;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* place) noexcept {
    std::free(place);
}
[[gnu::noinline]] void operator delete(void* place, std::size_t) noexcept {
    std::free(place);
}

namespace game {
namespace {

struct HudScene {
    const char* name;
    int id;
};

class HudScenesTest : public InFight {
protected:
    static std::int64_t allocationsOf(int steps) {
        SilentRenderer renderer;
        const std::int64_t before = allocationsSoFar;
        for (int i = 0; i < steps; ++i) {
            the<engine::Director>().step();
            hud().visit(renderer, {}, 1, colors::White);
        }
        return allocationsSoFar - before;
    }
    void fightAndShow(const std::string& name) {
        passSeconds(2);
        if (the<SceneMgr>().getSceneType() != SCENE_TYPE_ARENA) play("tap btnAutoFight");
        passUntil([] { return the<UIMainMgr>().hitCombo() > 3; }, 25);
        play("picture scene-" + name + ".png");
    }
};

TEST_F(HudScenesTest, Idle) {
    logInAsHero(60);
    passSeconds(30);
    allocationsOf(2);
    for (int i = 0; i < 5; ++i) printf("town %ld\n", allocationsOf(20));
    enterQuietly();
    passSeconds(15);
    allocationsOf(2);
    for (int i = 0; i < 5; ++i) printf("fight %ld\n", allocationsOf(20));
}
TEST_F(HudScenesTest, Cave) {
    logInAsHero(45);
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18010010}}));
    fightAndShow("1cave");
}
TEST_F(HudScenesTest, Snow) {
    logInAsHero(20);
    the<SceneMgr>().aimSceneId = 18029021;
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18110002}}));
    passSeconds(3);
    play("hold d 1.5\npress j\nwait 0.4\npress j\nwait 0.3\npicture scene-1snow.png");
}
TEST_F(HudScenesTest, Team) {
    logInAsHero(20);
    ask(protocolno::TEAM_CREATE, Value::list({20, 1}));
    passSeconds(15);
    enterBy(protocolno::TEAM_START_FIGHT, {});
    fightAndShow("2team");
}
TEST_F(HudScenesTest, Arena) {
    logInAsHero(60);
    enterBy(protocolno::ARENA_FIGHT_PEOPLE, Value::table({{"ranking", 121}}));
    fightAndShow("3arena");
}
TEST_F(HudScenesTest, Event) {
    logInAsHero(60);
    enterBy(protocolno::WORLD_EVENTS_CHALLENGE, Value::table({{"id", 16030001}}));
    fightAndShow("4event");
}
TEST_F(HudScenesTest, Boss) {
    logInAsHero(60);
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    passSeconds(17);
    fightAndShow("5boss");
    play("wait 4\npicture scene-5boss.png");
}
TEST_F(HudScenesTest, Maze) {
    logInAsHero(60);
    setTruth("maze", Value::table({{"today_lev", 4}, {"maze", Value::table()}}));
    enterBy(protocolno::MAZE_LOGIN_IN_LEV, Value::table({{"maze_lev", 5}}));
    fightAndShow("6maze");
}

}  // namespace
}  // namespace game

/*
 * Checks what the fight display shows on several kinds of map, and that its pictures and texts
 * stay out of the middle of the view. A scene test logs a hero in, enters by a server message,
 * plays a script until the fight is under way, then hands over to expectRoomToFight. One test
 * instead counts the steps that touch the heap, which is why the global allocation operators are
 * replaced here. These operators serve the whole program, so they must stay correct for code that
 * has nothing to do with the display.
 */
#include <cstdlib>
#include <new>

#include "src/base/NodeHelpers.h"
#include "tests/engine/SilentRenderer.h"
#include "tests/ui/InFight.h"

// The whole test program counts its allocations, for the one test that asks.
namespace {
// Kept per thread, so work on another thread does not disturb a measurement. The number just
// grows, and a reader compares two readings.
thread_local std::int64_t allocationsSoFar = 0;
}

// The throwing form forwards here, so a plain new counts once. The standard array forms end up
// here too. Memory comes from malloc because both deletes hand it to free; change one side and the
// other must follow.
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++allocationsSoFar;
    return std::malloc(size);
}
[[gnu::noinline]] void* operator new(std::size_t size) {
    if (void* place = operator new(size, std::nothrow)) return place;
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

class HudScenesTest : public InFight {
protected:
    /// Of eighty steps, drawing included, while the map stands still.
    static int stepsThatAllocate() {
        the<SceneMgr>().getMap()->pause();
        SilentRenderer renderer;
        int count = 0;
        for (int step = 0; step < 80; ++step) {
            // Read anew for each step, so a step with a hundred allocations still adds one and the
            // result lies between 0 and 80. The renderer is built before the loop and so stays out
            // of the count.
            const std::int64_t before = allocationsSoFar;
            the<engine::Director>().step();
            hud().visit(renderer, {}, 1, colors::White);
            if (allocationsSoFar != before) ++count;
        }
        the<SceneMgr>().getMap()->resume();
        return count;
    }

    static void expectClearMiddle(const engine::Node& node) {
        // Where figures stand and jump, and their numbers rise.
        constexpr engine::Rect Middle{330, 110, 570, 360};
        if (!node.isVisible()) return;
        // Children come before the type test because a plain container may hold texts. A hidden
        // node has already returned, which skips all below it.
        for (const auto& child : node.children()) expectClearMiddle(*child);
        if (!dynamic_cast<const engine::Text*>(&node) &&
            !dynamic_cast<const engine::Picture*>(&node))
            return;
        const engine::Point one = node.toWorld({});
        const engine::Point other =
            node.toWorld({node.contentSize().width, node.contentSize().height});
        // Two opposite corners are compared by min and max, so a mirrored node is judged alike.
        // The middle spans x 330 to 900 and y 110 to 470: a picture from x 200 to 330 just passes,
        // one reaching 331 must lie above or below.
        const bool isClear = std::max(one.x, other.x) <= Middle.x ||
                             std::min(one.x, other.x) >= Middle.x + Middle.width ||
                             std::max(one.y, other.y) <= Middle.y ||
                             std::min(one.y, other.y) >= Middle.y + Middle.height;
        EXPECT_TRUE(isClear) << node.name() << " at " << one.x << "," << one.y;
    }

    /// With a line of the system passing.
    void expectRoomToFight(const std::string& place) {
        push(protocolno::CHAT_SYSTEM_PUBLISH,
             Value::table({{"message", "崖上风大，路滑，请各位侠士系好斗篷再出门。"}}));
        play("wait 2\nexpect holesClipper\nexpect hpBarBase\npicture scene-" + place + ".png");
        expectClearMiddle(hud());
        EXPECT_GE(findNodeByName(&hud(), "holesClipper")->toWorld({}).y, 600);
    }
};

TEST_F(HudScenesTest, OneOnWhichNothingChangesAllocatesNothing) {
    // The clock's digits change once a second, and the map looks for drops a few times more.
    constexpr int Ticks = 24;
    logInAsHero(60);
    passSeconds(30);
    EXPECT_LE(stepsThatAllocate(), Ticks) << "in town";
    enterBamboo();
    the<AiMgr>().destroy();
    passSeconds(15);
    EXPECT_LE(stepsThatAllocate(), Ticks) << "in a fight";
}

TEST_F(HudScenesTest, AFirstFightInTheSnowHasARemarkButNoAutoFight) {
    logInAsHero(20, 2);
    setTruth("copies", Value::table());
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18110002}}));
    play("wait for text {TB_barrage 180290211 barrageData 4}");
    play("expect buttonA\nexpect no btnAutoFight");
    expectRoomToFight("snow");
}

TEST_F(HudScenesTest, ACaveShowsItsGoalAndItsTime) {
    logInAsHero(45);
    enterBy(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE, Value::table({{"id", 18010010}}));
    play("wait for text 0/13\nexpect typeTime\ntap btnAutoFight\nwait for comboNum");
    expectRoomToFight("cave");
}

TEST_F(HudScenesTest, ATeamCountsItsKills) {
    logInAsHero(35);
    ask(protocolno::TEAM_CREATE, Value::list({35, 1}));
    passSeconds(15);
    enterBy(protocolno::TEAM_START_FIGHT, {});
    // The total after the slash is left open; that "0/" disappears is enough to show that a kill
    // was counted.
    play("wait for text 0/\ntap btnAutoFight\npatience 30\nwait until gone text 0/");
    expectRoomToFight("team");
}

TEST_F(HudScenesTest, TheArenaHasNoControls) {
    logInAsHero(30);
    enterBy(protocolno::ARENA_FIGHT_PEOPLE, Value::table({{"ranking", 121}}));
    // The wait comes first, since the absences would also hold before the display is built.
    play("wait for typeTime\nexpect no buttonA\nexpect no btnBack\nexpect no smallIcon");
    expectRoomToFight("arena");
}

TEST_F(HudScenesTest, AWorldEventCountsItsKills) {
    logInAsHero(60);
    enterBy(protocolno::WORLD_EVENTS_CHALLENGE, Value::table({{"id", 16030001}}));
    play("wait for text 0/100\ntap btnAutoFight\npatience 30\nwait until gone text 0/100");
    expectRoomToFight("event");
}

TEST_F(HudScenesTest, AWorldBossHasItsBarAndItsRanking) {
    logInAsHero(60);
    enterBy(protocolno::COMMON_SCENE_ENTER_WORLDBOSS, Value::table({{"id", 18029031}}));
    // The notice must be seen before its end is awaited, or the second wait would succeed before
    // the notice had come.
    play(R"(
        patience 30
        wait for text 即将开始
        wait until gone text 即将开始
        tap btnAutoFight
        wait for bossName
        wait for rankName_1
    )");
    expectRoomToFight("boss");
}

TEST_F(HudScenesTest, TheLabyrinthShowsItsTime) {
    logInAsHero(60);
    setTruth("maze", Value::table({{"today_lev", 4}, {"maze", Value::table()}}));
    enterBy(protocolno::MAZE_LOGIN_IN_LEV, Value::table({{"maze_lev", 5}}));
    play("wait for typeTime");
    expectRoomToFight("labyrinth");
}

}  // namespace
}  // namespace game

#include <malloc.h>

#include <cstdio>
#include <fstream>

#include "bench/Visit.h"
#include "engine/base/Background.h"
#include "engine/draw/TextureCache.h"
#include "practice/copies/Copies.h"
#include "practice/fight/Fight.h"
#include "practice/role/Purse.h"
#include "src/ui/hud/UIMainMgr.h"
#include "src/world/story/PlotMgr.h"

// What the game holds after an evening of play: a hero fights through one dungeon of the story
// after the other, and opens some screens in town between them. The process holds the practice
// server and the software renderer with all its textures too.

using namespace engine;
using namespace game;

namespace {

constexpr int Minutes = 90;
constexpr int MinutesALine = 15;
constexpr int StepsASecond = 40;
constexpr int ScreensBetweenFights = 8;
constexpr int StaminaAFight = 10;

/// One of the kernel's figures about this process.
double megabytesOf(const std::string& figure) {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with(figure)) return std::stod(line.substr(figure.size() + 1)) / 1024;
    }
    return 0;
}

class Evening : public Visit {
public:
    void begin() {
        mClock =
            static_cast<ManualClock*>(&Services::provide<Clock>(std::make_unique<ManualClock>()));
        the<PlotMgr>().isEnabled = false;
        startServer(PACKAGE_FOLDER, mClock->wallClock());
        logInAsHero(130);
        waitFor(FirstTown);
        for (const GamelevelRow* level : the<Tables>().TB_gamelevel.byId()) {
            if (!practice::isFirstFight(*level)) mDungeons.push_back(level->fubenID);
        }
    }

    void fight() {
        practice::earn(role(), Value::table({{"energy", StaminaAFight}}));
        travel(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
               Value::table({{"id", mDungeons[fights++ % mDungeons.size()]}}));
        the<UIMainMgr>().isAutoFight = true;
        the<UIMainMgr>().autoFight(false);
        const auto fight = practice::Fight::of(role());
        while (!fight->isAtPeace()) pass(1);
        pass(5);
        travel(protocolno::COMMON_SCENE_CHANGE, {});
    }

    void browse() {
        const std::vector<std::string> types = screensOfTheTown();
        for (int i = 0; i < ScreensBetweenFights; ++i) {
            the<ErrorTrap>().run("opening",
                                 [&] { the<UIMgr>().openByType(types[mOpened++ % types.size()]); });
            pass(2);
            the<UIMgr>().closeAll();
        }
    }

    int seconds = 0;
    std::size_t fights = 0;

private:
    /// With one picture a second, which is enough to bring all that is seen to the card.
    void pass(int count) {
        for (int step = 1; step <= count * StepsASecond; ++step) {
            if (step % StepsASecond == 0) {
                frame();
            } else {
                the<Director>().step();
            }
            the<Background>().finish();
            mClock->advance(Director::StepSeconds);
            server->step(Director::StepSeconds);
        }
        seconds += count;
    }

    void travel(int request, const Value& payload) {
        const int before = the<SceneMgr>().getSceneId();
        the<GnetMgr>().send(request, payload);
        for (int waited = 0; the<SceneMgr>().getSceneId() == before || !role().where.isShown;) {
            check(++waited < 60, "the hero does not arrive");
            pass(1);
        }
        pass(1);
    }

    ManualClock* mClock = nullptr;
    std::vector<int> mDungeons;
    std::size_t mOpened = 0;
};

}  // namespace

int main() {
    Evening evening;
    if (!evening.window) return std::puts("no OpenGL ES"), 0;
    evening.begin();
    std::printf("%8s %8s %10s %10s %10s %10s\n", "minutes", "fights", "held, MB", "most, MB",
                "heap, MB", "textures");
    for (int minutes = 0; minutes <= Minutes; minutes += MinutesALine) {
        while (evening.seconds < 60 * minutes) {
            evening.browse();
            evening.fight();
        }
        const auto heap = mallinfo2();
        std::printf("%8d %8zu %10.0f %10.0f %10.0f %10zu\n", minutes, evening.fights,
                    megabytesOf("VmRSS"), megabytesOf("VmHWM"),
                    static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20),
                    the<TextureCache>().count());
    }
}

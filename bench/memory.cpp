#include <malloc.h>

#include <cstdio>

#include "bench/Tour.h"
#include "engine/base/Background.h"
#include "engine/draw/TextureCache.h"
#include "practice/fight/Fight.h"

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

class Evening : public Tour {
public:
    void fight() {
        enterFight();
        const auto fight = practice::Fight::of(role());
        while (!fight->isAtPeace()) pass();
        wait(5);
        goHome();
    }

    void browse() {
        const std::vector<std::string> types = screensOfTheTown();
        for (int i = 0; i < ScreensBetweenFights; ++i) {
            the<ErrorTrap>().run("opening",
                                 [&] { the<UIMgr>().openByType(types[mOpened++ % types.size()]); });
            wait(2);
            the<UIMgr>().closeAll();
        }
    }

    int seconds() const { return mSteps / StepsASecond; }

private:
    void wait(int count) {
        for (int step = 0; step < count * StepsASecond; ++step) pass();
    }

    /// With the first picture of each scene, at which memory goes back, and then one a second,
    /// which is enough to bring all that is seen to the card.
    void pass() override {
        const bool isNewScene = mScene != the<Director>().scene();
        mScene = the<Director>().scene();
        if (++mSteps % StepsASecond == 0 || isNewScene) {
            frame();
        } else {
            the<Director>().step();
        }
        the<Background>().finish();
        letTimePass();
    }

    int mSteps = 0;
    const Scene* mScene = nullptr;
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
        while (evening.seconds() < 60 * minutes) {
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

/*
 * Watches for flashes while a Traveller plays the first chapter. After each step Film draws the
 * running scene into a small offscreen window and compares the new picture with the few it has
 * kept. Suddenness is worked out once for each picture, on its arrival, and the search for a flash
 * relies on it later. Without OpenGL ES the test is skipped.
 */
#include <gtest/gtest.h>

#include <deque>

#include "engine/base/Random.h"
#include "engine/draw/PictureFile.h"
#include "engine/platform/Window.h"
#include "engine/play/Seen.h"
#include "engine/scene/Director.h"
#include "tests/journey/Sight.h"
#include "tests/journey/Traveller.h"
#include "tests/support/HeardLog.h"
#include "tests/support/Packaged.h"

// With the sanitizers it would take too long.
#ifndef SANITIZED
namespace journey {
namespace {

using engine::Director;
using engine::Pixels;

/// Draws every step small, and fails at each flash: most of the picture changes and is soon back,
/// one of both from one step to the next. With PICTURES=folder in the environment its pictures are
/// written there.
class Film {
public:
    explicit Film(engine::Window& window) : mWindow(window) {}

    static constexpr int Width = 142;
    static constexpr int Height = 80;

    void takeStep();

private:
    struct Shot {
        std::int64_t step;
        Pixels pixels;
        /// Most of it is other than in the step before.
        bool isSudden = false;
    };

    static void tell(const Shot& before, const Shot& flash, const Shot& now);

    engine::Window& mWindow;
    std::deque<Shot> mLately;
};

int differenceAt(std::size_t place, const Pixels& a, const Pixels& b) {
    const auto brightness = [place](const Pixels& pixels) {
        // Adds up three of the four bytes of a pixel, so the brightness runs from 0 to 765.
        return pixels.bytes[place] + pixels.bytes[place + 1] + pixels.bytes[place + 2];
    };
    return std::abs(brightness(a) - brightness(b));
}

/// Whether most of the picture is another in `there`, and `back` as it was before.
bool isMostOfIt(const Pixels& before, const Pixels& there, const Pixels& back) {
    constexpr int LeastSeen = 72;
    std::size_t count = 0;
    for (std::size_t place = 0; place < before.bytes.size(); place += 4) {
        const int change = differenceAt(place, before, there);
        // A change of 90 counts only if the pixel ends less than 30 away from where it began.
        if (change > LeastSeen && differenceAt(place, before, back) < change / 3) ++count;
    }
    // Four bytes make a pixel, so for 142 by 80, which is 11360 pixels, more than 5680 have to
    // count.
    return count > before.bytes.size() / 4 / 2;
}

void Film::takeStep() {
    constexpr std::size_t LongestFlash = 12;
    engine::Scene* const scene = the<Director>().scene();
    if (scene == nullptr || !scene->isRunning()) return;
    mWindow.draw(*scene);
    Shot now{the<Director>().stepCount(), mWindow.picture()};
    if (!mLately.empty()) {
        const Pixels& last = mLately.back().pixels;
        // With the last picture given as `back` too, the return is always perfect and only the
        // size of the change decides.
        now.isSudden = isMostOfIt(last, now.pixels, last);
    }
    for (std::size_t next = 1; next < mLately.size(); ++next) {
        const Shot& before = mLately[next - 1];
        // If the new picture came suddenly, the flash is the one just before it, however slowly
        // that built up, and each older one is tried as the start. If not, the flash itself must
        // have come suddenly, and the picture may have faded back slowly.
        const Shot& flash = now.isSudden ? mLately.back() : mLately[next];
        const bool isSudden = now.isSudden || flash.isSudden;
        if (isSudden && isMostOfIt(before.pixels, flash.pixels, now.pixels)) {
            tell(before, flash, now);
            // The two references point into this list, so telling has to come first. Clearing it
            // ends the loop and keeps the same flash from being told again.
            mLately.clear();
        }
    }
    mLately.push_back(std::move(now));
    // A return is noticed only while the picture from before the flash is still kept, which is for
    // at most 12 drawn steps.
    if (mLately.size() > LongestFlash) mLately.pop_front();
}

void Film::tell(const Shot& before, const Shot& flash, const Shot& now) {
    ADD_FAILURE() << "it flashes between the steps " << before.step << " and " << now.step
                  << engine::whatIsShown();
    const char* folder = std::getenv("PICTURES");
    if (folder == nullptr) return;
    std::filesystem::create_directories(folder);
    for (const Shot* shot : {&before, &flash, &now}) {
        const std::string name = "flash-" + std::to_string(shot->step) + ".jpg";
        writePicture(std::filesystem::path(folder) / name, shot->pixels);
    }
}

TEST(FlashLongTest, NothingFlashesInTheFirstChapter) {
    const HeardLog log(HeardLog::WithoutDebug);
    PracticeGame game({.tables = packagedTables(),
                       .firstFights = true,
                       .smallTalk = true,
                       .strollers = true,
                       .now = practice::Calendar::timeOf("2024-05-06 09:00:00")});
    // The game and the server each draw their own chances, so both are seeded to make runs alike.
    the<engine::Random>().seed(1);
    game.server().chance().seed(1);
    const auto window = engine::Window::open(
        {.title = "film", .width = Film::Width, .height = Film::Height, .offscreen = true});
    if (!window) GTEST_SKIP() << "no OpenGL ES on this machine";

    Film film(*window);
    Traveller traveller(game, Temper::Hurried);
    try {
        traveller.makeHero();
        // Set only once the hero is made, so the film begins with the chapter. The film is
        // declared before the traveller and so outlives this reference to it.
        traveller.hands().onStep = [&film] { film.takeStep(); };
        traveller.playChapter(the<Tables>().TB_gamecharpter.byId().front()->charpterID);
    } catch (const Stuck& stuck) {
        // Getting stuck fails the test too, since the rest of the chapter would go unwatched.
        ADD_FAILURE() << traveller.diary().lastDeeds() << stuck.what() << engine::whatIsShown();
    }
}

}  // namespace
}  // namespace journey
#endif

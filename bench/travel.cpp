#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <thread>

#include "bench/Tour.h"
#include "engine/data/Json.h"

// What the ways into fights and back cost: how long the player waits from the server's word to the
// first picture, with the game at its real pace of 40 steps a second; whether a step of the fight
// itself holds the game up; and what the figures take. The process holds the practice server and
// the software renderer with all its textures too.

using namespace engine;
using namespace game;

namespace {

constexpr int Fights = 37;
constexpr int StepsAFight = 240;
/// A step that works for longer comes late.
constexpr double LongestWork = Director::StepSeconds;

/// What this thread has worked, whatever else the machine does.
double secondsWorked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

class Travels : public Tour {
public:
    /// From the server's word to the first picture of the next scene.
    double secondsToFight() {
        return paced([this] { enterFight(); });
    }
    double secondsToTown() {
        return paced([this] { goHome(); });
    }

    void fight() {
        for (int step = 0; step < StepsAFight; ++step) {
            pass();
            works.push_back(mWorked);
        }
    }

    /// Of each step of a fight.
    std::vector<double> works;

private:
    using Clock = std::chrono::steady_clock;

    template <class Travel>
    double paced(Travel travel) {
        mIsPaced = true;
        mDue = Clock::now();
        travel();
        mIsPaced = false;
        return std::chrono::duration<double>(mFirstPicture - mWord).count();
    }

    void pass() override {
        const auto begun = Clock::now();
        const double before = secondsWorked();
        const int scene = the<SceneMgr>().getSceneId();
        frame();
        mWorked = secondsWorked() - before;
        if (const int now = the<SceneMgr>().getSceneId(); now == -1 && scene != -1) {
            mWord = begun;
        } else if (now != scene) {
            mFirstPicture = Clock::now();
        }
        letTimePass();
        if (mIsPaced) std::this_thread::sleep_until(mDue += std::chrono::milliseconds(25));
    }

    bool mIsPaced = false;
    Clock::time_point mDue;
    Clock::time_point mWord;
    Clock::time_point mFirstPicture;
    double mWorked = 0;
};

double median(std::vector<double> values) {
    std::ranges::sort(values);
    return values[values.size() / 2];
}

double megabytesOfSheets() {
    const std::filesystem::path folder = std::filesystem::path(PACKAGE_FOLDER) / "res";
    double bytes = 0;
    const auto list = readJson(readWhole(folder / "armatures.json"));
    for (const auto& [place, figure] : list->entries()) {
        const Size size = pictureSize((folder / figure["file"].text()).replace_extension(".png"));
        bytes += 4 * size.width * size.height;
    }
    return bytes / (1 << 20);
}

}  // namespace

int main() {
    Travels travels;
    if (!travels.window) return std::puts("no OpenGL ES"), 0;
    travels.begin();
    std::vector<double> toFights;
    std::vector<double> toTowns;
    for (int i = 0; i < Fights; ++i) {
        toFights.push_back(travels.secondsToFight());
        travels.fight();
        toTowns.push_back(travels.secondsToTown());
    }
    std::printf("%-50s %8.2f\n", "into a fight, s", median(toFights));
    std::printf("%-50s %8.2f\n", "  the longest of them", std::ranges::max(toFights));
    std::printf("%-50s %8.2f\n", "back to town, s", median(toTowns));
    std::printf("%-50s %8.0f\n", "all figures' sheets as textures, MB", megabytesOfSheets());
    std::printf("%-50s %8.0f\n", "the process at its highest, MB", megabytesOf("VmHWM"));
    std::printf("%-50s %8zu\n", "steps of fights", travels.works.size());
    std::printf("%-50s %8ld\n", "  that worked over 25 ms",
                std::ranges::count_if(travels.works, [](double s) { return s > LongestWork; }));
    std::printf("%-50s %8.1f\n", "  the longest of them, ms",
                1000 * std::ranges::max(travels.works));
}

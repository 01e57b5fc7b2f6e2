/*
 * Sends the wanderer out under four accounts and fails when he gets stuck or when the log tells of
 * a failure. Each test only names its account; `wanderAs` reads the environment, builds the
 * practice game and the `Wanderer`, and counts the outings. The log is opened before the game, so
 * that the game's first lines are searched as well.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <iostream>

#include "engine/play/Seen.h"
#include "tests/journey/Wanderer.h"
#include "tests/support/HeardLog.h"
#include "tests/support/Packaged.h"

namespace journey {
namespace {

// Text that is no number counts as 0, so OUTINGS=abc makes no outing at all.
double fromEnvironment(const char* name, double otherwise) {
    const char* value = std::getenv(name);
    return value != nullptr ? std::atof(value) : otherwise;
}

/// A few outings, always the same. In the environment SEED=7 makes others, OUTINGS=100 makes more,
/// MINUTES=5 begins none after so long, and DIARY=1 tells each deed and each trick of the line.
void wanderAs(const std::string& account) {
    using Clock = std::chrono::steady_clock;
    constexpr double MinutesADay = 24 * 60;
    const double outings = fromEnvironment("OUTINGS", 12);
    const auto end =
        Clock::now() + std::chrono::duration<double>(60 * fromEnvironment("MINUTES", MinutesADay));
    const auto seed = static_cast<std::uint64_t>(fromEnvironment("SEED", 1));
    std::cout << "seed " << seed << std::endl;

    const HeardLog log(HeardLog::WithoutDebug);
    practice::Settings settings{.tables = packagedTables(),
                                .queue = 1,
                                .firstFights = true,
                                .smallTalk = true,
                                .strollers = true,
                                .now = practice::Calendar::timeOf("2024-05-06 09:00:00"),
                                .contestMinutes = 2};
    settings.backOffice.notice = "今日子时维护";
    PracticeGame game(settings);
    Wanderer wanderer(game, account, seed);
    try {
        // The clock is asked only between outings: MINUTES=0 still makes one, and a long one runs
        // past the end.
        for (int made = 0; made < outings && (made == 0 || Clock::now() < end); ++made) {
            wanderer.makeOuting();
        }
    } catch (const Stuck& stuck) {
        // Caught here so that the report is still printed and the log still searched; being stuck
        // ends the outings but not the test's checks.
        ADD_FAILURE() << wanderer.lastDeeds() << stuck.what() << engine::whatIsShown();
    }
    std::cout << wanderer.report();

    // The server traps its errors too.
    std::istringstream lines(log.text());
    for (std::string line; std::getline(lines, line);) {
        EXPECT_EQ(line.find(" failed: "), std::string::npos) << line;
        EXPECT_FALSE(line.starts_with("nobody answers")) << line;
    }
}

TEST(RestlessLongTest, NothingBringsANewHeroDown) {
    wanderAs("云游客");
}

TEST(RestlessLongTest, NothingBringsHero20Down) {
    wanderAs("hero20");
}

TEST(RestlessLongTest, NothingBringsHero60Down) {
    wanderAs("hero60");
}

TEST(RestlessLongTest, NothingBringsHero125Down) {
    wanderAs("hero125");
}

}  // namespace
}  // namespace journey

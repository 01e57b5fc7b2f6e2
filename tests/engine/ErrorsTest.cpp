/*
 * Checks that failures inside a guarded step are caught and reported with a text and a path, and
 * that a crash names its place before the program dies.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <map>
#include <set>
#include <string>

#include "engine/base/Errors.h"
#include "tests/support/HeardLog.h"

namespace engine {

// Sets drop repeats, so the second round adds nothing: two texts, but four paths, one for each
// line that throws.
TEST(ErrorsTest, FaultsWithTheSameTextAreToldApartByWhereTheyWere) {
    const std::map<int, int> rows;
    std::set<std::string> texts, paths;
    ErrorTrap trap;
    trap.setReport([&](const std::string& text, const std::string& path) {
        texts.insert(text);
        paths.insert(path);
    });
    for (int time = 0; time < 2; ++time) {
        trap.run("step", [&] { rows.at(1); });
        trap.run("step", [&] { rows.at(1); });
        trap.run("step", [&] { throw Error("a mistake"); });
        trap.run("step", [&] { throw Error("a mistake"); });
    }
    EXPECT_EQ(texts.size(), 2);
    EXPECT_EQ(paths.size(), 4);
}

TEST(ErrorsTest, AnErrorInAReportIsLoggedAndNotReportedInItsTurn) {
    const HeardLog log;
    int reports = 0;
    ErrorTrap trap;
    trap.setReport([&](const std::string&, const std::string&) {
        // The limit of 5 ends the test even if reports were to call each other.
        if (++reports < 5) trap.run("report", [] { throw Error("no line"); });
    });
    trap.run("step", [] { throw Error("a mistake"); });
    EXPECT_EQ(reports, 1);
    EXPECT_NE(log.text().find("error: no line"), std::string::npos);
}

// The sanitizers have a way of their own.
#ifndef SANITIZED
TEST(ErrorsTest, ACrashSaysWhereItWasAndEndsTheProgramAsEver) {
    const auto crash = [] {
        // Nobody wants this one's core dump.
        const rlimit none{};
        // The crash runs in a child process of its own, so neither the limit nor the signal
        // touches the other tests.
        setrlimit(RLIMIT_CORE, &none);
        tellOfCrashes();
        std::raise(SIGSEGV);
    };
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGSEGV), "engine_tests\\(");
}
#endif

}  // namespace engine

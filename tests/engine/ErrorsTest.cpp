#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <map>
#include <set>
#include <string>

#include "engine/base/Errors.h"

namespace engine {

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
    }
    EXPECT_EQ(texts.size(), 1);
    EXPECT_EQ(paths.size(), 2);
}

// The sanitizers have a way of their own.
#ifndef SANITIZED
TEST(ErrorsTest, ACrashSaysWhereItWasAndEndsTheProgramAsEver) {
    const auto crash = [] {
        // Nobody wants this one's core dump.
        const rlimit none{};
        setrlimit(RLIMIT_CORE, &none);
        tellOfCrashes();
        std::raise(SIGSEGV);
    };
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGSEGV), "engine_tests\\(");
}
#endif

}  // namespace engine

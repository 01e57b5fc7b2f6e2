#include <gtest/gtest.h>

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

}  // namespace engine

/*
 * Checks how a string with colour marks is cut into runs of text, each with its colour.
 */
#include <gtest/gtest.h>

#include "src/ui/common/ColouredText.h"

namespace game {
namespace {

TEST(ColouredTextTest, IsCutAtItsMarks) {
    // Six digits make a colour, so the 2 after ffd400 is text.
    const auto runs = colouredRunsOf("#0xFFFFFF是否花费#0xffd4002#元宝##0xZZZZZZ?");
    ASSERT_EQ(runs.size(), 4u);
    EXPECT_EQ(runs[0].text, "是否花费");
    EXPECT_EQ(runs[1].text, "2");
    EXPECT_EQ(runs[1].color, (engine::Color{0xff, 0xd4, 0}));
    EXPECT_EQ(runs[2].text, "元宝");
    EXPECT_EQ(runs[2].color, engine::Color{});
    EXPECT_EQ(runs[3].text, "0xZZZZZZ?") << "no colour, so it stands as it is";
}

}  // namespace
}  // namespace game

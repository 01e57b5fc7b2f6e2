/*
 * Tiles a 96 by 96 picture over 240 by 144: three columns by two rows give six tiles, the last
 * only 240 - 192 = 48 wide.
 */
#include "src/ui/common/fillAllSreen.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

TEST_F(ScreenTest, TilesAreCutAtTheLastColumnAndRow) {
    // The picture is 96 by 96.
    const auto tiles = useImageFillAllSreen("res/pieces/slot.png", {240, 144});
    ASSERT_EQ(tiles->children().size(), 6u);
    const engine::Node& last = *tiles->children().back();
    EXPECT_EQ(last.contentSize().width, 48);
    EXPECT_EQ(last.x(), 264);
    EXPECT_EQ(last.y(), 72);
}

}  // namespace
}  // namespace game

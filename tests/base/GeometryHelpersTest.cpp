/*
 * Checks where walks cross walls and box outlines, which points belong to an outline, and how
 * depth is halved for drawing and doubled back. The crossing table is asked twice per row, for the
 * nearest and the farthest hit. A default Crossing stands for no hit.
 */
#include <gtest/gtest.h>

#include "src/base/GeometryHelpers.h"

namespace game {

TEST(GeometryHelpersTest, FindsWhereAWalkMeetsABlock) {
    // Rects are x, y, width, height, so {5, 0, 10, 10} spans x 5 to 15. The slanting walk rises 1
    // per 2 steps right and meets the sides at y 2.5 and 7.5. Near and far count from the walk's
    // start, so walking back swaps them.
    struct {
        const char* what;
        Segment walk;
        engine::Rect rect;
        Crossing nearest, farthest;
    } const cases[] = {
        {"ends inside", {{0, 0}, {10, 0}}, {5, -5, 10, 10}, {true, {5, 0}}, {true, {5, 0}}},
        {"passes through", {{0, 5}, {20, 5}}, {5, 0, 10, 10}, {true, {5, 5}}, {true, {15, 5}}},
        {"passes back", {{20, 5}, {0, 5}}, {5, 0, 10, 10}, {true, {15, 5}}, {true, {5, 5}}},
        {"along a side", {{0, 0}, {20, 0}}, {5, 0, 10, 10}, {true, {5, 0}}, {true, {15, 0}}},
        {"slanting", {{0, 0}, {20, 10}}, {5, 0, 10, 10}, {true, {5, 2.5f}}, {true, {15, 7.5f}}},
        {"past a corner", {{0, 8}, {8, 16}}, {5, 0, 10, 10}, {}, {}},
        {"inside", {{6, 1}, {7, 2}}, {5, 0, 10, 10}, {}, {}},
        {"on the spot", {{5, 5}, {5, 5}}, {5, 0, 10, 10}, {}, {}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(isSegmentRectIntersect(c.walk, c.rect, Hit::Nearest), c.nearest) << c.what;
        EXPECT_EQ(isSegmentRectIntersect(c.walk, c.rect, Hit::Farthest), c.farthest) << c.what;
    }
}

TEST(GeometryHelpersTest, OfASharedStretchTheNearestEndCounts) {
    const Segment wall{{10, 0}, {20, 0}};
    // This walk starts on the wall, so its own start is the nearest shared point.
    EXPECT_EQ(isVHSegmentIntersect({{12, 0}, {30, 0}}, wall), (Crossing{true, {12, 0}}));
    EXPECT_EQ(isVHSegmentIntersect({{0, 0}, {15, 0}}, wall), (Crossing{true, {10, 0}}));
    EXPECT_EQ(isVHSegmentIntersect({{0, 1}, {15, 1}}, wall), Crossing{});
}

TEST(GeometryHelpersTest, AWalkThatMissesAnEndByLessThanAFloatCanTellDoesNotCross) {
    // It passes 0.00005 to the right of the wall's end.
    const Segment walk{{3000, 99.999f}, {3001, 119.999f}};
    // Floats near 3000 lie about 0.00024 apart, so a crossing point stored as a float would round
    // to x 3000 and seem to touch both walls.
    EXPECT_FALSE(isVHSegmentIntersect(walk, {{2980, 100}, {3000, 100}}));
    EXPECT_TRUE(isVHSegmentIntersect(walk, {{3000, 100}, {3020, 100}}));
}

TEST(GeometryHelpersTest, TheOutlineBelongsToABoxUnlessExcluded) {
    const engine::Rect box{0, 0, 10, 10};
    EXPECT_TRUE(isRectContainPoint(box, {10, 10}));
    EXPECT_FALSE(isRectContainPoint(box, {10, 10}, false));
    EXPECT_TRUE(isRectSegmentsContainPoint(box, {5, 10}));
    EXPECT_FALSE(isRectSegmentsContainPoint(box, {5, 5}));
    EXPECT_FALSE(isRectSegmentsContainPoint(box, {10, 11}));
}

TEST(GeometryHelpersTest, DepthIsDrawnAtHalfScale) {
    const PlaneVector map = getMapPositionAbout({0, 10}, 4);
    EXPECT_EQ(map.vector, (engine::Point{0, 5}));
    EXPECT_DOUBLE_EQ(map.length, 2);
    EXPECT_EQ(getFacePositionAbout({0, 5}).vector, (engine::Point{0, 10}));
    // A zero vector has no ratio to scale the length by; the result must be 0, not a division of 0
    // by 0.
    EXPECT_EQ(getMapPositionAbout({0, 0}, 4).length, 0);
}

}  // namespace game

/*
 * Checks the ground that entities walk on: which tiles are blocked, where a straight move ends,
 * which tiles hang together and how a walk leads round obstacles. Most maps are drawn as text and
 * turned into tiles by drawn(). The tiles are the shared state: moves and searches read them as
 * they are, while the areas are worked out from them and stay as they were until they are updated.
 * The last tests repeat moves and walks at random over rubble and check rules instead of single
 * results.
 */
#include <gtest/gtest.h>

#include <random>
#include <ranges>

#include "src/tables/Tables.h"
#include "src/world/ground/APath.h"
#include "src/world/ground/Ground.h"

namespace game {
namespace {

using engine::Point;
using Way = std::vector<Point>;

/// The walkable tiles as they are seen, '#' for a blocked one. The lower left one is (1, 1), so the
/// ground begins at the point (0, 0), and tiles are 20 wide and deep.
TileHandler drawn(const std::vector<std::string>& rows) {
    const int depth = static_cast<int>(rows.size());
    // The two corners listed here become the frame around the drawing. A map of 8 by 5 gets (0, 0)
    // and (9, 6), which leaves the columns 1 to 8 and the rows 1 to 5 to walk on.
    std::vector<Tile> blocked{{0, 0}, {static_cast<int>(rows[0].size()) + 1, depth + 1}};
    // The last string is the row nearest to y = 0, so the rows are counted from the end.
    for (int row = 1; const std::string& line : rows | std::views::reverse) {
        for (int column = 1; const char tile : line) {
            if (tile == '#') blocked.push_back({column, row});
            ++column;
        }
        ++row;
    }
    return TileHandler(blocked);
}

// Nothing is returned when the move cannot even begin, which is not the same as a stop at the
// starting point.
std::optional<Point> stopOf(const Ground& ground, Point from, Point to) {
    const auto reach = ground.getValidPoint(from, to);
    return reach ? std::optional(reach->point) : std::nullopt;
}

TEST(GroundTest, TheOutermostListedTilesAreTheFrame) {
    ScenesGridAndDistributeDataRow row;
    row.gridWidth = 10;
    row.gridEventData["notAllowToWalk"] = {{2, 1}, {50, 12}, {7, 5}, {7, 5}};
    Ground ground(&row);
    TileHandler& tiles = ground.tiles();
    // The frame takes the columns 2 and 50 and the rows 1 and 12. Inside are the columns 3 to 49,
    // 10 wide, from x = 20 to 490, and the rows 2 to 11, 20 deep, from y = 20 to 220.
    EXPECT_EQ(tiles.bigRect(), (engine::Rect{20, 20, 470, 200}));
    EXPECT_TRUE(tiles.isBlockTile({2, 6}));
    EXPECT_TRUE(tiles.isBlockTile({9, 40}));
    EXPECT_FALSE(tiles.isBlockTile({3, 2}));

    // The count of this tile goes 1, 2, 1, 0, 0, 1. If it fell below 0, the last addBlock would
    // only bring it back to 0 and the tile would stay open.
    tiles.addBlock({7, 5});
    tiles.removeBlock({7, 5});
    EXPECT_TRUE(tiles.isBlockTile({7, 5})) << "the map's own block stays";
    tiles.removeBlock({7, 5});
    EXPECT_FALSE(tiles.isBlockTile({7, 5})) << "listed twice, counted once";
    tiles.removeBlock({7, 5});
    tiles.addBlock({7, 5});
    EXPECT_TRUE(tiles.isBlockTile({7, 5})) << "no count below 0";
}

TEST(GroundTest, WithoutAUsableRowItIsTheUsualOpenOne) {
    const engine::Rect usual{20, 20, 1960, 360};
    EXPECT_EQ(Ground().tiles().bigRect(), usual);
    // Neither the sizes 0 and -3 nor a frame this large can be used, so the usual ground takes
    // their place.
    EXPECT_EQ(TileHandler({{1, 1}, {900'000, 900'000}}, 0, -3).bigRect(), usual);
    // A rectangle grows outwards to whole tiles: -30 becomes -40, the right edge stays at 100, and
    // the depth of 55 becomes 60.
    EXPECT_EQ(Ground(engine::Rect{-30, 0, 130, 55}).tiles().bigRect(),
              (engine::Rect{-40, 0, 140, 60}));
}

TEST(GroundTest, APointOnAGridLineBelongsToAFreeTile) {
    const struct {
        std::vector<std::string> rows;
        Point point;
        Tile tile;
    } cases[] = {
        {{"..", ".."}, {20, 10}, {2, 1}}, {{"..", ".#"}, {20, 10}, {1, 1}},
        {{"#.", ".."}, {10, 20}, {1, 1}}, {{"..", ".."}, {20, 20}, {2, 2}},
        {{".#", ".."}, {20, 20}, {2, 1}}, {{".#", ".#"}, {20, 20}, {1, 2}},
        {{"##", ".#"}, {20, 20}, {1, 1}}, {{"##", "##"}, {20, 20}, {2, 2}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(drawn(c.rows).getTilePoint(c.point), c.tile) << c.rows[0] << "/" << c.rows[1];
    }
}

TEST(GroundTest, AStraightMoveStopsSlidesOrGrazes) {
    // In points, the wall of three tiles reaches from x = 40 to 100 and from y = 60 to 80. The
    // tiles (5, 3) and (6, 2) touch only at the point (100, 40), and no move slips through there.
    const Ground ground(drawn({
        "........",
        "..###...",
        "....#.#.",
        ".....#..",
        "........",
    }));
    const struct {
        const char* what;
        Point from, to;
        // A move that starts on a wall and presses into it keeps the part that runs along the
        // wall: from (40, 70) towards (50, 75) only the 5 in depth remain. One that meets a wall
        // on its way stops there without sliding.
        std::optional<Point> stop;
    } cases[] = {
        {"free", {10, 10}, {150, 15}, Point{150, 15}},
        {"into a wall", {10, 70}, {150, 70}, Point{40, 70}},
        {"out of the frame", {10, 10}, {-30, 30}, Point{0, 15}},
        {"grazing one corner", {30, 70}, {50, 90}, Point{50, 90}},
        {"at a corner ahead", {30, 50}, {50, 70}, Point{40, 60}},
        {"between two corners", {90, 30}, {110, 50}, Point{100, 40}},
        {"along a wall, up to the one across", {10, 60}, {150, 60}, Point{80, 60}},
        {"along a wall and past it", {10, 80}, {150, 80}, Point{150, 80}},
        {"from a wall into it", {40, 70}, {60, 70}, std::nullopt},
        {"from a wall aslant into it", {40, 70}, {50, 75}, Point{40, 75}},
        {"from a wall aslant away", {40, 70}, {20, 75}, Point{20, 75}},
        {"from a corner aslant away", {40, 60}, {20, 50}, Point{20, 50}},
        {"aslant into the frame", {50, 0}, {60, -5}, Point{60, 0}},
        {"into the frame's corner", {0, 0}, {-5, -5}, std::nullopt},
        {"at a corner, the longer slide", {40, 60}, {50, 65}, Point{50, 60}},
        {"at a corner, of equal slides the vertical", {40, 60}, {50, 70}, Point{40, 70}},
        {"out of a blocked tile", {50, 70}, {150, 70}, Point{100, 70}},
        {"within a blocked tile", {50, 70}, {55, 70}, std::nullopt},
        {"in from outside", {-30, 10}, {50, 10}, Point{0, 10}},
    };
    for (const auto& c : cases) EXPECT_EQ(stopOf(ground, c.from, c.to), c.stop) << c.what;
}

TEST(GroundTest, TheViewHoldsAMoveAcrossButNotInDepth) {
    const Ground ground;
    // The view spans x = 100 to 500. Its depth of 0 to 10 has no effect, although these moves lie
    // at 100 and beyond.
    const engine::Rect view{100, 0, 400, 10};
    const auto reach = ground.getValidPoint({400, 100}, {600, 100}, view);
    ASSERT_TRUE(reach);
    EXPECT_EQ(reach->point, (Point{500, 100}));
    // The share is the part of the way that was made, here 100 of 200.
    EXPECT_EQ(reach->share, 0.5);
    // Only x is held at 500; the depth still goes all the way to 200.
    EXPECT_EQ(ground.getValidPoint({400, 100}, {600, 200}, view)->point, (Point{500, 200}));
    EXPECT_FALSE(ground.getValidPoint({500, 100}, {600, 100}, view));
    // Whoever is outside is not drawn in.
    EXPECT_EQ(ground.getValidPoint({900, 100}, {850, 100}, view)->point, (Point{850, 100}));
    EXPECT_FALSE(ground.getValidPoint({900, 100}, {950, 100}, view));
}

TEST(GroundTest, TilesThatOnlyTouchAtACornerAreApartUntilTheAreasAreUpdated) {
    Ground ground(drawn({"..#.", ".#.."}));
    AreaHandler& areas = ground.areas();
    EXPECT_EQ(areas.area(), 2);
    EXPECT_FALSE(areas.isSameArea({2, 2}, {3, 1}));
    // The goal lies in another area, so the way is a plain straight move, which ends at the edge
    // of the blocked tile (2, 1).
    EXPECT_EQ(ground.getPaths({10, 10}, {70, 10}), (Way{{20, 10}}))
        << "straight, as far as it gets";

    ground.tiles().removeBlock({3, 2});
    // The tiles have changed but the areas have not been told yet.
    EXPECT_EQ(areas.area(), 2);
    areas.updateWithRemoveBarrier();
    EXPECT_EQ(areas.area(), 1);
    EXPECT_EQ(ground.getPaths({10, 10}, {70, 10}).back(), (Point{70, 10}));

    ground.tiles().addBlock({2, 2});
    // This update joins areas but does not part them. The column 2 is now closed, yet both sides
    // still count as one area, so the search runs and finds nothing.
    areas.updateWithRemoveBarrier();
    EXPECT_TRUE(areas.isSameArea({1, 1}, {4, 1}));
    EXPECT_EQ(ground.getPaths({10, 10}, {70, 10}), Way()) << "searched for in vain";
}

TEST(GroundTest, AWalkGoesRoundObstaclesFromCornerToCorner) {
    const Ground ground(drawn({
        ".......",
        "...#...",
        "...#...",
        "...#...",
    }));
    EXPECT_EQ(ground.getPaths({10, 10}, {10, 10}), Way());
    EXPECT_EQ(ground.getPaths({10, 10}, {50, 70}), (Way{{50, 70}}));
    EXPECT_EQ(ground.getPaths({10, 10}, {70, 10}), (Way{{60, 10}})) << "to a blocked place";
    // A way that had to be searched for begins with the starting point, unlike the straight ones
    // above. It turns at corners of tiles, here at the wall's upper ends (60, 60) and (80, 60).
    EXPECT_EQ(ground.getPaths({10, 10}, {130, 10}),
              (Way{{10, 10}, {40, 20}, {60, 60}, {80, 60}, {120, 20}, {130, 10}}));
}

TEST(GroundTest, OfTwoEqualWaysTheSearchTakesTheOneItSawLast) {
    const TileHandler tiles = drawn({"...", ".#.", "..."});
    // Both ways round the middle are two slanting steps long. A slanting step may pass the corner
    // of one blocked tile.
    EXPECT_EQ(APath::getPaths(tiles, {1, 2}, {3, 2}), (std::vector<Tile>{{1, 2}, {2, 1}, {3, 2}}));
    EXPECT_EQ(APath::getPaths(tiles, {2, 1}, {2, 3}), (std::vector<Tile>{{2, 1}, {1, 2}, {2, 3}}));
}

/// Far from the origin, where floats are coarse, with a fifth of all tiles blocked.
class RubbleTest : public testing::Test {
protected:
    RubbleTest() {
        for (int i = 0; i < 90; ++i)
            ground.tiles().addBlock(ground.tiles().getTilePoint(anywhere()));
        // Blocks added after the ground was made do not reach the areas by themselves, and the
        // walks below compare against the areas.
        ground.areas().update();
    }
    float between(float least, float most) {
        return std::uniform_real_distribution<float>(least, most)(chance);
    }
    Point anywhere() { return {between(3000, 3800), between(20, 220)}; }
    // Draws again until the tile is free. The ground has 40 by 10 tiles and at most 90 are
    // blocked, so this soon ends.
    Point somewhereFree() {
        const Point point = anywhere();
        return ground.tiles().isBlockTileWithPoint(point) ? somewhereFree() : point;
    }
    /// Every point of the line lies on free ground, give or take the width of a hair.
    bool isFree(Point from, Point to) const {
        for (int i = 0; i <= 50; ++i) {
            const Point point = from + (to - from) * (static_cast<float>(i) / 50);
            const auto isBlocked = [&](float x, float y) {
                return ground.tiles().isBlockTileWithPoint(point + Point{x, y} * 0.01f);
            };
            // A point counts as blocked only if all four spots around it are. On the edge of a
            // wall two of them lie on the free side, so gliding along it is allowed.
            if (isBlocked(1, 1) && isBlocked(1, -1) && isBlocked(-1, 1) && isBlocked(-1, -1)) {
                return false;
            }
        }
        return true;
    }

    // The fixed seed gives the same rubble and the same moves on each run, so the number in a
    // failure message can be followed again.
    std::mt19937 chance{7};
    Ground ground{engine::Rect{3000, 20, 800, 200}};
};

TEST_F(RubbleTest, NoMoveEndsInAWallOrPassesOne) {
    Point at = somewhereFree();
    for (int i = 0; i < 5000; ++i) {
        // Whole steps of 10 meet many corners and edges exactly.
        const Point loose = at + Point{between(-60, 60), between(-40, 40)};
        const Point snapped{std::round(loose.x / 10) * 10, std::round(loose.y / 10) * 10};
        // One move in three goes to a loose point, the others to a multiple of 10, which is a
        // tile's edge or middle. A move that cannot begin leaves the walker where he is.
        const Point stop = stopOf(ground, at, i % 3 == 0 ? loose : snapped).value_or(at);
        ASSERT_FALSE(ground.tiles().isBlockTileWithPoint(stop)) << "move " << i;
        ASSERT_TRUE(isFree(at, stop)) << "move " << i;
        // The next move starts where this one ended, often right on a wall or a corner.
        at = stop;
    }
}

TEST_F(RubbleTest, EveryPlaceOfOneAreaIsReachedOverFreeGround) {
    for (int i = 0; i < 200; ++i) {
        Point at = somewhereFree();
        const Point goal = somewhereFree();
        const bool isReachable = ground.areas().isSameArea(ground.tiles().getTilePoint(at),
                                                           ground.tiles().getTilePoint(goal));
        for (const Point next : ground.getPaths(at, goal)) {
            ASSERT_TRUE(isFree(at, next)) << "walk " << i;
            at = next;
        }
        // This holds both ways: a goal in the same area must be reached exactly, and one in
        // another area must not be reached.
        ASSERT_EQ(at == goal, isReachable) << "walk " << i;
    }
}

}  // namespace
}  // namespace game

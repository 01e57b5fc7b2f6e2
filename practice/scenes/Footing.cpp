/*
 * Converts between tiles and points on a map and finds where a role can stand. Tiles count from 1,
 * while points are measured in the units of `gridWidth` and `gridHeight`. `withinMap` just pulls a
 * point inside the border; `footingOn` does that first, then gathers the tiles to avoid and, if
 * the wish falls on one, searches the whole inside for a better tile. On a map without a ground
 * row, both hand the point back unchanged.
 */
#include "practice/scenes/Footing.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

namespace practice {

namespace {

using engine::Point;
using game::GridCell;
using GroundRow = game::ScenesGridAndDistributeDataRow;

/// How many tiles an arrival keeps clear of a door, and of what stands in the way.
constexpr int DoorMargin = 3;
constexpr int BarrierMargin = 1;

const std::vector<GridCell>& wallsOf(const GroundRow& ground) {
    // Two opposite corners are enough, because `insideOf` reads only the extremes. These give
    // columns 2 to 99 and rows 2 to 19.
    static const std::vector<GridCell> usual = {{1, 1}, {100, 20}};
    const auto walls = ground.gridEventData.find("notAllowToWalk");
    return walls == ground.gridEventData.end() || walls->second.empty() ? usual : walls->second;
}

/// The lowest and the highest tile inside the border.
std::pair<GridCell, GridCell> insideOf(const GroundRow& ground) {
    // `minmax` must not get an empty range, which is why `wallsOf` falls back on the usual walls.
    const auto [left, right] = std::ranges::minmax(wallsOf(ground), {}, &GridCell::column);
    const auto [bottom, top] = std::ranges::minmax(wallsOf(ground), {}, &GridCell::row);
    return {{left.column + 1, bottom.row + 1}, {right.column - 1, top.row - 1}};
}

Point centreOf(const GroundRow& ground, GridCell tile) {
    // At a width of 40, tile 3 reaches from 80 to 120, and its middle is 100.
    return {(static_cast<float>(tile.column) - 0.5f) * static_cast<float>(ground.gridWidth),
            (static_cast<float>(tile.row) - 0.5f) * static_cast<float>(ground.gridHeight)};
}

GridCell tileAt(const GroundRow& ground, Point point) {
    // The way back from `centreOf`: 100 at a width of 40 gives 2, plus 1 is tile 3. A size of 0 in
    // the table must not divide.
    return {static_cast<int>(point.x) / std::max(ground.gridWidth, 1) + 1,
            static_cast<int>(point.y) / std::max(ground.gridHeight, 1) + 1};
}

/// Walls, doors, traps and what barriers block.
std::set<GridCell> tilesToAvoid(const game::Tables& tables, const GroundRow& ground) {
    std::set<GridCell> avoided;
    // The margin goes round all sides, so a single door tile with a margin of 3 blocks 7 by 7
    // tiles.
    const auto avoid = [&](GridCell corner, int columns, int rows, int margin) {
        for (int x = -margin; x < columns + margin; ++x) {
            for (int y = -margin; y < rows + margin; ++y) {
                avoided.insert({corner.column + x, corner.row + y});
            }
        }
    };
    for (const auto& [event, tiles] : ground.gridEventData)
        avoided.insert(tiles.begin(), tiles.end());
    for (const game::DoorPlace& door : ground.doorDistributeData) {
        for (const GridCell tile : door.grids) avoid(tile, 1, 1, DoorMargin);
    }
    for (const auto& [tile, place] : ground.barrierDistributeData) {
        const game::BarrierRow* barrier = tables.TB_barrier.find(place.id);
        if (barrier == nullptr || !barrier->obstructArea) continue;
        const auto [columns, rows] = *barrier->obstructArea;
        // The offset is in points, not tiles, so it is added to the tile's middle and the result
        // is turned into a tile again.
        const GridCell anchor = tileAt(ground, centreOf(ground, tile) + barrier->obstructOffset);
        // Columns are centred on the anchor, while rows count up from it. Five columns at anchor
        // 10 cover 8 to 12, and 7 to 13 with the margin.
        avoid({anchor.column - columns / 2, anchor.row}, columns, rows, BarrierMargin);
    }
    return avoided;
}

}  // namespace

Point middleOf(const game::Tables& tables, int map, GridCell tile) {
    const GroundRow* ground = tables.ScenesGridAndDistributeData.find(map);
    return ground != nullptr ? centreOf(*ground, tile) : Point();
}

Point withinMap(const game::Tables& tables, int map, Point point) {
    const GroundRow* ground = tables.ScenesGridAndDistributeData.find(map);
    if (ground == nullptr) return point;
    const auto [lowest, highest] = insideOf(*ground);
    const Point low = centreOf(*ground, lowest);
    const Point high = centreOf(*ground, highest);
    // If the walls leave no inside, `low` lies above `high` and wins; `std::clamp` does not allow
    // such bounds.
    return {std::max(low.x, std::min(point.x, high.x)), std::max(low.y, std::min(point.y, high.y))};
}

Point footingOn(const game::Tables& tables, int map, Point wish) {
    const GroundRow* ground = tables.ScenesGridAndDistributeData.find(map);
    if (ground == nullptr) return wish;
    wish = withinMap(tables, map, wish);
    const std::set<GridCell> avoided = tilesToAvoid(tables, *ground);
    if (!avoided.contains(tileAt(*ground, wish))) return wish;

    const auto [lowest, highest] = insideOf(*ground);
    // Should every tile be one to avoid, the wish within the border remains the answer.
    Point nearest = wish;
    float least = std::numeric_limits<float>::max();
    for (int column = lowest.column; column <= highest.column; ++column) {
        for (int row = lowest.row; row <= highest.row; ++row) {
            const Point centre = centreOf(*ground, {column, row});
            // A step aside is better than one into the depth, where the ground is narrow.
            const float way = std::hypot(centre.x - wish.x, 4 * (centre.y - wish.y));
            // With square tiles, three columns aside count 3 and one row counts 4, so the step
            // aside wins. Among equals the first one found stays.
            if (way >= least || avoided.contains({column, row})) continue;
            least = way;
            nearest = centre;
        }
    }
    return nearest;
}

}  // namespace practice

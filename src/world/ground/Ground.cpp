/*
 * Builds the grid of a map from its table row or around a box, and measures how far a straight
 * move gets on it, as a point and as a share of the way asked for.
 */
#include "src/world/ground/Ground.h"

#include <algorithm>
#include <cmath>

#include "src/tables/Tables.h"

namespace game {

using engine::Point;
using engine::Rect;

namespace {

TileHandler gridOf(const ScenesGridAndDistributeDataRow* row) {
    if (!row) return TileHandler();
    const auto blocked = row->gridEventData.find("notAllowToWalk");
    return TileHandler(blocked == row->gridEventData.end() ? std::vector<Tile>() : blocked->second,
                       row->gridWidth, row->gridHeight);
}

TileHandler gridAround(const Rect& walkable) {
    const auto before = [](float edge) {
        return static_cast<int>(std::floor(edge / TileHandler::DefaultTileSize));
    };
    const auto behind = [](float edge) {
        return static_cast<int>(std::ceil(edge / TileHandler::DefaultTileSize)) + 1;
    };
    return TileHandler(
        {Tile{before(walkable.x), before(walkable.y)},
         Tile{behind(walkable.x + walkable.width), behind(walkable.y + walkable.height)}});
}

}  // namespace

Ground::Ground(const ScenesGridAndDistributeDataRow* row) : Ground(gridOf(row)) {}

Ground::Ground(const Rect& walkable) : Ground(gridAround(walkable)) {}

// mAreas reads the tiles as soon as it is made, so mTiles has to stay declared before it.
Ground::Ground(TileHandler tiles) : mTiles(std::move(tiles)) {}

std::optional<Ground::Reach> Ground::getValidPoint(Point from, Point to,
                                                   const std::optional<Rect>& view) const {
    Point aim = to;
    if (view) {
        // With a view from 0 to 800, a move from 900 to 1000 aims at 900: the start widens the
        // limits, so nobody is pulled back in.
        aim.x =
            std::clamp(to.x, std::min(view->x, from.x), std::max(view->x + view->width, from.x));
    }
    const std::optional<Point> reached = mPaths.getPoint(from, aim);
    if (!reached || reached == from) return std::nullopt;
    // Measured against the point asked for, not the aim: from 100 to 1100, held by the view at
    // 600, gives 0.5.
    const double share = distanceBetween(from, *reached) / distanceBetween(from, to);
    return Reach{*reached, std::min(share, 1.0)};
}

}  // namespace game

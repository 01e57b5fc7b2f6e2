#pragma once

#include <optional>
#include <vector>

#include "src/base/GeometryHelpers.h"
#include "src/world/ground/Tile.h"

namespace game {

class AreaHandler;
class TileHandler;

/// Answers how far a straight move gets, which is asked every step and never searches, and by which
/// way one walks to a place, which searches only when the straight line is blocked and a way is
/// known to exist.
class PathHandler {
public:
    /// Both outlive it.
    PathHandler(const TileHandler& tiles, const AreaHandler& areas)
        : mTiles(tiles), mAreas(areas) {}

    /// The points to walk to one after the other; empty when there is no walk. A way around
    /// obstacles begins with `from`. Towards a place that cannot be reached one walks straight as
    /// far as one gets.
    std::vector<engine::Point> getPaths(engine::Point from, engine::Point to) const;
    /// Where a straight move ends, sliding along a wall that it starts at; none when it cannot
    /// start. Whoever stands in a blocked tile only gets to the first free point on his way.
    std::optional<engine::Point> getPoint(engine::Point from, engine::Point to) const;

private:
    bool isBlockEndTile(Tile start, Tile end) const;
    std::optional<engine::Point> getEndPointWithOffset(const Segment& move, Tile start) const;
    std::optional<engine::Point> getEndPointAtVertext(const Segment& move, Tile start,
                                                      Tile next) const;
    std::vector<Tile> freeTilesAt(engine::Point vertex, Tile start) const;
    std::optional<engine::Point> getPointWithStartInvalid(const Segment& move) const;
    std::vector<engine::Point> getFinalWayPoints(const Segment& move,
                                                 const std::vector<Tile>& turns) const;
    engine::Point cornerFacing(Tile tile, Tile other) const;

    const TileHandler& mTiles;
    const AreaHandler& mAreas;
};

}  // namespace game

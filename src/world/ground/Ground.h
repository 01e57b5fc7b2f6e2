#pragma once

#include <optional>
#include <vector>

#include "engine/base/Geometry.h"
#include "src/world/ground/AreaHandler.h"
#include "src/world/ground/PathHandler.h"
#include "src/world/ground/TileHandler.h"

namespace game {

struct ScenesGridAndDistributeDataRow;

/// Where one can walk on one map, and by which way: its grid, its areas and the path finding over
/// both. A stage owns one. It knows points and tiles, but nobody who stands on them.
class Ground {
public:
    /// How far a straight move gets.
    struct Reach {
        engine::Point point;
        /// Of the way that was asked for, above 0 and at most 1.
        double share = 1;
    };

    /// The ground of a scene; without a row, an open one of the usual size.
    explicit Ground(const ScenesGridAndDistributeDataRow* row = nullptr);
    /// Open ground that covers `walkable`.
    explicit Ground(const engine::Rect& walkable);
    explicit Ground(TileHandler tiles);
    Ground(const Ground&) = delete;
    Ground& operator=(const Ground&) = delete;

    TileHandler& tiles() { return mTiles; }
    const TileHandler& tiles() const { return mTiles; }
    /// As they were when the ground was made, until they are updated.
    AreaHandler& areas() { return mAreas; }

    /// The points to walk to one after the other; empty when there is no walk. See `PathHandler`.
    std::vector<engine::Point> getPaths(engine::Point from, engine::Point to) const {
        return mPaths.getPaths(from, to);
    }
    /// How far a straight move gets, sliding along walls; none when it gets nowhere. With a `view`
    /// it does not aim beyond that box's left and right edge; from outside it gets no further out.
    std::optional<Reach> getValidPoint(engine::Point from, engine::Point to,
                                       const std::optional<engine::Rect>& view = {}) const;

private:
    TileHandler mTiles;
    AreaHandler mAreas{mTiles};
    PathHandler mPaths{mTiles, mAreas};
};

}  // namespace game

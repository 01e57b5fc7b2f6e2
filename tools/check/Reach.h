#pragma once

#include <set>
#include <utility>

#include "src/tables/Tables.h"

namespace game {

/// Where a hero can walk to in a scene without breaking anything, which is all that auto-fight
/// does: the largest piece of the ground that is left by its blocked tiles and by the barriers that
/// stay by themselves.
class Reach {
public:
    Reach(const ScenesGridAndDistributeDataRow& scene, const Tables& tables);

    bool holds(const GridCell& cell) const { return mReached.contains({cell.column, cell.row}); }
    bool holds(const engine::Point& point) const;
    /// Also a tile that a barrier blocks.
    bool touches(const GridCell& cell) const;
    /// Of a scene whose tiles have a size.
    GridCell tileAt(engine::Point point) const;
    /// Whether the tile lies beside the frame.
    bool isAtEdge(const GridCell& cell) const;
    /// All that lies within the frame, in points.
    engine::Rect ground() const;
    /// Whether the scene itself blocks tiles inside its frame.
    bool hasObstacles() const { return mHasObstacles; }
    int rows() const { return mHigh.second - mLow.second - 1; }

private:
    using Spot = std::pair<int, int>;

    Spot spotAt(engine::Point point) const;
    std::set<Spot> freeTiles();
    void takeAway(std::set<Spot>& free, const GridCell& cell, const BarrierRow& barrier);

    const ScenesGridAndDistributeDataRow& mScene;
    /// The corners of the frame.
    Spot mLow{1, 1};
    Spot mHigh{100, 20};
    bool mHasObstacles = false;
    std::set<Spot> mUnderBarriers;
    std::set<Spot> mReached;
};

}  // namespace game

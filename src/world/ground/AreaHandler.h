#pragma once

#include <optional>
#include <vector>

#include "src/world/ground/Tile.h"

namespace game {

class TileHandler;

/// Tells which free tiles hang together by their edges, so that nobody searches for a way to a
/// place that is walled off. It looks at the grid only when it is told to.
class AreaHandler {
public:
    /// The grid outlives it.
    explicit AreaHandler(const TileHandler& tiles);

    /// Finds the areas anew, from the blocks as they are now.
    void update();
    /// The same after blocks were only taken away, which cannot divide a single area.
    void updateWithRemoveBarrier();

    /// How many there are.
    int area() const { return mAreaCount; }
    bool isExistCloseArea() const { return mAreaCount != 1; }
    /// Always so while there is a single area. Blocked tiles count as an area of their own.
    bool isSameArea(Tile one, Tile other) const;
    /// From 1; none for a blocked tile.
    std::optional<int> getAreaByTilePoint(Tile tile) const;

private:
    bool claim(Tile tile, int area);
    void flood(Tile first, int area);

    const TileHandler& mTiles;
    int mAreaCount = 0;
    std::vector<std::optional<int>> mAreaOfTile;
};

}  // namespace game

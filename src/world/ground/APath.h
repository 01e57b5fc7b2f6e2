#pragma once

#include <optional>
#include <vector>

#include "src/world/ground/Tile.h"

namespace game {

class TileHandler;

/// One search for a way from tile to tile. It heads for the end and never thinks twice about a
/// tile, so it finds a way whenever there is one, always the same, though not always the shortest.
/// A diagonal step needs a free tile on at least one side.
class APath {
public:
    /// Every tile from `start` to `end`; empty when either is blocked or there is no way.
    static std::vector<Tile> getPaths(const TileHandler& tiles, Tile start, Tile end);
    /// Only the first tile, the last, and those where the way turns.
    static std::vector<Tile> simplePaths(const std::vector<Tile>& path);

private:
    struct Visit {
        int steps = 0;
        Tile previous;
    };
    struct Open {
        Tile tile;
        /// The steps so far and those that seem to be left.
        double cost = 0;
    };

    APath(const TileHandler& tiles, Tile start, Tile end);

    std::vector<Tile> search();
    bool expand(Tile tile);
    void open(Tile tile, Visit visit);
    std::optional<Visit>& visitOf(Tile tile);
    std::vector<Tile> wayThrough(Tile last);

    const TileHandler& mTiles;
    Tile mStart;
    Tile mEnd;
    std::vector<std::optional<Visit>> mVisits;
    /// The cheapest at the back; of equals, the latest.
    std::vector<Open> mOpens;
};

}  // namespace game

#pragma once

#include <map>
#include <set>

#include "src/world/ground/Tile.h"

namespace game {

struct ScenesGridAndDistributeDataRow;

/// The stretches of a map on which traps spring up. Pushes `fight::TrapEntered` and
/// `fight::TrapLeft`, with the trap's barrier id as text, as the hero comes and goes.
class TileAreas {
public:
    explicit TileAreas(const ScenesGridAndDistributeDataRow& ground);

    /// The hero stands on this tile.
    void checkNormalEvent(Tile tile);

private:
    struct Area {
        std::set<Tile> tiles;
        bool holdsHero = false;
    };

    std::map<int, Area> mAreas;
};

}  // namespace game

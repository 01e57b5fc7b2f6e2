/*
 * Numbers the free tiles by flood filling: update scans the grid, and a free tile that has no area
 * yet starts a new one, which flood spreads to whatever it reaches over edges.
 */
#include "src/world/ground/AreaHandler.h"

#include "src/world/ground/TileHandler.h"

namespace game {

AreaHandler::AreaHandler(const TileHandler& tiles) : mTiles(tiles) {
    update();
}

void AreaHandler::update() {
    mAreaCount = 0;
    mAreaOfTile.assign(mTiles.tileCount(), std::nullopt);
    const TileHandler::Frame& frame = mTiles.frame();
    for (int column = frame.minX + 1; column < frame.maxX; ++column) {
        for (int row = frame.minY + 1; row < frame.maxY; ++row) {
            // The count goes up only when the claim succeeds, so the numbers run from 1 without
            // gaps.
            if (claim({column, row}, mAreaCount + 1)) flood({column, row}, ++mAreaCount);
        }
    }
}

void AreaHandler::updateWithRemoveBarrier() {
    if (isExistCloseArea()) update();
}

bool AreaHandler::isSameArea(Tile one, Tile other) const {
    return !isExistCloseArea() || getAreaByTilePoint(one) == getAreaByTilePoint(other);
}

std::optional<int> AreaHandler::getAreaByTilePoint(Tile tile) const {
    const auto index = mTiles.indexOf(tile);
    return index ? mAreaOfTile[*index] : std::nullopt;
}

/// Gives the tile to the area, if it is free and nobody's yet.
bool AreaHandler::claim(Tile tile, int area) {
    if (mTiles.isBlockTile(tile) || getAreaByTilePoint(tile)) return false;
    mAreaOfTile[*mTiles.indexOf(tile)] = area;
    return true;
}

void AreaHandler::flood(Tile first, int area) {
    std::vector<Tile> edge{first};
    while (!edge.empty()) {
        const auto [x, y] = edge.back();
        edge.pop_back();
        // Tiles that touch only at a corner stay apart. That fits APath: its diagonal steps need a
        // free tile beside them, which joins the two by edges.
        for (const Tile next : {Tile{x - 1, y}, Tile{x, y + 1}, Tile{x + 1, y}, Tile{x, y - 1}}) {
            if (claim(next, area)) edge.push_back(next);
        }
    }
}

}  // namespace game

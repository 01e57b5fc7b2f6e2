/*
 * Searches a grid for a way between two tiles and thins a way out to its turns. getPaths settles
 * the simple cases, then search expands the cheapest open tile until a neighbour is the end. The
 * visits keep the tile that each one was entered from, and wayThrough follows them back.
 */
#include "src/world/ground/APath.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "engine/base/Log.h"
#include "src/world/ground/TileHandler.h"

namespace game {

namespace {

/// Clockwise from straight up.
constexpr std::array<Tile, 8> SearchSteps = {
    {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}}};

// Five across and two deep make 5 + 0.5 * 2 = 6, though five steps would do, as a diagonal counts
// as one. The estimate can thus exceed the steps really left.
double estimateBetween(Tile from, Tile to) {
    const int across = std::abs(to.column - from.column);
    const int deep = std::abs(to.row - from.row);
    return std::max(across, deep) + 0.5 * std::min(across, deep);
}

Tile stepTowards(Tile from, Tile to) {
    return {std::clamp(to.column - from.column, -1, 1), std::clamp(to.row - from.row, -1, 1)};
}

}  // namespace

std::vector<Tile> APath::getPaths(const TileHandler& tiles, Tile start, Tile end) {
    if (tiles.isBlockTile(start) || tiles.isBlockTile(end)) return {};
    if (start == end) return {start};
    return APath(tiles, start, end).search();
}

std::vector<Tile> APath::simplePaths(const std::vector<Tile>& path) {
    std::vector<Tile> turns;
    for (std::size_t i = 0; i < path.size(); ++i) {
        const bool isAnEnd = i == 0 || i + 1 == path.size();
        // The test for an end comes first, as an end lacks a neighbour to compare with.
        if (isAnEnd || stepTowards(path[i - 1], path[i]) != stepTowards(path[i], path[i + 1])) {
            turns.push_back(path[i]);
        }
    }
    return turns;
}

APath::APath(const TileHandler& tiles, Tile start, Tile end)
    : mTiles(tiles), mStart(start), mEnd(end), mVisits(tiles.tileCount()) {}

std::vector<Tile> APath::search() {
    open(mStart, {0, mStart});
    while (!mOpens.empty()) {
        const Tile tile = mOpens.back().tile;
        mOpens.pop_back();
        if (expand(tile)) return wayThrough(tile);
    }
    engine::log::debug("找不到出口");
    return {};
}

/// Opens the tile's new neighbours. True when the end is one of them.
bool APath::expand(Tile tile) {
    const int steps = visitOf(tile)->steps + 1;
    for (const Tile step : SearchSteps) {
        const Tile next{tile.column + step.column, tile.row + step.row};
        if (mTiles.isBlockTile(next) || visitOf(next)) continue;
        // From (2, 2) to (3, 3) either (3, 2) or (2, 3) must be free. On a straight step one of
        // the pair is the next tile itself, so it passes.
        const bool isSqueezed = mTiles.isBlockTile({next.column, tile.row}) &&
                                mTiles.isBlockTile({tile.column, next.row});
        if (isSqueezed) continue;
        if (next == mEnd) return true;
        open(next, {steps, tile});
    }
    return false;
}

void APath::open(Tile tile, Visit visit) {
    visitOf(tile) = visit;
    const double cost = visit.steps + estimateBetween(tile, mEnd);
    // Costs fall towards the back: among 7, 5, 4 a new 5 goes in right before the 4, and is taken
    // before the older 5.
    const auto firstCheaper = std::ranges::upper_bound(mOpens, cost, std::greater(), &Open::cost);
    mOpens.insert(firstCheaper, {tile, cost});
}

std::optional<APath::Visit>& APath::visitOf(Tile tile) {
    return mVisits[*mTiles.indexOf(tile)];
}

std::vector<Tile> APath::wayThrough(Tile last) {
    // The end was never opened and has no visit, so it is put in by hand.
    std::vector<Tile> way{mEnd, last};
    while (way.back() != mStart) way.push_back(visitOf(way.back())->previous);
    std::ranges::reverse(way);
    return way;
}

}  // namespace game

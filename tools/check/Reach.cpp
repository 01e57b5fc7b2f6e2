/*
 * Works out in the constructor which grid tiles of a scene hang together, and answers later
 * questions from the stored sets. The blocked tiles give the frame, the unblocked tiles strictly
 * inside it form the free set, barriers take tiles out of that set, and the largest piece left is
 * kept. Tiles count from 1 while points count from 0, so conversions between them shift by one.
 */
#include "tools/check/Reach.h"

#include <algorithm>
#include <vector>

namespace game {

namespace {

using Spots = std::set<std::pair<int, int>>;

/// Takes one piece that hangs together out of `free`.
Spots takePiece(Spots& free) {
    Spots piece;
    std::vector open{*free.begin()};
    while (!open.empty()) {
        const auto [column, row] = open.back();
        open.pop_back();
        // Several neighbours can push the same tile; erasing it marks the first visit, so later
        // copies are dropped here and the walk comes to an end.
        if (free.erase({column, row}) == 0) continue;
        piece.insert({column, row});
        open.insert(open.end(),
                    {{column - 1, row}, {column + 1, row}, {column, row - 1}, {column, row + 1}});
    }
    return piece;
}

bool goesByItself(const BarrierRow& barrier) {
    return barrier.isDieAfterAttack && barrier.attackType == BarrierRow::AttackTypeIs::byInterval;
}

}  // namespace

Reach::Reach(const ScenesGridAndDistributeDataRow& scene, const Tables& tables) : mScene(scene) {
    // spotAt divides by the tile size, so a scene without one stops here with nothing reached.
    if (scene.gridWidth <= 0 || scene.gridHeight <= 0) return;
    Spots free = freeTiles();
    for (const auto& [cell, place] : scene.barrierDistributeData) {
        const BarrierRow* barrier = tables.TB_barrier.find(place.id);
        if (barrier && barrier->obstructArea && !goesByItself(*barrier))
            takeAway(free, cell, *barrier);
    }
    // A piece cannot be larger than what is left, so with 10 tiles reached and 7 left the search
    // ends. The condition also keeps `free` from being empty in takePiece.
    while (free.size() > mReached.size()) {
        Spots piece = takePiece(free);
        if (piece.size() > mReached.size()) mReached = std::move(piece);
    }
}

bool Reach::holds(const engine::Point& point) const {
    // Emptiness is asked first, because a scene without a tile size would divide by zero in
    // spotAt.
    return !mReached.empty() && mReached.contains(spotAt(point));
}

bool Reach::touches(const GridCell& cell) const {
    return holds(cell) || mUnderBarriers.contains({cell.column, cell.row});
}

GridCell Reach::tileAt(engine::Point point) const {
    const auto [column, row] = spotAt(point);
    return {column, row};
}

bool Reach::isAtEdge(const GridCell& cell) const {
    return cell.column == mLow.first + 1 || cell.column == mHigh.first - 1 ||
           cell.row == mLow.second + 1 || cell.row == mHigh.second - 1;
}

engine::Rect Reach::ground() const {
    const auto points = [](int tiles, int size) { return static_cast<float>(tiles * size); };
    // Tile n begins at point (n - 1) * size, so the first tile inside the frame, mLow + 1, begins
    // at mLow * size.
    return {points(mLow.first, mScene.gridWidth), points(mLow.second, mScene.gridHeight),
            points(mHigh.first - mLow.first - 1, mScene.gridWidth),
            points(mHigh.second - mLow.second - 1, mScene.gridHeight)};
}

Reach::Spot Reach::spotAt(engine::Point point) const {
    // With tiles 50 points wide, x from 0 to 49 lies in column 1 and x = 50 in column 2.
    return {static_cast<int>(point.x) / mScene.gridWidth + 1,
            static_cast<int>(point.y) / mScene.gridHeight + 1};
}

std::set<Reach::Spot> Reach::freeTiles() {
    Spots blocked;
    if (const auto listed = mScene.gridEventData.find("notAllowToWalk");
        listed != mScene.gridEventData.end()) {
        for (const GridCell& cell : listed->second) blocked.insert({cell.column, cell.row});
    }
    if (!blocked.empty()) {
        const auto [lowest, highest] = std::ranges::minmax(blocked, {}, &Spot::second);
        // The set is sorted by column first, so its ends give the outer columns, while the outer
        // rows need a search of their own. With no blocked tile the default corners stay.
        mLow = {blocked.begin()->first, lowest.second};
        mHigh = {blocked.rbegin()->first, highest.second};
    }
    Spots free;
    for (int column = mLow.first + 1; column < mHigh.first; ++column) {
        for (int row = mLow.second + 1; row < mHigh.second; ++row) {
            if (blocked.contains({column, row})) {
                mHasObstacles = true;
            } else {
                free.insert({column, row});
            }
        }
    }
    return free;
}

/// A barrier stands on the upper right corner of its tile.
void Reach::takeAway(Spots& free, const GridCell& cell, const BarrierRow& barrier) {
    const engine::Point corner{static_cast<float>(cell.column * mScene.gridWidth),
                               static_cast<float>(cell.row * mScene.gridHeight)};
    const auto [middle, front] = spotAt(corner + barrier.obstructOffset);
    const auto [columns, rows] = *barrier.obstructArea;
    for (int column = 0; column < columns; ++column) {
        for (int row = 0; row < rows; ++row) {
            // The area is centred on the middle column and grows towards higher rows: around
            // column 10, 3 columns take 9 to 11 and 4 take 8 to 11.
            const Spot spot{middle - columns / 2 + column, front + row};
            // Only tiles that were still free are noted, so touches stays false for tiles that the
            // scene itself blocks.
            if (free.erase(spot) > 0) mUnderBarriers.insert(spot);
        }
    }
}

}  // namespace game

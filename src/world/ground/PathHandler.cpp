/*
 * Turns a walk from one point to another into the points to pass. getPaths first tries the
 * straight move of getPoint, and searches the tiles with APath only when that falls short of an
 * end that can be reached; getFinalWayPoints then reduces the tiles to corners. getPoint first
 * turns a move that starts at a wall along that wall, and then has the grid find where it stops.
 */
#include "src/world/ground/PathHandler.h"

#include <algorithm>
#include <cstdlib>

#include "src/world/ground/APath.h"
#include "src/world/ground/AreaHandler.h"
#include "src/world/ground/TileHandler.h"

namespace game {

using engine::Point;

std::vector<Point> PathHandler::getPaths(Point from, Point to) const {
    if (from == to) return {};
    const Tile start = mTiles.getTilePoint(from);
    const Tile end = mTiles.getTilePoint(to);
    const std::optional<Point> straight = getPoint(from, to);
    // A search is no use here: the move already arrives, starts on a blocked tile, or has an end
    // that cannot be reached. What the straight move gives is then the whole walk.
    if (straight == to || mTiles.isBlockTile(start) || isBlockEndTile(start, end)) {
        return straight ? std::vector{*straight} : std::vector<Point>();
    }
    if (start == end) return {to};
    const std::vector<Tile> turns = APath::simplePaths(APath::getPaths(mTiles, start, end));
    if (turns.empty()) return {};
    return getFinalWayPoints({from, to}, turns);
}

std::optional<Point> PathHandler::getPoint(Point from, Point to) const {
    if (from == to) return std::nullopt;
    const Tile start = mTiles.getTilePoint(from);
    if (mTiles.isBlockTile(start)) return getPointWithStartInvalid({from, to});
    const std::optional<Point> end = getEndPointWithOffset({from, to}, start);
    if (!end) return std::nullopt;
    return mTiles.getFinalIntersectPoint({from, *end});
}

bool PathHandler::isBlockEndTile(Tile start, Tile end) const {
    // isSameArea says yes to whatever it is asked while there is a single area, so a blocked end
    // needs its own test.
    return mTiles.isBlockTile(end) || !mAreas.isSameArea(start, end);
}

/// What a move aims at once it has been turned along the wall that it starts at.
std::optional<Point> PathHandler::getEndPointWithOffset(const Segment& move, Tile start) const {
    const TileHandler::Lines lines = mTiles.linesThrough(move.from);
    if (!lines.isAny() || !mTiles.isBlockBorder(move.from)) return move.to;
    const Tile next = mTiles.getNextTilePoint(move, start);
    if (lines.isVertex()) return getEndPointAtVertext(move, start, next);
    if (!mTiles.isBlockTile(next)) return move.to;
    // Straight against the wall nothing is left. On a slant the part along it remains: at a
    // vertical line a move from (100, 50) to (130, 90) aims at (100, 90).
    if (!TileHandler::isBevelSegment(move)) return std::nullopt;
    return lines.vertical ? Point{move.from.x, move.to.y} : Point{move.to.x, move.from.y};
}

std::optional<Point> PathHandler::getEndPointAtVertext(const Segment& move, Tile start,
                                                       Tile next) const {
    const std::vector<Tile> free = freeTilesAt(move.from, start);
    if (std::ranges::count(free, next) > 0) return move.to;

    std::optional<Point> best;
    double longest = 0;
    // One slide keeps x, the other y. A move by (30, 40) tries lengths 40 and 30, and the longer
    // open one wins; of equals, the first. On a move along one axis the other slide has length 0
    // and cannot win.
    for (const Point slide : {Point{move.from.x, move.to.y}, Point{move.to.x, move.from.y}}) {
        const Point probe = TileHandler::getTryPoint({move.from, slide});
        const bool isOpen = std::ranges::any_of(
            free, [&](Tile tile) { return mTiles.getRectWithTilePoint(tile).contains(probe); });
        const double length = distanceBetween(move.from, slide);
        if (isOpen && length > longest) {
            best = slide;
            longest = length;
        }
    }
    return best;
}

/// Those of the four tiles at the vertex that can be entered from `start`, which is one of them.
std::vector<Tile> PathHandler::freeTilesAt(Point vertex, Tile start) const {
    const Point centre = mTiles.getPoint(start, POINTTYPE::CENTER);
    // The centre tells on which side of the vertex the start lies; these are the column and row
    // across from it.
    const int column = start.column + (centre.x > vertex.x ? -1 : 1);
    const int row = start.row + (centre.y > vertex.y ? -1 : 1);
    std::vector<Tile> free{start};
    for (const Tile beside : {Tile{column, start.row}, Tile{start.column, row}}) {
        if (!mTiles.isBlockTile(beside)) free.push_back(beside);
    }
    // The tile across the corner counts only when one beside it is free, the same rule as for the
    // diagonal steps of APath.
    if (free.size() > 1 && !mTiles.isBlockTile({column, row})) free.push_back({column, row});
    return free;
}

std::optional<Point> PathHandler::getPointWithStartInvalid(const Segment& move) const {
    std::vector<Point> exits = mTiles.getAllIntersectPoints(move, Hit::Farthest);
    if (const auto atFrame = mTiles.getBigRectIntersectPoint(move)) {
        const bool isOutside = !mTiles.bigRect().contains(move.from);
        // From outside, the point on the frame is tried first; from inside, last. The first exit
        // on a free tile wins.
        exits.insert(isOutside ? exits.begin() : exits.end(), *atFrame);
    }
    for (const Point exit : exits) {
        if (!mTiles.isBlockTileWithPoint(exit)) return exit;
    }
    return std::nullopt;
}

/// Runs along a row or a column need no points of their own: the line from corner to corner stays
/// within them.
std::vector<Point> PathHandler::getFinalWayPoints(const Segment& move,
                                                  const std::vector<Tile>& turns) const {
    std::vector<Point> points;
    for (std::size_t i = 1; i < turns.size(); ++i) {
        const Tile first = turns[i - 1];
        const Tile last = turns[i];
        if (first.column == last.column || first.row == last.row) continue;
        // From (2, 2) to (5, 5) the way leaves by the right upper corner of the one and enters by
        // the left lower corner of the other. For a single diagonal step both are the same point,
        // which goes in once.
        if (std::abs(last.column - first.column) > 1) points.push_back(cornerFacing(first, last));
        points.push_back(cornerFacing(last, first));
    }
    // Whoever already stands on the first corner would otherwise get that point twice.
    if (points.empty() || points.front() != move.from) points.insert(points.begin(), move.from);
    if (points.back() != move.to) points.push_back(move.to);
    return points;
}

Point PathHandler::cornerFacing(Tile tile, Tile other) const {
    // Rows count upwards. The caller passes only tiles that differ in both column and row, so
    // there is one corner that faces the other.
    const bool isAbove = other.row > tile.row;
    if (other.column > tile.column) {
        return mTiles.getPoint(tile, isAbove ? POINTTYPE::RIGHTUP : POINTTYPE::RIGHTDOWN);
    }
    return mTiles.getPoint(tile, isAbove ? POINTTYPE::LEFTUP : POINTTYPE::LEFTDOWN);
}

}  // namespace game

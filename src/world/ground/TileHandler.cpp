/*
 * Counts blocked tiles inside a frame and works out from these counts where a straight move stops.
 * The constructor takes the frame from the outermost tiles, sizes the counters and enters the
 * obstacles; from then on `isBlockTile` decides for all other methods, with everything outside the
 * frame blocked. For a move, the obstacles around it are gathered, their crossings sorted by
 * distance from the start, and the first one that stops it wins. Only then do the frame and the
 * move's own end come into question. Grid lines are recognised by an exact zero remainder, so
 * stopping points must not be rounded.
 */
#include "src/world/ground/TileHandler.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace game {

using engine::Point;
using engine::Rect;

namespace {

// Less than the smallest possible tile side of 1, so a probe from a grid line lands in the
// neighbouring tile and not beyond it.
constexpr float ProbeStep = 0.1f;
/// Far more than any map has.
constexpr double MostTiles = 1'000'000;

TileHandler::Frame frameAround(const std::vector<Tile>& tiles) {
    if (tiles.empty()) return {};
    const auto [left, right] = std::ranges::minmax(tiles, {}, &Tile::column);
    const auto [bottom, top] = std::ranges::minmax(tiles, {}, &Tile::row);
    // Reckoned in double, since the product of two wide spans could overflow an int.
    if ((1.0 + right.column - left.column) * (1.0 + top.row - bottom.row) > MostTiles) {
        engine::log::complain("A ground that reaches tile " + Tile{right.column, top.row}.text() +
                              " is too large.");
        // The default frame takes over; listed tiles that lie outside it are then ignored by
        // `addBlock`.
        return {};
    }
    return {left.column, right.column, bottom.row, top.row};
}

// Counts what lies strictly between two lines: 1 and 100 give 98, while equal or adjacent lines
// give 0.
int tilesBetween(int line, int otherLine) {
    return std::max(0, otherLine - line - 1);
}

/// The column or row that begins at or before this coordinate.
int tileAt(double coordinate, int tileSize) {
    // Rounds down also below zero: with tiles of 20, -5 gives column 0, where a plain cast would
    // give 1. The limits come before the cast, because converting a double that does not fit into
    // an int is undefined.
    const double tiles = std::floor(coordinate / tileSize);
    return static_cast<int>(std::fmax(-MostTiles, std::fmin(tiles, MostTiles))) + 1;
}

// An axis without movement is not nudged, so a move along a grid line keeps its probe on that
// line.
float probeTowards(float from, float to) {
    if (from == to) return from;
    return to > from ? from + ProbeStep : from - ProbeStep;
}

}  // namespace

TileHandler::TileHandler(const std::vector<Tile>& notAllowToWalk, int width, int height)
    : mTileWidth(width > 0 ? width : DefaultTileSize),
      mTileHeight(height > 0 ? height : DefaultTileSize),
      mFrame(frameAround(notAllowToWalk)) {
    const int columns = tilesBetween(mFrame.minX, mFrame.maxX);
    const int rows = tilesBetween(mFrame.minY, mFrame.maxY);
    // The walkable area begins where the lower left frame tile ends. The default frame with tiles
    // of 20 gives the corner (20, 20), a width of 98 * 20 = 1960 and a height of 18 * 20 = 360.
    const Point corner = getPoint({mFrame.minX, mFrame.minY}, POINTTYPE::RIGHTUP);
    mBigRect = {corner.x, corner.y, static_cast<float>(columns) * static_cast<float>(mTileWidth),
                static_cast<float>(rows) * static_cast<float>(mTileHeight)};
    mBlocks.resize(static_cast<std::size_t>(columns * rows));
    for (const Tile tile : notAllowToWalk) {
        // A tile listed twice counts once, so a single `removeBlock` frees it. Frame tiles are
        // blocked already and have no counter.
        if (!isBlockTile(tile)) addBlock(tile);
    }
}

std::optional<std::size_t> TileHandler::indexOf(Tile tile) const {
    if (tile.column <= mFrame.minX || tile.column >= mFrame.maxX || tile.row <= mFrame.minY ||
        tile.row >= mFrame.maxY) {
        return std::nullopt;
    }
    const int rows = mFrame.maxY - mFrame.minY - 1;
    // Numbered column by column: with 18 rows in the default frame, tile (3, 2) gets 1 * 18 + 0 =
    // 18.
    return (tile.column - mFrame.minX - 1) * rows + (tile.row - mFrame.minY - 1);
}

void TileHandler::addBlock(Tile tile) {
    if (const auto index = indexOf(tile)) ++mBlocks[*index];
}

void TileHandler::removeBlock(Tile tile) {
    const auto index = indexOf(tile);
    if (index && mBlocks[*index] > 0) --mBlocks[*index];
}

bool TileHandler::isBlockTile(Tile tile) const {
    const auto index = indexOf(tile);
    return !index || mBlocks[*index] > 0;
}

bool TileHandler::isBlockTileWithPoint(Point point) const {
    return isBlockTile(getTilePoint(point));
}

// A move of no length makes `obstaclesAround` look at the tile of the point and its neighbours to
// the left and below, the only ones whose outline can pass through it.
bool TileHandler::isBlockBorder(Point point) const {
    return isRectSegmentsContainPoint(mBigRect, point) ||
           std::ranges::any_of(obstaclesAround({point, point}), [&](Tile tile) {
               return isRectSegmentsContainPoint(getRectWithTilePoint(tile), point);
           });
}

Tile TileHandler::tileRightAndAbove(Point point) const {
    return {tileAt(point.x, mTileWidth), tileAt(point.y, mTileHeight)};
}

// When every candidate is blocked the first tile comes back, so callers see a blocked one. With
// tiles of 20, the point (40, 50) belongs to (3, 3), or to (2, 3) if only that is free.
Tile TileHandler::getTilePoint(Point point) const {
    const Tile tile = tileRightAndAbove(point);
    if (!isBlockTile(tile)) return tile;
    const Lines lines = linesThrough(point);
    const Tile below{tile.column, tile.row - 1};
    const Tile left{tile.column - 1, tile.row};
    const Tile leftBelow{left.column, below.row};
    if (lines.horizontal && !isBlockTile(below)) return below;
    if (lines.vertical && !isBlockTile(left)) return left;
    if (lines.isVertex() && !isBlockTile(leftBelow)) return leftBelow;
    return tile;
}

Point TileHandler::getPoint(Tile tile, POINTTYPE type) const {
    const auto [x, y, width, height] = getRectWithTilePoint(tile);
    switch (type) {
        case POINTTYPE::RIGHTUP: return {x + width, y + height};
        case POINTTYPE::RIGHTDOWN: return {x + width, y};
        case POINTTYPE::LEFTUP: return {x, y + height};
        case POINTTYPE::CENTER: return {x + width / 2, y + height / 2};
        case POINTTYPE::LEFTDOWN: break;
    }
    return {x, y};
}

Rect TileHandler::getRectWithTilePoint(Tile tile) const {
    const auto width = static_cast<float>(mTileWidth);
    const auto height = static_cast<float>(mTileHeight);
    return {(static_cast<float>(tile.column) - 1) * width,
            (static_cast<float>(tile.row) - 1) * height, width, height};
}

TileHandler::Lines TileHandler::linesThrough(Point point) const {
    return {std::fmod(point.x, mTileWidth) == 0, std::fmod(point.y, mTileHeight) == 0};
}

bool TileHandler::isBevelSegment(const Segment& move) {
    return move.from.x != move.to.x && move.from.y != move.to.y;
}

Point TileHandler::getTryPoint(const Segment& move) {
    return {probeTowards(move.from.x, move.to.x), probeTowards(move.from.y, move.to.y)};
}

Tile TileHandler::getNextTilePoint(const Segment& move, Tile fallback) const {
    const Lines lines = linesThrough(move.from);
    engine::check(lines.isAny(), "TileHandler.getNextTilePoint 开始点不在边界上");
    const Point probe = getTryPoint(move);
    if (lines.isVertex()) return getTilePoint(probe);
    // Only the axis that crosses the line is nudged. Going up and right from (40, 59.95) with
    // tiles of 20, nudging both would give (40.1, 60.05) in row 4, though the move enters row 3
    // first.
    const Point across = lines.vertical ? Point{probe.x, move.from.y} : Point{move.from.x, probe.y};
    return across == move.from ? fallback : getTilePoint(across);
}

std::optional<Point> TileHandler::getBigRectIntersectPoint(const Segment& move) const {
    // A move that starts on the frame's outline has its start as the nearest crossing; the
    // farthest is then the place where it leaves.
    for (const Hit wanted : {Hit::Nearest, Hit::Farthest}) {
        const Crossing crossing = isSegmentRectIntersect(move, mBigRect, wanted);
        if (crossing && crossing.point != move.from) return crossing.point;
    }
    return std::nullopt;
}

/// The blocked tiles within the frame that may touch the box around the move.
std::vector<Tile> TileHandler::obstaclesAround(const Segment& move) const {
    const Tile one = tileRightAndAbove(move.from);
    const Tile other = tileRightAndAbove(move.to);
    // One more column and row to the left and below, because a box edge on a grid line also
    // touches the tiles that end there.
    const int left = std::max(std::min(one.column, other.column) - 1, mFrame.minX + 1);
    const int right = std::min(std::max(one.column, other.column), mFrame.maxX - 1);
    const int bottom = std::max(std::min(one.row, other.row) - 1, mFrame.minY + 1);
    const int top = std::min(std::max(one.row, other.row), mFrame.maxY - 1);
    std::vector<Tile> obstacles;
    for (int column = left; column <= right; ++column) {
        for (int row = bottom; row <= top; ++row) {
            if (isBlockTile({column, row})) obstacles.push_back({column, row});
        }
    }
    return obstacles;
}

std::vector<Point> TileHandler::getAllIntersectPoints(const Segment& move, Hit wanted) const {
    std::vector<Point> points;
    for (const Tile tile : obstaclesAround(move)) {
        const Rect rect = getRectWithTilePoint(tile);
        if (isSegmentRectNotIntersectSoon(move, rect)) continue;
        const Crossing crossing = isSegmentRectIntersect(move, rect, wanted);
        // Without leaving out the start, whoever stands at a wall could not walk away from it.
        if (crossing && crossing.point != move.from) points.push_back(crossing.point);
    }
    const auto away = [&](Point point) { return distanceBetween(move.from, point); };
    std::ranges::sort(points, {}, away);
    // All points lie on one line from the start, so equal distance means the same point, such as a
    // corner shared by two obstacles.
    points.erase(std::ranges::unique(points, {}, away).begin(), points.end());
    return points;
}

bool TileHandler::isEndPoint(const Segment& move, Point vertex) const {
    engine::check(linesThrough(vertex).isVertex(),
                  "TileHandler.isEndPoint vertexPoint不为顶点坐标");
    // The vertex is the lower left corner of this tile; the other three that meet there are its
    // neighbours to the left, below and both.
    const auto [right, upper] = tileRightAndAbove(vertex);
    const bool leftBelow = isBlockTile({right - 1, upper - 1});
    const bool rightBelow = isBlockTile({right, upper - 1});
    const bool leftAbove = isBlockTile({right - 1, upper});
    const bool rightAbove = isBlockTile({right, upper});
    if (isBevelSegment(move)) {
        const Tile ahead{move.to.x > move.from.x ? right : right - 1,
                         move.to.y > move.from.y ? upper : upper - 1};
        // A slanting move up and right passes a vertex where only the upper left tile is blocked,
        // but stops if the lower right one is blocked too.
        return isBlockTile(ahead) || leftBelow + rightBelow + leftAbove + rightAbove >= 2;
    }
    // Along a line, blocked tiles on one side are a wall to slide on; one on each side ends the
    // move.
    if (move.from.y == move.to.y) return (leftBelow || rightBelow) && (leftAbove || rightAbove);
    return (leftBelow || leftAbove) && (rightBelow || rightAbove);
}

bool TileHandler::isStoppedAt(const Segment& move, Point crossing) const {
    // A move along an axis meets a vertex only when it runs on a grid line.
    return !linesThrough(crossing).isVertex() || isEndPoint(move, crossing);
}

Point TileHandler::getFinalIntersectPoint(const Segment& move) const {
    // The crossings come nearest first, so grazed corners are skipped until one really stops the
    // move.
    for (const Point crossing : getAllIntersectPoints(move)) {
        if (isStoppedAt(move, crossing)) return crossing;
    }
    return getBigRectIntersectPoint(move).value_or(move.to);
}

}  // namespace game

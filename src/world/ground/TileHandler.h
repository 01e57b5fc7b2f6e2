#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "engine/base/Geometry.h"
#include "src/base/GeometryHelpers.h"
#include "src/world/ground/Tile.h"

namespace game {

/// The walk grid of one map: which tiles cannot be walked on, which tile a point belongs to, and
/// where a straight move is stopped.
///
/// A tile's outline belongs to it and to its neighbours alike, so whoever is stopped stands exactly
/// on a grid line and still on free ground. That is why all comparisons here are exact. Blocks are
/// counted, so that obstacles may overlap.
class TileHandler {
public:
    /// The lines of tiles around the walkable ones. All on and beyond them is blocked.
    struct Frame {
        int minX = 1;
        int maxX = 100;
        int minY = 1;
        int maxY = 20;
    };
    /// The grid lines that a point lies on.
    struct Lines {
        bool vertical = false;
        bool horizontal = false;

        bool isAny() const { return vertical || horizontal; }
        bool isVertex() const { return vertical && horizontal; }
    };

    static constexpr int DefaultTileSize = 20;

    /// The outermost columns and rows of `notAllowToWalk` are the frame, the rest are obstacles.
    /// Without any, the frame is the usual one.
    explicit TileHandler(const std::vector<Tile>& notAllowToWalk = {}, int width = DefaultTileSize,
                         int height = DefaultTileSize);

    int tileWidth() const { return mTileWidth; }
    int tileHeight() const { return mTileHeight; }
    const Frame& frame() const { return mFrame; }
    /// All that lies within the frame.
    const engine::Rect& bigRect() const { return mBigRect; }

    /// The tiles within the frame are numbered from 0, for whoever keeps something for each.
    std::size_t tileCount() const { return mBlocks.size(); }
    std::optional<std::size_t> indexOf(Tile tile) const;

    // Blocks
    void addBlock(Tile tile);
    /// Takes one block back. A free tile stays free.
    void removeBlock(Tile tile);
    bool isBlockTile(Tile tile) const;
    bool isBlockTileWithPoint(engine::Point point) const;
    /// Whether the point lies on the outline of the frame or of an obstacle.
    bool isBlockBorder(engine::Point point) const;

    // Points and tiles
    /// A point on a grid line belongs to the tile on its right or above it; when that is blocked,
    /// to a free one below, to the left, or both.
    Tile getTilePoint(engine::Point point) const;
    /// Whoever is placed "on a tile" stands on its `RIGHTUP`.
    engine::Point getPoint(Tile tile, POINTTYPE type) const;
    engine::Rect getRectWithTilePoint(Tile tile) const;
    Lines linesThrough(engine::Point point) const;

    // Straight moves
    static bool isBevelSegment(const Segment& move);
    /// The start of the move, nudged towards its end on each axis.
    static engine::Point getTryPoint(const Segment& move);
    /// The first tile entered by a move that starts on a grid line; `fallback` when it runs along
    /// that line.
    Tile getNextTilePoint(const Segment& move, Tile fallback) const;
    /// Where the move crosses the frame, its start left aside.
    std::optional<engine::Point> getBigRectIntersectPoint(const Segment& move) const;
    /// Where the move enters (`Nearest`) or leaves (`Farthest`) each obstacle, in the order of the
    /// way, its start left aside.
    std::vector<engine::Point> getAllIntersectPoints(const Segment& move,
                                                     Hit wanted = Hit::Nearest) const;
    /// Whether the move ends at this vertex. It may graze a corner and slide along a wall, but not
    /// squeeze through between two blocked tiles.
    bool isEndPoint(const Segment& move, engine::Point vertex) const;
    /// Where the move stops: at an obstacle, at the frame, or at its own end.
    engine::Point getFinalIntersectPoint(const Segment& move) const;

private:
    Tile tileRightAndAbove(engine::Point point) const;
    std::vector<Tile> obstaclesAround(const Segment& move) const;
    bool isStoppedAt(const Segment& move, engine::Point crossing) const;

    int mTileWidth;
    int mTileHeight;
    Frame mFrame;
    engine::Rect mBigRect;
    std::vector<int> mBlocks;
};

}  // namespace game

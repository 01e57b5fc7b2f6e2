#pragma once

#include "engine/base/Geometry.h"
#include "engine/data/Value.h"

namespace game {

/// Clips straight walks against the walkable area and blocked tiles, and converts between map units
/// and the even units in which speeds are measured: on the ground layer depth is drawn at half
/// scale. Comparisons are exact, without any tolerance.

double lengthOf(engine::Point vector);
double distanceBetween(engine::Point one, engine::Point other);
/// The vector at length 1. One without length has no direction and gives (0, 0).
engine::Point directionOf(engine::Point vector);

struct Segment {
    engine::Point from;
    engine::Point to;
};

struct Crossing {
    bool hit = false;
    engine::Point point;

    explicit operator bool() const { return hit; }
    bool operator==(const Crossing&) const = default;
};

/// Where `p` meets `q`, which has to be horizontal or vertical. Of a shared stretch, the end of it
/// that is nearest to where `p` starts. For an oblique `p` only the extent of `q` is looked at.
Crossing isVHSegmentIntersect(const Segment& p, const Segment& q);
/// Whether the boxes around both are apart. Boxes that touch are not.
bool isSegmentsNotIntersectSoon(const Segment& p, const Segment& q);
/// Whether both ends lie beyond the same side of the box: quick to tell, and then nothing crosses.
bool isSegmentRectNotIntersectSoon(const Segment& walk, const engine::Rect& rect);

enum class Hit { Nearest, Farthest, Any };
/// Where a walk crosses the outline of `rect`, counted from where the walk starts.
Crossing isSegmentRectIntersect(const Segment& walk, const engine::Rect& rect,
                                Hit wanted = Hit::Any);
/// Whether the point lies on the outline.
bool isRectSegmentsContainPoint(const engine::Rect& rect, engine::Point point);
/// Whether the point lies inside; the outline belongs to it when `inclusive`.
bool isRectContainPoint(const engine::Rect& rect, engine::Point point, bool inclusive = true);

struct PlaneVector {
    engine::Point vector;
    /// The given length, rescaled as the vector was; 0 for a vector without direction.
    double length = 0;
};
/// From even units to map units.
PlaneVector getMapPositionAbout(engine::Point vector, double length = 0);
/// From map units to even units.
PlaneVector getFacePositionAbout(engine::Point vector, double length = 0);

/// The point that a list of two numbers means.
engine::Point convertToPoint(const engine::Value& pair);

}  // namespace game

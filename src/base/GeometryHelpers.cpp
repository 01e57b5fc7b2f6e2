/*
 * Answers where a walk meets the sides of a rectangle, and converts vectors between the map and
 * the flattened view. isSegmentRectIntersect splits the rectangle into four sides, drops those out
 * of reach with a cheap test and passes the rest to isVHSegmentIntersect, which picks a method by
 * the direction of the walk. The helpers share no state. Comparisons of coordinates are exact,
 * without a tolerance.
 */
#include "src/base/GeometryHelpers.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/Errors.h"

namespace game {

using engine::Point;
using engine::Rect;

namespace {

constexpr float DepthScale = 0.5f;

bool isHorizontal(const Segment& s) {
    return s.from.y == s.to.y;
}
bool isVertical(const Segment& s) {
    return s.from.x == s.to.x;
}

// Takes the limits in either order and includes both, so segments may run backwards and touching
// counts as crossing.
bool isBetween(double value, double one, double other) {
    return value >= std::min(one, other) && value <= std::max(one, other);
}

Crossing crossing(const Segment& vertical, const Segment& horizontal) {
    const Point candidate{vertical.from.x, horizontal.from.y};
    if (isBetween(candidate.y, vertical.from.y, vertical.to.y) &&
        isBetween(candidate.x, horizontal.from.x, horizontal.to.x)) {
        return {true, candidate};
    }
    return {};
}

/// Both run along the axis `along`, at the same height `across`.
Crossing sharedStretch(const Segment& p, const Segment& q, float Point::*along,
                       float Point::*across) {
    if (p.from.*across != q.from.*across || isSegmentsNotIntersectSoon(p, q)) return {};
    if (isBetween(p.from.*along, q.from.*along, q.to.*along)) return {true, p.from};
    // The walk starts outside q, so the nearest of the remaining ends is where it enters. For p
    // from 0 to 10 and q from 6 to 4, the distances are 10, 6 and 4, and the point at 4 is
    // returned.
    const std::array ends = {p.to, q.from, q.to};
    const auto nearer = [&](Point a, Point b) {
        return std::abs(a.*along - p.from.*along) < std::abs(b.*along - p.from.*along);
    };
    return {true, *std::min_element(ends.begin(), ends.end(), nearer)};
}

/// Rounded only once it is known to cross: a walk that just misses a corner must not touch it.
Crossing obliqueCrossing(const Segment& p, const Segment& q) {
    const double fromX = p.from.x;
    const double fromY = p.from.y;
    const double width = p.to.x - fromX;
    const double height = p.to.y - fromY;
    // p is neither horizontal nor vertical here, so width and height are both nonzero and the
    // divisions hold.
    if (isVertical(q)) {
        const double y = fromY + (q.from.x - fromX) * height / width;
        if (isBetween(y, q.from.y, q.to.y)) return {true, {q.from.x, static_cast<float>(y)}};
    } else {
        const double x = fromX + (q.from.y - fromY) * width / height;
        if (isBetween(x, q.from.x, q.to.x)) return {true, {static_cast<float>(x), q.from.y}};
    }
    return {};
}

PlaneVector rescaled(Point vector, Point result, double length) {
    const double before = lengthOf(vector);
    // The length shrinks or grows as the vector does. A zero vector has no direction to scale
    // along and gets length 0 instead of a division by zero.
    return {result, before > 0 ? length * lengthOf(result) / before : 0};
}

}  // namespace

double lengthOf(Point vector) {
    return distanceBetween({}, vector);
}

double distanceBetween(Point one, Point other) {
    return std::hypot(double{one.x} - other.x, double{one.y} - other.y);
}

Point directionOf(Point vector) {
    const double length = lengthOf(vector);
    if (length == 0) return {};
    return {static_cast<float>(vector.x / length), static_cast<float>(vector.y / length)};
}

Crossing isVHSegmentIntersect(const Segment& p, const Segment& q) {
    // A segment without length would pass as both horizontal and vertical, so it is sorted out
    // before the direction is looked at.
    if (p.from == p.to || q.from == q.to) return {};
    engine::check(isHorizontal(q) || isVertical(q), "线段二不是纵线和横线");
    if (isHorizontal(p)) {
        return isVertical(q) ? crossing(q, p) : sharedStretch(p, q, &Point::x, &Point::y);
    }
    if (isVertical(p)) {
        return isHorizontal(q) ? crossing(p, q) : sharedStretch(p, q, &Point::y, &Point::x);
    }
    return obliqueCrossing(p, q);
}

bool isSegmentsNotIntersectSoon(const Segment& p, const Segment& q) {
    // True means surely apart. False only means that the bounding boxes meet or touch; the
    // segments may still miss each other.
    return std::min(p.from.x, p.to.x) > std::max(q.from.x, q.to.x) ||
           std::min(p.from.y, p.to.y) > std::max(q.from.y, q.to.y) ||
           std::max(p.from.x, p.to.x) < std::min(q.from.x, q.to.x) ||
           std::max(p.from.y, p.to.y) < std::min(q.from.y, q.to.y);
}

bool isSegmentRectNotIntersectSoon(const Segment& walk, const Rect& rect) {
    const auto& [a, b] = walk;
    const float right = rect.x + rect.width;
    const float top = rect.y + rect.height;
    return (a.x < rect.x && b.x < rect.x) || (a.x > right && b.x > right) ||
           (a.y < rect.y && b.y < rect.y) || (a.y > top && b.y > top);
}

Crossing isSegmentRectIntersect(const Segment& walk, const Rect& rect, Hit wanted) {
    const float right = rect.x + rect.width;
    const float top = rect.y + rect.height;
    // Left, bottom, top, right: with Hit::Any the first side met in this order wins, not the
    // nearest. A walk that stays inside meets none and gives an empty result.
    const std::array<Segment, 4> sides = {{
        {{rect.x, rect.y}, {rect.x, top}},
        {{rect.x, rect.y}, {right, rect.y}},
        {{rect.x, top}, {right, top}},
        {{right, rect.y}, {right, top}},
    }};
    Crossing best;
    for (const Segment& side : sides) {
        // More than a shortcut: obliqueCrossing follows the whole line through the walk, and this
        // test keeps it to sides within the walk's own reach.
        if (isSegmentsNotIntersectSoon(walk, side)) continue;
        const Crossing found = isVHSegmentIntersect(walk, side);
        if (!found) continue;
        if (wanted == Hit::Any) return found;
        const double away = distanceBetween(found.point, walk.from);
        const double bestAway = distanceBetween(best.point, walk.from);
        // For a rectangle from (0, 0) to (10, 10) and a walk from (-5, 5) to (15, 5), the
        // distances are 5 and 15: Nearest gives (0, 5), the farthest (10, 5). At equal distance
        // the earlier side stays.
        if (!best || (wanted == Hit::Nearest ? away < bestAway : away > bestAway)) best = found;
    }
    return best;
}

bool isRectSegmentsContainPoint(const Rect& rect, Point point) {
    const bool onSide = point.x == rect.x || point.x == rect.x + rect.width;
    const bool onTopOrBottom = point.y == rect.y || point.y == rect.y + rect.height;
    // The contains test is needed because a point may lie on the line of a side but beyond its
    // ends.
    return rect.contains(point) && (onSide || onTopOrBottom);
}

bool isRectContainPoint(const Rect& rect, Point point, bool inclusive) {
    return rect.contains(point) && (inclusive || !isRectSegmentsContainPoint(rect, point));
}

PlaneVector getMapPositionAbout(Point vector, double length) {
    // Only y is halved: (0, 4) with length 10 becomes (0, 2) with length 5, while (4, 0) keeps its
    // 10.
    return rescaled(vector, {vector.x, vector.y * DepthScale}, length);
}

PlaneVector getFacePositionAbout(Point vector, double length) {
    return rescaled(vector, {vector.x, vector.y / DepthScale}, length);
}

Point convertToPoint(const engine::Value& pair) {
    engine::check(pair.isTable(), "convertToPoint 参数不是table");
    // The pair counts from 1, so {3, 7} becomes x 3 and y 7.
    return {static_cast<float>(pair[1].number()), static_cast<float>(pair[2].number())};
}

}  // namespace game

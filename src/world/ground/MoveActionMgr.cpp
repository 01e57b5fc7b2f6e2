/*
 * Turns a move's offset, height and time into actions, with separate lists for the ground and the
 * height. getMoveActions mirrors the offset by the mover's facings, lets the ground cut it short
 * and brings the height back to 0. getForceMoveActions asks no ground and picks straight lines or
 * curves by the flight.
 */
#include "src/world/ground/MoveActionMgr.h"

#include <algorithm>

#include "src/base/GeometryHelpers.h"
#include "src/tables/Tables.h"
#include "src/world/ground/Ground.h"

namespace game {

using engine::ActionPtr;
using engine::Point;
using engine::Rect;
namespace act = engine::act;

namespace {

constexpr float GravityRate = 2.5f;
constexpr float BulgeShare = 0.2f;

double secondsOf(const MoveData& move) {
    return std::max(move.seconds, 0.0);
}

Point groundOffsetOf(const MoveData& move) {
    return {static_cast<float>(move.distance.x), static_cast<float>(move.distance.y)};
}

float riseOf(const MoveData& move) {
    return static_cast<float>(move.distance.z.value_or(0));
}

ActionPtr groundLeg(double seconds, Point offset, const Flight& flight) {
    if (!flight.isYCurve) return act::moveBy(seconds, offset);
    // An offset of (300, 60) gives a swing of about 80. With both control points there the arc
    // peaks at 0.75 * 80 = 60 and ends at y 0, while a bulging one ends at (300, 80).
    const float swing = offset.y * MoveActionMgr::ArcFactor;
    const BezierPoints curve = flight.isBulging
                                   ? getBezierPoints({offset.x, swing})
                                   : BezierPoints{{0, swing}, {offset.x, swing}, {offset.x, 0}};
    return act::curveBy(seconds, curve.control1, curve.control2, curve.end);
}

std::vector<ActionPtr> getXYMoveActions(double seconds, Point offset, const Flight& flight) {
    if (!flight.isBack) return {groundLeg(seconds, offset, flight)};
    // The way back turns y round as well, so the two legs of an arc swing out to opposite sides.
    return {groundLeg(seconds / 2, offset, flight), groundLeg(seconds / 2, offset * -1, flight)};
}

std::vector<ActionPtr> getZMoveActions(double seconds, float rise, const Flight& flight) {
    if (flight.isZCurve) return MoveActionMgr::getParabolaZMoveActions(seconds, rise);
    return {act::moveBy(seconds, {0, rise})};
}

}  // namespace

MoveActions MoveActionMgr::getMoveActions(const MoveData& move, const Mover& mover,
                                          const Ground& ground, const std::optional<Rect>& view) {
    Point offset = groundOffsetOf(move);
    if (mover.isReversed) offset.x = -offset.x;
    if (mover.isDepthReversed) offset.y = -offset.y;
    const float rise = riseOf(move);
    return {getLinearMoveActions(secondsOf(move), offset, mover.position, ground, view, rise != 0),
            getParabolaZMoveActions(secondsOf(move), rise, mover.height)};
}

std::vector<ActionPtr> MoveActionMgr::getLinearMoveActions(double seconds, Point offset,
                                                           Point start, const Ground& ground,
                                                           const std::optional<Rect>& view,
                                                           bool hasHeight) {
    const auto reach = ground.getValidPoint(start, start + offset, view);
    const double share = reach ? reach->share : 0;
    std::vector<ActionPtr> actions;
    // With 2 seconds and a share of 0.25 it moves for 0.5, and with a height part it then waits
    // 1.5. The speed stays that of the full move.
    if (reach) actions.push_back(act::moveTo(seconds * share, reach->point));
    if (hasHeight && share < 1) actions.push_back(act::wait(seconds * (1 - share)));
    return actions;
}

std::vector<ActionPtr> MoveActionMgr::getParabolaZMoveActions(double seconds, float rise,
                                                              float startHeight) {
    // Up by the rise, then down by the rise and the start height: a rise of 100 from a height of
    // 50 makes 250, so of one second 0.4 go up and 0.6 down.
    const double way = 2.0 * rise + startHeight;
    if (way == 0) return {};
    // The clamp keeps both times from falling below 0 when the rise is negative.
    const double rising = seconds * std::clamp(rise / way, 0.0, 1.0);
    return {act::easeOut(act::moveBy(rising, {0, rise}), GravityRate),
            act::easeIn(act::moveTo(seconds - rising, {0, 0}), GravityRate)};
}

MoveActions MoveActionMgr::getForceMoveActions(const MoveData& move, const Flight& flight) {
    return {getXYMoveActions(secondsOf(move), groundOffsetOf(move), flight),
            getZMoveActions(secondsOf(move), riseOf(move), flight)};
}

BezierPoints getBezierPoints(Point end) {
    // Turning a leftward end round makes left and right mirror each other: (30, 40) bows by (-6.4,
    // 4.8), and (-30, 40) by (6.4, 4.8).
    const Point rightwards = directionOf(end.x < 0 ? end * -1 : end);
    const Point bow = Point{-rightwards.y, rightwards.x} * (BulgeShare * end.y);
    return {bow, end + bow, end};
}

}  // namespace game

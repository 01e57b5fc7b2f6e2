/*
 * Steers an element towards an entity tick by tick. Each tick raises the speed, turns the heading
 * by a limited angle and then moves along the new heading. mHeading is the working angle, from
 * which the element's rotation is derived. stop does not reset the speed, so a new start goes on
 * from the last one.
 */
#include "src/world/components/RotateFollowAction.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "src/base/GeometryHelpers.h"
#include "src/world/entity/Entity.h"

namespace game {

using engine::Point;

namespace {

constexpr double ChaseAcceleration = 800;
constexpr double SpeedAfterLoss = 200;
// Limits the curve: a full turn takes 360 points of flight, a circle of about 57 points radius.
constexpr double DegreesPerPoint = 1;
constexpr double GrabDistance = 10;
constexpr Point ChestAboveFeet{0, 50};
/// An element that is not rotated heads down.
constexpr double RestingHeading = 180;
constexpr double RadiansPerDegree = std::numbers::pi / 180;

}  // namespace

RotateFollowAction::RotateFollowAction(Element& element, std::string followEntityId,
                                       std::function<void()> onGet)
    : mElement(element), mFollowEntityId(std::move(followEntityId)), mOnGet(std::move(onGet)) {}

void RotateFollowAction::start() {
    if (mUpdate.isRunning() || !mElement.stage().getEntity(mFollowEntityId)) return;
    mHeading = mElement.rotation() + RestingHeading;
    mUpdate.start([this](double seconds) { followUpdate(seconds); }, 0);
}

void RotateFollowAction::followUpdate(double seconds) {
    const Entity* followed = mElement.stage().getEntity(mFollowEntityId);
    if (!followed) {
        mSpeed = SpeedAfterLoss;
        return stop();
    }
    const Point way = followed->position() + ChestAboveFeet - mElement.position();
    mSpeed += ChaseAcceleration * seconds;
    const double step = mSpeed * seconds;
    // What it would pass within this step is caught too, or a fast one would circle for ever.
    if (lengthOf(way) < std::max(GrabDistance, step)) {
        // The timer ends before the callback, and the element still makes its last turn and step
        // after it.
        stop();
        mOnGet();
    }
    fixAngle(way, step * DegreesPerPoint);
    fixPosition(step);
}

void RotateFollowAction::fixAngle(Point way, double mostDegrees) {
    // The swapped arguments measure clockwise from up: a way of (10, 0) gives 90.
    const double wanted = std::atan2(way.x, way.y) / RadiansPerDegree;
    // Folds the difference to the shorter side: from 350 to 10 it turns by 20, not back by 340.
    mHeading += std::clamp(std::remainder(wanted - mHeading, 360), -mostDegrees, mostDegrees);
    mElement.setRotation(static_cast<float>(mHeading - RestingHeading));
}

void RotateFollowAction::fixPosition(double distance) {
    const double heading = mHeading * RadiansPerDegree;
    mElement.setPosition(mElement.position() +
                         Point{static_cast<float>(std::sin(heading) * distance),
                               static_cast<float>(std::cos(heading) * distance)});
}

}  // namespace game

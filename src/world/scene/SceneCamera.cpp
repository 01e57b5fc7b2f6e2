/*
 * Moves the layers node so that a followed or fixed point stays in view. Each checkBindView step
 * picks one mode: a glide while time is left, else following an entity, else the start point if
 * nothing was ever placed. All modes end in place, which moves an axis only when the point leaves
 * the band of gPlayerOffsetRange. Shaking acts on the parent node and so does not disturb these
 * positions.
 */
#include "src/world/scene/SceneCamera.h"

#include <utility>

#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "src/world/entity/Entity.h"

namespace game {

using namespace engine;

namespace {

/// The camera rises a little faster than whoever walks into the depth.
constexpr float DepthStretch = 1.2f;
constexpr int ShakeTag = 1;

/// What has to show in the middle so that `point`, now shown at `shown`, is just inside the band.
float aimFor(float point, float shown, float bandStart, float bandWidth) {
    // For example, a point at 500 shown at 100, with a band from 200 that is 300 wide, gives 500 +
    // 150 = 650. Once 650 is in the middle, the point lies 150 to the left of it.
    if (shown < bandStart) return point + bandWidth / 2;
    if (shown > bandStart + bandWidth) return point - bandWidth / 2;
    return SceneCamera::Unchanged;
}

// No clamp: on a map narrower than the window, `least` is above `most`.
float withinEdges(float offset, float least, float most) {
    if (offset > most) return most;
    return offset < least ? least : offset;
}

}  // namespace

void SceneCamera::bindView(const std::string& entityId, double seconds) {
    bindViewEntityId = entityId;
    bindViewDuration = seconds;
    bindViewFinalPoint.reset();
    // A step of no time: with a duration of 0 the view jumps there now, otherwise the glide only
    // gets its starting point.
    checkBindView(0);
}

void SceneCamera::bindViewToPoint(Point point, double seconds) {
    bindViewEntityId.clear();
    bindViewDuration = seconds;
    bindViewFinalPoint = point;
    checkBindView(0);
}

void SceneCamera::unbindView() {
    bindViewEntityId.clear();
    bindViewDuration.reset();
    bindViewFinalPoint.reset();
}

void SceneCamera::checkBindView(double seconds) {
    if (bindViewDuration) {
        glide(seconds);
    } else if (!bindViewEntityId.empty()) {
        follow();
    } else if (!bindViewPoint) {
        place(mStartPoint);
    }
}

void SceneCamera::glide(double seconds) {
    // Read anew each step, so the glide tracks a moving entity. If the entity goes away, its last
    // position remains the goal.
    if (const auto position = positionOfFollowed()) bindViewFinalPoint = position;
    if (!bindViewFinalPoint) return unbindView();
    const Point goal = *bindViewFinalPoint;
    const double left = *bindViewDuration;
    if (left <= seconds) {
        bindViewDuration.reset();
        bindViewFinalPoint.reset();
        return place(goal);
    }
    bindViewDuration = left - seconds;
    const Point from = bindViewPoint.value_or(goal);
    // The share is taken of the time left, which keeps the speed even. Over 100 units with 2 s
    // left, a step of 0.5 s covers a quarter, 25; the next has 1.5 s left and covers a third of
    // 75, again 25.
    place(from + (goal - from) * static_cast<float>(seconds / left));
}

void SceneCamera::follow() {
    if (const auto position = positionOfFollowed()) {
        place(*position);
    } else {
        bindViewEntityId.clear();
    }
}

std::optional<Point> SceneCamera::positionOfFollowed() const {
    const Entity* entity = mStage.getEntity(bindViewEntityId);
    return entity ? std::optional(entity->position()) : std::nullopt;
}

void SceneCamera::place(Point point) {
    // Stored before the stretch, so glides reckon in ground coordinates. An unchanged point leaves
    // the layers where they are, even if viewAt has moved them meanwhile.
    if (std::exchange(bindViewPoint, point) == point) return;
    point.y *= DepthStretch;
    const Point shown = point + mLayers.position();
    const Rect& band = gPlayerOffsetRange;
    viewAt({aimFor(point.x, shown.x, band.x, band.width),
            aimFor(point.y, shown.y, band.y, band.height)});
}

void SceneCamera::viewAt(Point target) {
    if (target.x != Unchanged) mLayers.setX(offsetFor(target.x));
    if (target.y != Unchanged) {
        // The offset at which the map's far edge meets the window's: a window of 600 over layers
        // of 1000 gives -400.
        const float least = Director::DesignSize.height - mLayers.contentSize().height;
        mLayers.setY(withinEdges(gPlayerCenter.y - target.y, least, -mCorner.y));
    }
}

float SceneCamera::offsetFor(float x) const {
    const float least = Director::DesignSize.width - mLayers.contentSize().width;
    return withinEdges(gPlayerCenter.x - x, least, -mCorner.x);
}

Rect SceneCamera::view() const {
    return {-mLayers.x(), -mLayers.y(), Director::DesignSize.width, Director::DesignSize.height};
}

void SceneCamera::playEffectShack(float x, float y, float seconds) {
    Node& root = *mLayers.parent();
    // Both shakes would otherwise move the same node. The new one ends at the origin, wherever the
    // old one was stopped.
    root.stopAction(ShakeTag);
    root.runAction(act::sequence(act::easeIn(act::moveTo(0.1 * seconds, {x, y}), 3),
                                 act::easeElasticOut(act::moveTo(0.9 * seconds, {}))),
                   ShakeTag);
}

}  // namespace game

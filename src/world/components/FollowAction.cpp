/*
 * Steers a projectile with chained move actions and two timers. Straight flight and search run
 * side by side until findEntity has an enemy within the radius. moveToEntity and stepBy then call
 * each other through an action, aiming afresh for each step. mLife bounds the whole flight and is
 * not restarted when a new search begins.
 */
#include "src/world/components/FollowAction.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/scene/Actions.h"
#include "src/base/GeometryHelpers.h"
#include "src/world/entity/Entity.h"

namespace game {

using engine::Point;
namespace act = engine::act;

namespace {

/// Between two searches, for one step of a chase, and from the end of the flight to its removal.
constexpr double FollowBeat = 0.05;

}  // namespace

FollowAction::FollowAction(Entity& projectile, Search search, std::function<void()> onEnd)
    : mProjectile(projectile), mSearch(search), mOnEnd(std::move(onEnd)) {}

void FollowAction::start() {
    if (mSearch.duration > 0) {
        // A way of 300 in 1.5 seconds with a ratio of 2 gives a chase speed of 400. With no
        // duration the speed stays 0, and moveToEntity does not chase.
        mQuarry.speed = lengthOf(mSearch.moveBy) / mSearch.duration * mSearch.speedAddRatio;
    }
    startLife();
    flyAndSearch(mSearch.moveBy);
}

void FollowAction::start(Quarry quarry) {
    mQuarry = std::move(quarry);
    startLife();
    moveToEntity();
}

void FollowAction::startFindNextEntity(const std::string& finishedId) {
    mFinished.insert(finishedId);
    flyAndSearch(mDirection.value_or(Point{1, 0}) * static_cast<float>(lengthOf(mSearch.moveBy)));
}

void FollowAction::stop() {
    mLife.stop();
    mFind.stop();
}

void FollowAction::startLife() {
    const auto end = [this](double) {
        stop();
        mOnEnd();
    };
    mLife.start(end, std::max(mSearch.duration, 0.0) + FollowBeat);
}

void FollowAction::flyAndSearch(Point offset) {
    mProjectile.runAction(act::moveBy(std::max(mSearch.duration, 0.0), offset));
    mFind.start([this](double) { findEntity(); }, FollowBeat);
}

void FollowAction::findEntity() {
    // Takes the first match in the list, not the nearest.
    for (const Entity* enemy : getEnemysByEntity(mProjectile)) {
        if (mFinished.contains(enemy->entityId)) continue;
        if (distanceBetween(enemy->position(), mProjectile.position()) > mSearch.radius) continue;
        mQuarry.entityId = enemy->entityId;
        mFind.stop();
        // Otherwise the rest of the straight move would add itself to the chase.
        mProjectile.stopAllActions();
        moveToEntity();
        return;
    }
}

void FollowAction::moveToEntity() {
    if (mQuarry.speed <= 0) return;
    const auto stride = static_cast<float>(mQuarry.speed * FollowBeat);
    const Entity* quarry = mProjectile.stage().getEntity(mQuarry.entityId);
    if (!quarry) {
        if (mDirection) return stepBy(*mDirection * stride);
        return engine::log::debug("FollowAction:moveToEntity 找不到实体并且moveOffset为nil");
    }

    const Point way = quarry->position() - mProjectile.position();
    if (mQuarry.collideRadius && lengthOf(way) <= *mQuarry.collideRadius) {
        if (mQuarry.onCollide) mQuarry.onCollide();
        return;
    }
    // On top of the quarry there is no direction to take, so the last one is kept.
    if (way != Point()) mDirection = directionOf(way);
    mProjectile.updateDirection(way.x);
    // At speed 400 a stride is 20, so a quarry 12 away gets a step of 12, which stepBy makes in
    // 0.03 seconds instead of overshooting.
    stepBy(lengthOf(way) <= stride ? way : *mDirection * stride);
}

void FollowAction::stepBy(Point step) {
    const double seconds = std::min(lengthOf(step) / mQuarry.speed, FollowBeat);
    mProjectile.runAction(
        act::sequence(act::moveBy(seconds, step), act::call([this] { moveToEntity(); })));
}

}  // namespace game

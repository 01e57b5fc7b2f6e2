/*
 * Turns a component's move data into two lines of actions: one moves the element over the ground,
 * the other moves its display for the height. The constructor settles the ground offset, and start
 * builds and runs both.
 */
#include "src/world/components/PathwayAction.h"

#include "src/world/components/SkillComponent.h"

namespace game {

PathwayAction::PathwayAction(const SkillComponentRecord& record,
                             std::optional<engine::Point> target)
    : mMove(record.data.moveData),
      mFlight{.isBack = record.data.isBack,
              .isYCurve = record.data.isYCurve,
              .isZCurve = record.data.isZCurve,
              .isBulging = record.data.isCurTarget} {
    // A bulging curve goes further into the depth than it is told, and would miss.
    if (target && mFlight.isYCurve) target->y /= MoveActionMgr::ArcFactor;
    // FlyProp::init has already set a vertical projectile down at its target, so a ground offset
    // would move it twice.
    const engine::Point offset =
        record.data.isVertical ? engine::Point() : target.value_or(record.formatOffset());
    mMove.distance.x = offset.x;
    mMove.distance.y = offset.y;
}

void PathwayAction::start(Element& element, std::function<void()> moveEnd) const {
    auto [ground, height] = MoveActionMgr::getForceMoveActions(mMove, mFlight);
    // Appended to the ground line, so it runs when that is over, whatever the height line still
    // has to do.
    ground.push_back(engine::act::call(std::move(moveEnd)));
    if (!height.empty()) element.display().runAction(engine::act::sequence(std::move(height)));
    element.runAction(engine::act::sequence(std::move(ground)));
}

}  // namespace game

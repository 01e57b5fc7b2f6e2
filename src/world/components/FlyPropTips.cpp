/*
 * Places a landing mark and keeps it until it is told to die. create works out the offset from the
 * projectile's start, and getSkillComponentEntityData copies it into the record, so that the
 * projectile aims at the same spot. turnTo plays the die movement, whose end takes the mark off
 * the stage.
 */
#include "src/world/components/FlyPropTips.h"

#include "src/tables/Marks.h"
#include "src/world/components/MoveInstance.h"
#include "src/world/components/SkillComponent.h"

namespace game {

namespace {

/// Above the shadows and what else lies flat.
constexpr int ZORDER_LANDING_MARK = ZORDER_SHADOW + 2;

}  // namespace

std::shared_ptr<FlyPropTips> FlyPropTips::create(Stage& stage, const SkillComponentRecord& record,
                                                 const FlypropRow& row) {
    auto marker = engine::make<FlyPropTips>(stage, row.tipsType);
    marker->belongEntityId = record.belongEntityId;
    marker->init({.armatureRes = Marks::Landing,
                  .position = record.position,
                  .armatureRatio = row.tipsScale,
                  .originScale = record.originScale,
                  .zOrderType = ZORDERTYPE::BOTTOM});
    // The side is taken before the aim, which looks through this mark's enemies.
    if (const Entity* owner = marker->getBelongEntity()) marker->takeSideOf(*owner);
    marker->mTipsOffset = MoveInstance::getTipsOffset(*marker, record);
    marker->setPosition(record.position + marker->mTipsOffset);
    marker->setZOrder(ZORDER_LANDING_MARK);
    return marker;
}

FlyPropTips::FlyPropTips(Stage& stage, std::string tipsType)
    : Entity(stage, ENTITYTYPE::FLYPROPTIPS, getLocalEntityId()), mTipsType(std::move(tipsType)) {}

void FlyPropTips::onEnter() {
    Entity::onEnter();
    playActionInstance.playMovementName(mTipsType);
}

void FlyPropTips::turnTo(std::string_view newState, bool) {
    if (newState != ROLESTATE_DIE || isDead()) return;
    state = ROLESTATE_DIE;
    // A figure without that movement would never report its end, so it is removed here.
    if (!playActionInstance.playMovementName(state)) stage().removeEntity(entityId);
}

void FlyPropTips::animationCompleteEvent(const std::string&) {
    // The end of the opening movement may arrive here too and must leave the mark in place.
    if (isDead()) stage().removeEntity(entityId);
}

void FlyPropTips::animationLoopCompleteEvent(const std::string& movement) {
    animationCompleteEvent(movement);
}

}  // namespace game

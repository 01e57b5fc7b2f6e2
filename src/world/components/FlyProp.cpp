/*
 * Runs a striking component from launch to removal. init settles its side and target, and onEnter
 * then starts either a homing chase or a fixed path. A path that runs out ends in the row's
 * dieArmature burst, while turning to the die state marks the projectile spent and ends in
 * beHitArmature. dealAttack leads to that state once the limits in hitRecordInstance are reached.
 */
#include "src/world/components/FlyProp.h"

#include "src/rules/fight/AttributeSources.h"
#include "src/world/components/MoveInstance.h"
#include "src/world/components/PathwayAction.h"

namespace game {

using engine::the;

std::shared_ptr<FlyProp> FlyProp::create(Stage& stage, const SkillComponentRecord& record) {
    auto projectile = engine::make<FlyProp>(stage, record);
    SkillComponent::init(*projectile, record);
    return projectile;
}

FlyProp::FlyProp(Stage& stage, SkillComponentRecord record)
    : Entity(stage, ENTITYTYPE::FLYPROP, getLocalEntityId()), mRecord(std::move(record)) {
    flypropId = mRecord.data.id.value_or(0);
    randomDirection = true;
    orginAttribute = the<AttributeSources>().getFlyPropOrginAttribute();
    attribute = the<AttributeMgr>().getEntityWholeAttribute(NO_PROFESSION, orginAttribute);
}

// SkillComponent::init sets belongEntityId before this, so the owner can be looked up. A vertical
// projectile is moved to its landing spot here, as its path has no ground offset: started at x 100
// with a target 80 ahead, it begins at 180.
void FlyProp::init(const Look& look) {
    Entity::init(look);
    if (const Entity* owner = getBelongEntity()) takeSideOf(*owner);
    if (isFollow()) return;
    mTarget = MoveInstance::getCurTargetPosition(*this, mRecord);
    if (mRecord.data.isVertical) setPosition(position() + mTarget.value_or(mRecord.formatOffset()));
}

void FlyProp::onEnter() {
    Entity::onEnter();
    SkillComponent::onEnter(*this, mRecord);
    if (armature()) state = ROLESTATE_SKILL;
    if (mRecord.tipsEntity) addCreateEntityId(mRecord.tipsEntity->entityId);
    if (isFollow()) return startHoming();
    PathwayAction(mRecord, mTarget).start(*this, [this] {
        // The path reports its end even when it takes no time, so without this check a projectile
        // with no way would end on entering; animationCompleteEvent ends that one.
        if (hasWay()) endWith(&FlypropRow::dieArmature);
    });
}

void FlyProp::startHoming() {
    FollowAction::Search search{mRecord.data.moveData.seconds, mRecord.formatOffset(),
                                mRecord.data.findRadius};
    if (skillData.flyprop) search.speedAddRatio = skillData.flyprop->speedAddRatio;
    mHoming.emplace(*this, search, [this] { stage().removeEntity(entityId); });
    mHoming->start();
}

void FlyProp::onRemoved() {
    Entity::onRemoved();
    if (mHoming) mHoming->stop();
}

void FlyProp::animationCompleteEvent(const std::string&) {
    if (!hasWay()) endWith(&FlypropRow::dieArmature);
}

void FlyProp::turnTo(std::string_view newState, bool) {
    buffInfoInstance.removeFrameEventBuffs();
    if (newState != ROLESTATE_DIE || mIsSpent) return;
    mIsSpent = true;
    isCanBeHit = false;
    hitRecordInstance.updateRecord();
    endWith(&FlypropRow::beHitArmature);
}

void FlyProp::turnToBeHit(Entity&, BoxAttackType, std::optional<double>) {
    turnTo(ROLESTATE_DIE);
}

void FlyProp::endWith(Burst burst) {
    if (Entity* owner = getBelongEntity()) owner->unbindSkillComponent(*this);
    // A record with isByEditor false counts as having no row. Without a row, or without this burst
    // in it, the projectile is removed at once.
    const FlypropRow* row = mRecord.isByEditor ? skillData.flyprop : nullptr;
    if (row && row->*burst) return mBurst.createArmature(*(row->*burst));
    stage().removeEntity(entityId);
}

void FlyProp::dealAttack(const std::string& targetId) {
    const HitRecord& record = hitRecordInstance;
    if (record.isMaxHitCount()) return turnTo(ROLESTATE_DIE);
    // Still below the limit for this target, so it stays with him; the aim limit matters only once
    // he is done.
    if (!record.isMaxPerHitCount(targetId)) return;
    if (record.isMaxAimCount()) return turnTo(ROLESTATE_DIE);
    if (mHoming && isOnStage()) mHoming->startFindNextEntity(targetId);
}

bool FlyProp::isHitValid(int frame) const {
    return !mIsSpent && Entity::isHitValid(frame);
}

bool FlyProp::isBeHitValid(const Entity& target) const {
    return !mIsSpent && Entity::isBeHitValid(target);
}

}  // namespace game

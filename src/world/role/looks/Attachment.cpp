/*
 * Replaces, places and removes a single armature drawn behind an entity, with update fitting it to
 * the hit box's bottom and the facing.
 */
#include "src/world/role/looks/Attachment.h"

#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/Entity.h"
#include "src/world/resources/Figures.h"

namespace game {

namespace {

constexpr int BehindTheBody = -1;

}  // namespace

engine::Armature* Attachment::show(int id, const std::string& folder, const std::string& name) {
    stopAllEffect();
    // Kept even if no armature can be made, so the id counts as shown and is not tried again until
    // another replaces it.
    mShownId = id;
    const auto figure =
        name.empty() ? nullptr : createArmature(folder + name + "/" + name + ".export", name);
    if (!figure) return nullptr;
    mArmature = mWearer.add(figure, BehindTheBody);
    // Places it at once rather than at the next update.
    update();
    return figure.get();
}

void Attachment::stopAllEffect() {
    if (mArmature) mArmature->removeFromParent();
    mArmature.reset();
    mShownId = 0;
}

void Attachment::runAction(engine::ActionPtr action) {
    if (mArmature) mArmature->runAction(std::move(action));
}

void Attachment::update() {
    if (!mArmature) return;
    mArmature->setPosition(
        AnimationBoxMgr::getBeHitBoxPoint(mWearer, AnimationBoxMgr::BoxPlace::Bottom));
    mArmature->setScaleX(mWearer.facingSign());
}

}  // namespace game

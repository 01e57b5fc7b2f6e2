/*
 * Shows the mount that a row names and keeps its movement, direction and name height in step with
 * the rider.
 */
#include "src/world/role/looks/MountEffect.h"

#include "src/base/global.h"
#include "src/tables/Tables.h"

namespace game {

namespace {

constexpr float UsualMountHeight = 320;

}  // namespace

void MountEffect::playEffect(int mountId) {
    if (mountId == shownId()) return;
    const MountRow* row = engine::the<Tables>().TB_mount.find(mountId);
    show(mountId, "res/mount/role/", row ? row->mount_arm_pic : "");
    // A new mount starts out standing; if none could be made, turnTo finds no armature and does
    // nothing.
    turnTo(ROLEACTION_STAND);
}

void MountEffect::turnTo(const std::string& action) {
    if (armature() && (action == ROLEACTION_STAND || action == ROLEACTION_RUN)) {
        armature()->play(action);
    }
}

void MountEffect::updateDirection(float scaleX) {
    // A scale of 0 would flatten the mount to nothing, so the last direction stays.
    if (armature() && scaleX != 0) armature()->setScaleX(scaleX);
}

float MountEffect::getMountHeight() const {
    // Without a row for the shown id the height is 320.
    const MountRow* row = engine::the<Tables>().TB_mount.find(shownId());
    return row ? static_cast<float>(row->nameHeight) : UsualMountHeight;
}

}  // namespace game

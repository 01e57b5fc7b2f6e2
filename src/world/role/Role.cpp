/*
 * Joins the parts that a fighting figure is made of and passes events on to them: entering, each
 * frame, finished movements, turning and removal. A frame moves him first, then lets Actor follow,
 * and runs the clocks of the fight last. Halo and shadow depend on mIsMount, which showMount sets,
 * so showHalo has to come after it.
 */
#include "src/world/role/Role.h"

#include "src/state/role/DTRole.h"

using engine::the;

namespace game {

void Role::init(const Look& look) {
    for (const std::string& passiveId : passiveSkill) passiveSkillInstance.add(passiveId);
    Actor::init(look);
    if (const ArmatureRow* row = armatureData()) {
        // An effect that is set already, as from a monster's row, wins over the armature's.
        if (!dieEffect) dieEffect = row->dieEffect;
        isPlayDieAction = row->isPlayDieAction;
    }
    speed = attribute[Attr::speed];
    if (!stage().isFightType()) showMount();
    turnTo(firstState());
    showHalo();
}

const char* Role::firstState() const {
    if (!fun.empty()) return ROLESTATE_FUN;
    return isCurrent && stage().isFightType() ? ROLESTATE_SHOW : ROLESTATE_STAND;
}

void Role::onEnter() {
    Actor::onEnter();
    // Whoever comes in dead lies there at once, without falling first. The living may come in with
    // less than full hp, and no blow has yet set off the passive skills that heed it.
    if (isOutOfHp()) {
        updateInfoInstance.dealDie();
        skipDieMovement();
    } else {
        checkPassiveSkill(PASSIVE_SKILL_TYPE::HP_CHANGE);
    }
}

void Role::onRemoved() {
    saveEnergy();
    Actor::onRemoved();
}

void Role::dealloc() {
    if (skillRemindInstance) skillRemindInstance->removeNextStep();
    Actor::dealloc();
}

Element::Moved Role::update(float seconds) {
    // Before his name and shadow are put where he is.
    moveActionInstance.update(seconds);
    const Moved moved = Actor::update(seconds);
    // A preview keeps these clocks going in any scene, even for the dead; a real fight does so
    // only for the living.
    if (stage().isPreview() || (stage().isFightType() && !isDead())) updateFight(seconds);
    return moved;
}

void Role::updateFight(float seconds) {
    leaveFightTime += seconds;
    skillCDInstance.update(seconds);
    skillOptionInstance.update();
    skillFrameInstance.update(seconds);
    passiveSkillInstance.update(seconds);
    buffEffectInstance.update();
    haloEffectInstance.update();
    mountEffectInstance.update();
    if (energyEventInstance) energyEventInstance->update(seconds);
    skillActionSpecialInstance.update(seconds);
}

void Role::animationCompleteEvent(const std::string& movement) {
    Actor::animationCompleteEvent(movement);
    // Runs over a copy, since a hook may add or remove hooks.
    for (const MovementHook& hook : std::vector(mHooks)) hook(movement);
}

// Fighting

void Role::checkPassiveSkill(PASSIVE_SKILL_TYPE type, Entity* other) {
    passiveSkillInstance.check(type, other);
}

void Role::checkSkillTrigger(SKILL_TRIGGER_TARGET kind, Entity* victim) {
    skillTriggerInstance.check(kind, victim);
}

bool Role::isTriggerProtectByHurt(double damage) {
    // The blow is recorded before the question, so that it counts itself. Asking twice about one
    // blow would record it twice.
    behitProtectInstance.updateRecordHurt(damage);
    return behitProtectInstance.isTriggerProtect();
}

void Role::reviseEnergy() {
    if (stage().isFightType() && energyEventInstance)
        energyEventInstance->reviseSwitchSceneEnergy();
}

void Role::saveEnergy() {
    // Other figures must not overwrite the hero's stored energy, nor may a preview.
    if (!isCurrent || !energyEventInstance || stage().isPreview()) return;
    the<DTRole>().mMp = energyEventInstance->getCurrentEnergy();
}

// Halo and mount

void Role::setHaloData(const HaloData& halo) {
    haloData = halo;
    showHalo();
}

void Role::showHalo() {
    // Id 0 takes the place of his halo while he rides.
    haloEffectInstance.playEffect(mIsMount ? 0 : haloData.cur_halo_id);
}

void Role::setMountData(const MountData& mounts) {
    if (stage().isFightType()) return;
    mountData = mounts;
    // Mount and halo are put at his feet, which must not be in the stirrups then.
    if (mIsMount) playActionInstance.playMovementName(ROLEACTION_STAND);
    showMount();
    updateNameLabelPosition();
    showHalo();
    turnTo(ROLESTATE_STAND);
}

void Role::showMount() {
    mIsMount = mountData.cur_mount_id != 0;
    mountEffectInstance.playEffect(mountData.cur_mount_id);
    // On foot the shadow is his armature's, in the saddle the mount's. A mount without a row
    // leaves the shadow as it was.
    if (!mIsMount) {
        const ArmatureRow* own = armatureData();
        setShadow(own ? own->shadowOffset : engine::Point{}, own ? own->shadowSize : std::nullopt);
    } else if (const MountRow* mount = the<Tables>().TB_mount.find(mountData.cur_mount_id)) {
        setShadow(mount->shadowOffset, mount->shadowSize);
    }
}

bool Role::ride(const std::string& action) {
    if (mIsMount) mountEffectInstance.turnTo(action);
    return mIsMount;
}

std::optional<float> Role::getMountHeight() const {
    if (!mIsMount) return std::nullopt;
    return mountEffectInstance.getMountHeight();
}

void Role::onTurned(float scaleX) {
    mountEffectInstance.updateDirection(scaleX);
    Actor::onTurned(scaleX);
}

}  // namespace game

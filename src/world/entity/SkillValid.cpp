/*
 * Carries a blow from the attacker's frame to the victim's hit points. On the attacker's side the
 * touched enemies wait in a list that is worked through until a hit-stop interrupts it; a later
 * skillToEnemys takes up the rest with the same boxes and frame. For each one in range the
 * attacker calls beHit on the victim's own component, which rolls the damage, shows it and decides
 * on the reaction. CalculateHit is separate from beHit because the owner may defer the hit, and it
 * therefore works from an id and an outcome alone.
 */
#include "src/world/entity/SkillValid.h"

#include <algorithm>

#include "src/base/NotifyMgr.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/Entity.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/entity/FightHud.h"
#include "src/world/entity/FlyBloodSprite.h"
#include "src/world/resources/SoundMgr.h"

using engine::the;
using engine::Value;
namespace act = engine::act;

namespace game {

namespace {

constexpr int MostHitStopsAFrame = 2;
constexpr double FlashSeconds = 0.1;
constexpr int FlashTag = 10003;

/// The row is that of what strikes, the attributes are its owner's.
HurtOutcome rollHurt(const Entity& attacker, const Entity* owner, const Entity& victim) {
    // A projectile may have lost its owner, and without the owner's attributes there is nothing to
    // roll with.
    if (owner == nullptr) return {};
    Blow blow{.levelHurtRatio = attacker.skillData.levelHurtRatio * owner->hurtRatio,
              .fixed_hurt = owner->skillData.fixed_hurt * owner->hurtRatio};
    if (attacker.skillData) {
        blow.hurt_type = attacker.skillData.read([](const auto& row) { return row.hurt_type; });
        blow.hurt_number = attacker.skillData.read([](const auto& row) { return row.hurt_number; });
    }
    Attacker strength{owner->attribute, owner->level};
    if (owner->barrierData != nullptr) strength.barrierDamageType = owner->barrierData->damageType;
    return attack1(blow, strength, victim.attribute, the<engine::Random>());
}

void countCombo(const Entity& attacker) {
    auto* hud = follower<FightHud>();
    if (hud == nullptr || attacker.stage().isPreview()) return;
    const Entity* hero = attacker.stage().getCurrentPlayer();
    // A clone made by the hero adds to his combo as if he had struck himself.
    const bool isHerosClone =
        attacker.iSCloned && hero != nullptr && hero->isHaveCreateEntityId(attacker.entityId);
    if (attacker.isCurrent || isHerosClone) hud->onPlayerHit();
}

void announceHit(const Entity& attacker, Entity& victim) {
    // The flag is up only while push runs, so a listener that needs it must read it within that
    // call.
    victim.isRightNowBeHit = true;
    the<NotifyMgr>().push(fight::Struck, Value::table({{"behitEntityId", victim.entityId},
                                                       {"hitEntityId", attacker.entityId}}));
    victim.isRightNowBeHit = false;
}

}  // namespace

// The attacker

void SkillValid::skillToAll(const std::vector<HitBox>& boxes, int frame,
                            const std::vector<Entity*>& enemies) {
    // Only the address is kept. The boxes must stay alive and in place for as long as enemies may
    // be waiting.
    mBoxes = &boxes;
    mFrameIndex = frame;
    mPauseActionCount = mPauseHitCount = 0;
    // Reversed so that pop_back takes the nearest first: A, B, C is stored as C, B, A. The
    // references are weak, and one whose entity has gone meanwhile reads as null and is skipped.
    mEnemys.assign(enemies.rbegin(), enemies.rend());
    skillToEnemys();
}

void SkillValid::skillToEnemys() {
    bool hasHit = false;
    bool isStopped = false;
    while (!isStopped && !mEnemys.empty()) {
        Entity* target = mEnemys.back().get();
        mEnemys.pop_back();
        if (target == nullptr) continue;
        const auto attackType = AnimationBoxMgr::isInRange(mEntity, *target, *mBoxes, mFrameIndex);
        if (!attackType) continue;

        // A stop ends the loop only after this target has been dealt with, so the one that causes
        // it is still hit.
        isStopped = startHitStop();
        mEntity.hitRecordInstance.recordHit(target->entityId);
        // Such a target is recorded and can stop time, but takes no blow and causes no sound.
        if (!target->isAppear) {
            target->skillValidInstance.beHit(mEntity, *attackType, mEntity.beHitPause);
            hasHit = true;
        }
        // A follower deals with one target a call and leaves here, before the sound below.
        if (mEntity.isFollow()) return mEntity.dealAttack(target->entityId);
    }
    if (hasHit && mEntity.skillData.skill != nullptr) {
        // One sound for the whole call, however many were hit.
        the<SoundMgr>().playerSouncById(mEntity.entityId, mEntity.skillData.skill->hitSoundId,
                                        mEntity.volume());
    }
}

bool SkillValid::startHitStop() {
    if (mEntity.hitPause == 0.0) return false;
    const int action = mEntity.hitRecordInstance.actionCount();
    // A new action count gives a fresh allowance. Within one count, three enemies in range go like
    // this: A stops time, B stops time on the next call, and C is hit without a stop.
    if (std::exchange(mPauseActionCount, action) != action) mPauseHitCount = 0;
    if (mPauseHitCount >= MostHitStopsAFrame) return false;
    ++mPauseHitCount;
    mEntity.playActionInstance.pauseWithHit();
    return true;
}

// The victim

void SkillValid::beHit(Entity& attacker, BoxAttackType attackType, std::optional<double> pause) {
    // One that cannot be destroyed only reacts: no skill triggers, no roll, no number and no
    // combo.
    if (!mEntity.isCanBeDestroy) {
        mEntity.showChangeInstance.updateDirectionWithHitEntity(attacker);
        mEntity.beHitSpecial();
        return mEntity.turnToBeHit(attacker, attackType, pause);
    }
    // These run before the roll, so whatever they change in the attributes already counts for this
    // blow.
    attacker.checkSkillTrigger(SKILL_TRIGGER_TARGET::HIT, &mEntity);
    attacker.checkPassiveSkill(PASSIVE_SKILL_TYPE::HIT, &mEntity);
    mEntity.checkPassiveSkill(PASSIVE_SKILL_TYPE::BEHIT, &attacker);

    const bool isProjectile = attacker.entityType == ENTITYTYPE::FLYPROP;
    Entity* owner = isProjectile ? attacker.getBelongEntity() : &attacker;
    const HurtOutcome hurt = rollHurt(attacker, owner, mEntity);
    mEntity.beHitEffectInstance.playEffect(attacker, hurt.type);
    // A blow that was dodged or did not get through shows its label and ends here, without combo
    // or notice.
    if (hurt.type == HURT_BEHAVIOR_TYPE_ELUSION ||
        hurt.type == HURT_BEHAVIOR_TYPE_NOT_BREAK_DEFENCE) {
        mEntity.showChangeInstance.updateDirectionWithHitEntity(attacker);
        return FlyBloodHandler(hurt, owner);
    }
    if (hurt.hurt > 0) {
        mEntity.beHitSpecial();
        const HitOutcome outcome{owner->entityId, hurt};
        if (!owner->deferHit(mEntity, outcome)) CalculateHit(outcome);
        countCombo(attacker);
        const bool isProtected = mEntity.isTriggerProtectByHurt(static_cast<double>(hurt.hurt));
        // Endurance suppresses the reaction, not the damage, and protection set off by this hurt
        // overrides it.
        if (isProtected || !mEntity.attribute.is(Attr::endure)) react(attacker, attackType, pause);
    }
    if (attacker.entityType != ENTITYTYPE::BARRIER) announceHit(attacker, mEntity);
}

void SkillValid::react(Entity& attacker, BoxAttackType attackType, std::optional<double> pause) {
    mEntity.unfixDirection();
    mEntity.randomDirection = true;
    mEntity.showChangeInstance.updateDirectionWithHitEntity(attacker);
    mEntity.turnToBeHit(attacker, attackType, pause);

    engine::Node& display = mEntity.display();
    // An earlier flash still under way would tint the figure back in the middle of the new one.
    display.stopAction(FlashTag);
    display.setColor(colors::Red);
    display.runAction(
        act::sequence(act::wait(FlashSeconds), act::tintTo(FlashSeconds, mEntity.armatureColor)),
        FlashTag);
}

bool SkillValid::CalculateHit(const HitOutcome& outcome) {
    // Looked up by id, since the owner may have left by the time a deferred hit is settled. The
    // damage of an owner who is gone still counts.
    Entity* owner = mEntity.stage().getEntity(outcome.ownerEntityId);
    const auto damage = static_cast<double>(outcome.hurt.hurt);
    const double hp = getCurrentHp(damage).left;
    FlyBloodHandler(outcome.hurt, owner);
    if (owner == nullptr || owner->isHurtEnemyValid) {
        // The first to bring the hit points to zero stays the murderer; later blows do not replace
        // him.
        if (hp == 0 && mEntity.murdererEntityId.empty()) {
            mEntity.murdererEntityId = outcome.ownerEntityId;
        }
        mEntity.updateInfoInstance.addHurt(damage);
    }
    if (const auto stolen = static_cast<double>(outcome.hurt.suckBlood); owner && stolen > 0) {
        owner->showChangeInstance.showLabel(LABELTYPE::ADDHP, stolen);
        // Healing goes through the same call as damage, with the sign turned.
        owner->updateInfoInstance.addHurt(-stolen);
    }
    return hp == 0;
}

SkillValid::Hp SkillValid::getCurrentHp(double damage) const {
    const double hp = mEntity.attribute[Attr::hp];
    // A blow of 50 against 30 points leaves 0 and takes 30, not 50.
    const double left = std::max(hp - damage, 0.0);
    return {left, hp - left};
}

void SkillValid::FlyBloodHandler(const HurtOutcome& hurt, const Entity* owner) {
    auto label =
        mEntity.showChangeInstance.makeLabel(static_cast<double>(hurt.hurt), hurt.type, owner);
    // A missing owner counts as one who does not face left.
    const auto number = engine::make<FlyBloodSprite>(
        std::move(label), owner != nullptr && owner->direction() == ELEMENTDIRE::LEFT);
    number->startParabola();
    mEntity.stage().addFlyBloodSprite(number);
}

}  // namespace game

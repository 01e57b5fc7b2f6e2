/*
 * Shows what flashes on a victim. playEffect() picks one way: nothing for a dodge, the stoic
 * flash, a barrier's figures or the attacker's spark. Each way ends in addEffect(), which builds a
 * figure, plays it once and hangs it on the victim. The callers then turn, stretch or move it
 * through the returned pointer, which may be null. A physical blow may bring a second splash a
 * little later through the scheduler.
 */
#include "src/world/entity/BeHitEffect.h"

#include "engine/base/Random.h"
#include "engine/scene/Scheduler.h"
#include "src/base/NodeHelpers.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/Entity.h"
#include "src/world/resources/Figures.h"

using engine::Armature;
using engine::Point;
using engine::the;

namespace game {

namespace {

constexpr const char* DefaultSpark = "13030209";
constexpr const char* StoicFlash = "13030206";
constexpr const char* SecondSplash = "13030211";
constexpr double SplashChance = 0.3;
constexpr double SplashDelay = 0.2;
/// The name stands so far above the head.
constexpr float HeadBelowName = 20;

// An empty id and "0" both stand for no effect.
bool namesEffect(const std::string& armatureId) {
    return !armatureId.empty() && armatureId != "0";
}

/// Clockwise, as nodes turn.
float sparkRotation(const BoxEffect& spark) {
    // With rot 10, a blow marked up draws 35 to 55 degrees and one marked down -40 to -20. The
    // sign is turned at the end, so up returns -55 to -35.
    auto degrees = static_cast<float>(the<engine::Random>().whole(-spark.rot, spark.rot));
    if (spark.pos == BoxEffect::PosIs::up) degrees += 45;
    if (spark.pos == BoxEffect::PosIs::down) degrees -= 30;
    return -degrees;
}

}  // namespace

void BeHitEffect::playEffect(const Entity& attacker, HurtBehaviorType behavior) {
    if (behavior == HURT_BEHAVIOR_TYPE_ELUSION) return;
    const bool isFaint = attacker.isReportedElsewhere() || mEntity.isReportedElsewhere();
    // Asked before the kind of entity, so a barrier with this attribute flashes too and throws no
    // splinters.
    if (mEntity.attribute.is(Attr::endure)) {
        // Those of a whole crowd would add up to a golden wall before him.
        if (!isFaint) playStoic();
    } else if (mEntity.entityType == ENTITYTYPE::BARRIER) {
        playBarrierEffect(attacker, isFaint);
    } else {
        showEffect(attacker, behavior, isFaint);
    }
}

void BeHitEffect::showEffect(const Entity& attacker, HurtBehaviorType behavior, bool isFaint) {
    const BoxEffect* spark =
        AnimationBoxMgr::getBoxsAttribute(attacker.getArmatureRes(), attacker.getAction());
    // The default spark comes without a tilt and without the chance of a second splash.
    if (spark == nullptr || !namesEffect(spark->l1id)) return playDefaultEffect(isFaint);

    // Drawn once, so that the spark and its later splash lean the same way.
    const float rotation = sparkRotation(*spark);
    const bool isPhysical = behavior == HURT_BEHAVIOR_TYPE_PHYSICALE;
    if (Armature* effect = addEffect(spark->l1id, BEHIT_EFFECT1, isFaint,
                                     {isPhysical ? "action2" : "", "action1"})) {
        effect->setRotation(rotation);
    }
    // The chance is drawn for physical blows only, and whether the spark's figure could be made
    // plays no part. A faint blow keeps its splash but leaves the stage still.
    if (isPhysical && the<engine::Random>().real() <= SplashChance) {
        if (!isFaint) mEntity.stage().playEffectShack(-30, -5, 0.1f);
        splashLater(rotation, isFaint);
    }
}

void BeHitEffect::splashLater(float rotation, bool isFaint) {
    const auto splash = [this, rotation, isFaint] {
        // The victim may live on and yet have left the stage during the delay.
        if (!mEntity.isOnStage()) return;
        if (Armature* effect = addEffect(SecondSplash, BEHIT_PIAOXUE, isFaint)) {
            effect->setRotation(rotation);
        }
    };
    // Not an action of the victim, who is frozen.
    the<engine::Scheduler>().once(engine::whileAlive(&mEntity, splash), SplashDelay);
}

void BeHitEffect::playBarrierEffect(const Entity& attacker, bool isFaint) {
    const BarrierRow* barrier = mEntity.barrierData;
    if (barrier == nullptr || !barrier->beHitEffect) return playDefaultEffect(isFaint);
    for (const std::string& armatureId : *barrier->beHitEffect) {
        if (Armature* effect = addEffect(armatureId, BEHIT_EFFECT1, isFaint, {"action1"})) {
            // Replaces the mirroring that addEffect() took from the victim: these figures follow
            // the attacker's facing.
            effect->setScaleX(attacker.facingSign());
            effect->setPosition(AnimationBoxMgr::getBeHitBoxPoint(mEntity));
        }
    }
}

void BeHitEffect::playDefaultEffect(bool isFaint) {
    // Without a list of movements, addEffect() falls back to the figure's first.
    addEffect(DefaultSpark, 0, isFaint);
}

void BeHitEffect::playStoic() {
    Armature* flash = addEffect(StoicFlash, BEHIT_EFFECT1, false);
    if (flash == nullptr) return;
    const float height = mEntity.bodyHeight();
    const Entity* hero = mEntity.stage().getCurrentPlayer();
    // The flash is sized by the current player's name height. A body of 180 against 120 gives 1.5;
    // without a player or a name height it stays 1.
    const float scale = hero && hero->nameHeight() ? height / *hero->nameHeight() : 1;
    flash->setScaleY(scale);
    // Shifted against the facing by a quarter of the scaled height: 180 * 1.5 / 4 = 67.5.
    flash->setX(flash->x() - mEntity.facingSign() * height * scale / 4);
}

void BeHitEffect::playDieEffect(const std::string& armatureId, const std::string& movement,
                                float scale) {
    if (Armature* effect = addEffect(armatureId, DIE_EFFECT, false, {movement})) {
        // Overwrites the mirrored horizontal scale from addEffect(), which is why this effect
        // looks the same for both facings.
        effect->setScale(scale);
        effect->setPosition(AnimationBoxMgr::getBeHitBoxPoint(mEntity));
    }
}

Point BeHitEffect::getEffectPosition() const {
    // A body height of 140 gives 60 above the display's position if a name is shown, (140 - 20) /
    // 2, and 70 if not.
    const float height = mEntity.bodyHeight() - (mEntity.nameHeight() ? HeadBelowName : 0);
    return mEntity.display().position() + Point{0, height / 2};
}

Armature* BeHitEffect::addEffect(const std::string& armatureId, int z, bool isFaint,
                                 std::initializer_list<std::string> movements) {
    const auto effect = createArmature(armatureId);
    if (!effect) return nullptr;
    effect->setScaleX(mEntity.facingSign());
    effect->setPosition(getEffectPosition());
    if (isFaint) effect->setOpacity(OpacityOfOthers);
    // Registered before play(), so that the end of the movement finds its listener.
    registerRemoveAfterArmaturePlayEnd(effect.get());
    const auto known = std::ranges::find_if(
        movements, [&](const std::string& movement) { return effect->hasMovement(movement); });
    // Once, whatever it was drawn for: a loop would stay on the victim for good.
    effect->play(known == movements.end() ? "" : *known, Armature::Loop::Once);
    // The victim holds the figure from here on. The pointer is meant for use at once, as the
    // figure goes when it has played.
    return mEntity.add(effect, z);
}

}  // namespace game

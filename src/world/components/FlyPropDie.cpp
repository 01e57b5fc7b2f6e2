/*
 * Replaces the projectile's picture with a burst and removes the projectile when the burst first
 * ends or loops. createArmature clears a burst that is still playing, and show stores the new one
 * in skillArmature, where the next call finds it.
 */
#include "src/world/components/FlyPropDie.h"

#include "src/world/entity/Entity.h"
#include "src/world/resources/Figures.h"

namespace game {

void FlyPropDie::createArmature(const ScaledEffect& burst) {
    if (!mProjectile.skillArmature) return show(burst);
    mProjectile.skillArmature->removeFromParent();
    mProjectile.skillArmature.reset();
    // The burst is captured by value, since the call runs later. By then skillArmature is empty,
    // so the same method goes on to show.
    mProjectile.runAction(engine::act::call([this, burst] { createArmature(burst); }));
}

void FlyPropDie::show(const ScaledEffect& burst) {
    const auto remove = [this] { mProjectile.stage().removeEntity(mProjectile.entityId); };
    // Qualified, because the member of the same name hides the free function.
    const auto armature = game::createArmature(burst.armature);
    // What cannot be played would never end.
    if (!armature || !(burst.action.empty() || armature->hasMovement(burst.action)))
        return remove();

    engine::Node& body = mProjectile.display();
    body.setVisible(false);
    armature->setPosition(body.position());
    armature->setColor(body.color());
    armature->setScaleX(burst.scale.x * mProjectile.facingSign());
    armature->setScaleY(burst.scale.y);
    armature->setMovementHandler([remove](auto&, engine::MovementEvent event, const auto&) {
        if (event != engine::MovementEvent::Start) remove();
    });
    mProjectile.skillArmature = mProjectile.add(armature);
    armature->play(burst.action);
}

}  // namespace game

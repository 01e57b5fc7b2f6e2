/*
 * Keeps a cut-scene figure's energy and skill frames running beside Actor's update, and lays down
 * at once whoever enters without hp.
 */
#include "src/world/role/PlotEntity.h"

namespace game {

void PlotEntity::onEnter() {
    Actor::onEnter();
    if (!isOutOfHp()) return;
    turnTo(ROLESTATE_DIE);
    skipDieMovement();
}

Element::Moved PlotEntity::update(float seconds) {
    const Moved moved = Actor::update(seconds);
    leaveFightTime += seconds;
    if (energyEventInstance) energyEventInstance->update(seconds);
    skillFrameInstance.update(seconds);
    return moved;
}

}  // namespace game

/*
 * Narrows the foes that AiRole allows: a struck one counts within the wander width, another only
 * within the attack width while some enemy is struck.
 */
#include "src/world/ai/minds/AiMate.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {

bool isStruck(const Entity* foe) {
    return foe->updateInfoInstance.isStruckByOthers();
}

}  // namespace

bool AiMate::mayFight(const Entity& foe) const {
    if (!AiRole::mayFight(foe)) return false;
    const Role& mate = blackboard.model;
    // Only x is measured, so a distance in y rules nobody out.
    const float away = std::abs(foe.x() - mate.moveActionInstance.reportedPlace().x);
    if (isStruck(&foe)) return away < areas().wanderArea.width;
    return away < areas().attackArea.width &&
           std::ranges::any_of(getEnemysByEntity(mate), isStruck);
}

}  // namespace game

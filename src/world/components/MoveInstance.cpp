/*
 * Chooses an aim as an offset from a component's start. A mark searches first and to both sides;
 * its projectile then reuses that offset instead of searching again, so the two agree even if
 * enemies have moved since.
 */
#include "src/world/components/MoveInstance.h"

#include "src/base/GeometryHelpers.h"
#include "src/world/components/SkillComponent.h"
#include "src/world/entity/Entity.h"

namespace game {

using engine::Point;

namespace {

std::optional<Point> aimAtNearest(const Entity& seeker, const SkillComponentRecord& record,
                                  bool looksBehind) {
    const double reach = lengthOf(record.formatOffset());
    std::optional<Point> nearest;
    for (const Entity* enemy : getEnemysByEntity(seeker)) {
        if (!enemy->isCanBeHit) continue;
        const Point way = enemy->position() - record.position;
        const bool isBehind = record.direction == ELEMENTDIRE::LEFT ? way.x > 0 : way.x < 0;
        if (isBehind && !looksBehind) continue;
        // The reach is the first bound, so an enemy exactly at that distance is not taken, and of
        // two equally near the first stays.
        if (lengthOf(way) < (nearest ? lengthOf(*nearest) : reach)) nearest = way;
    }
    const SkillComponentData& data = record.data;
    if (!nearest || data.isVertical || data.isYCurve || data.isZCurve) return nearest;
    // An enemy at (30, 40) with a reach of 100 gives (60, 80), so the flight goes on past him.
    return directionOf(*nearest) * static_cast<float>(reach);
}

}  // namespace

std::optional<Point> MoveInstance::getCurTargetPosition(const Entity& projectile,
                                                        const SkillComponentRecord& record) {
    if (!record.data.isCurTarget) return std::nullopt;
    if (record.tipsEntity) return record.tipsEntity->tipsOffset;
    return aimAtNearest(projectile, record, record.data.isHitBehind && !record.data.isBack);
}

Point MoveInstance::getTipsOffset(const Entity& marker, const SkillComponentRecord& record) {
    if (!record.data.isCurTarget) return record.formatOffset();
    return aimAtNearest(marker, record, true).value_or(record.formatOffset());
}

}  // namespace game

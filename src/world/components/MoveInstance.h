#pragma once

#include <optional>

#include "engine/base/Geometry.h"

namespace game {

class Entity;
struct SkillComponentRecord;

/// Where a projectile that is aimed flies to. It takes the nearest enemy within the length of its
/// way. One that falls or flies an arc lands on him; any other flies its usual length towards him.
/// Offsets count from where it starts; none means that it keeps the way it has.
namespace MoveInstance {

/// For the projectile itself: to its mark when it has one, else at an enemy in front.
std::optional<engine::Point> getCurTargetPosition(const Entity& projectile,
                                                  const SkillComponentRecord& record);
/// For its mark, which looks to both sides.
engine::Point getTipsOffset(const Entity& marker, const SkillComponentRecord& record);

}  // namespace MoveInstance

}  // namespace game

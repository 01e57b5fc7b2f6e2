#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "src/tables/Tables.h"

namespace game {

/// All that is needed to let one effect or projectile loose. It is its maker's own copy, to be
/// scaled and mirrored. Ways and places are as drawn, facing left.
struct SkillComponentData {
    enum Layer { BelowRoles = 1, AmongRoles = 2, AboveRoles = 3 };

    std::string armature;
    std::string action;
    /// Its row of TB_flyprop.
    std::optional<int> id;
    Layer zOrder = AmongRoles;
    /// From its owner's feet.
    Distance position{};
    MoveData moveData{0, {0, 0, 0}};
    double rotation = 0;
    double findRadius = 0;
    engine::Point scale{1, 1};
    /// Only to be seen; otherwise it is a projectile.
    bool isEffect = false;
    bool isBindRole = false;
    bool isCurTarget = false;
    bool isBack = false;
    bool isFollow = false;
    bool isYCurve = false;
    bool isZCurve = false;
    bool isVertical = false;
    bool isHitBehind = false;
};

/// A component that a frame of a skill lets loose.
struct ComponentFrameInfo {
    /// "skill#armature#number", counted from 1 among the skill's components of that armature.
    std::string componentID;
    double componentDelayTime = 0;

    bool operator==(const ComponentFrameInfo&) const = default;
};

/// A skill's components by the frame that starts them.
using FrameTable = std::map<int, std::vector<ComponentFrameInfo>>;

}  // namespace game

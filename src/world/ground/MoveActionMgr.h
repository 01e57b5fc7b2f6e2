#pragma once

#include <optional>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/scene/Actions.h"

namespace game {

class Ground;
struct MoveData;

/// A move as actions, each list to be run in sequence. Either may be empty.
struct MoveActions {
    /// For the node, whose position is a point on the ground.
    std::vector<engine::ActionPtr> ground;
    /// For its armature, whose y is the height above that point.
    std::vector<engine::ActionPtr> height;
};

/// Who is about to move, as far as the move depends on it.
struct Mover {
    engine::Point position;
    float height = 0;
    /// Faces right, against the way it is drawn.
    bool isReversed = false;
    /// Faces down the screen.
    bool isDepthReversed = false;
};

/// The shape of a flight.
struct Flight {
    /// Out in half of the time, and back in the other.
    bool isBack = false;
    /// An arc on the ground: y is how far it swings out, and it ends at the depth it began at.
    bool isYCurve = false;
    /// An arc in the air: z is its top, and it ends on the ground.
    bool isZCurve = false;
    /// An arc on the ground only bows a little, and ends at y times `ArcFactor`.
    bool isBulging = false;
};

/// A cubic curve, counted from where it starts.
struct BezierPoints {
    engine::Point control1;
    engine::Point control2;
    engine::Point end;
};

/// Turns a `MoveData` into actions, which the caller runs. Roles are stopped by the ground's
/// obstacles and always come down again; what a skill lets loose flies freely.
namespace MoveActionMgr {

/// A curve peaks at three quarters of the height of its control points.
constexpr float ArcFactor = 1.333333f;

/// A role's move, mirrored by its facings and stopped where the ground or the sides of `view` stop
/// it. With a height part the ground's actions last the whole time, however early it is stopped.
MoveActions getMoveActions(const MoveData& move, const Mover& mover, const Ground& ground,
                           const std::optional<engine::Rect>& view = {});
/// The ground part of that, by an offset that is not mirrored.
std::vector<engine::ActionPtr> getLinearMoveActions(double seconds, engine::Point offset,
                                                    engine::Point start, const Ground& ground,
                                                    const std::optional<engine::Rect>& view = {},
                                                    bool hasHeight = false);
/// Up by `rise`, then down to the ground, the time shared by the distances.
std::vector<engine::ActionPtr> getParabolaZMoveActions(double seconds, float rise,
                                                       float startHeight = 0);
/// A free flight, neither mirrored nor stopped.
MoveActions getForceMoveActions(const MoveData& move, const Flight& flight = {});

}  // namespace MoveActionMgr

/// A curve to `end` that bows aside by a fifth of its y.
BezierPoints getBezierPoints(engine::Point end);

}  // namespace game

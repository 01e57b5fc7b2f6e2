#pragma once

#include <optional>
#include <string>
#include <vector>

#include "src/base/DrawBoxTool.h"
#include "src/base/global.h"
#include "src/tables/Tables.h"

namespace game {

class Entity;
class Stage;

/// Finds who is struck. Every frame of a movement may have attack boxes and body boxes, drawn as
/// the figure faces left; here they are placed by an entity's position, facing, scale and height
/// and held against each other. Boxes that only touch overlap. Nothing is kept between two calls.
namespace AnimationBoxMgr {

/// Lets everybody whose frame is new strike the enemies that it touches, nearest first.
void check(Stage& stage);

/// As they are stored; none for an armature or a movement without any.
const ActionBoxes* getBoxs(const std::string& armatureRes, const std::string& action);
/// What is seen where that movement hits.
const BoxEffect* getBoxsAttribute(const std::string& armatureRes, const std::string& action);

/// What the hit would do to the target; nothing when it is out of reach or may not be hit.
std::optional<BoxAttackType> isInRange(const Entity& hitter, const Entity& target,
                                       const std::vector<HitBox>& attackBoxes, int frame);

/// Everybody's boxes of this frame, for those who tune fights.
std::vector<DrawBoxTool::Fighter> getBoxesToDraw(Stage& stage);
/// Its body on the screen.
std::vector<engine::Rect> getWorldBoxs(const Entity& entity);
/// Its first body box, counted from its point on the ground and not mirrored.
std::optional<engine::Rect> getBeHitBoxRect(const Entity& entity);
enum class BoxPlace { Centre = 0, Top = 1, Bottom = 2 };
/// A point on the upright middle line of that box, mirrored; (0, 0) without one.
engine::Point getBeHitBoxPoint(const Entity& entity, BoxPlace place = BoxPlace::Centre);

}  // namespace AnimationBoxMgr

}  // namespace game

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/armature/Armature.h"

namespace game {

class Element;

/// Several armatures that play as one picture on a role, and are seen only while they play. The
/// first of them speaks for all, provided that there is a second.
class AttItemSprite : public engine::Node {
public:
    enum Kind { ITEMSPRITE_SKILL = 0, ITEMSPRITE_EFFECT = 1 };

    /// Facing as the role does. One of the kind `ITEMSPRITE_SKILL` calls `showEffectOver` whenever
    /// its movement ends or loops.
    AttItemSprite(const Element& role, const std::vector<std::string>& armatureIds, Kind kind,
                  std::function<void()> showEffectOver = {});

    /// Each from the start of its first movement.
    void PlayerAction();

private:
    void onMovement(engine::MovementEvent event);

    const Kind mKind;
    const std::function<void()> mShowEffectOver;
    std::vector<engine::Armature*> mArmatures;
};

}  // namespace game

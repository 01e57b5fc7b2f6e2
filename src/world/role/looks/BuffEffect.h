#pragma once

#include <map>

#include "engine/scene/Node.h"

namespace game {

class Entity;

/// The armatures that show attributes on a body, such as the stars of a stun, each at the height
/// that its attribute's row names.
class BuffEffect {
public:
    explicit BuffEffect(Entity& wearer) : mWearer(wearer) {}

    /// Loops the movement that the row lists under `actionIndex`. Nothing when the attribute is
    /// shown already or has no armature.
    void playEffect(int attributeId, int actionIndex);
    void stopEffect(int attributeId);
    bool isExistEffect(int attributeId) const { return mEffects.contains(attributeId); }
    /// Keeps them at the body.
    void update();

private:
    Entity& mWearer;
    std::map<int, engine::Weak<engine::Node>> mEffects;
};

}  // namespace game

#pragma once

#include <map>
#include <string>

#include "src/world/role/Role.h"

namespace game {

/// Somebody whom a mind has in its thoughts. Reads as none once he has left the stage.
class Noticed {
public:
    Noticed(Entity* entity = nullptr) : mEntity(entity) {}

    Entity* get() const { return mEntity && mEntity->isOnStage() ? mEntity.get() : nullptr; }
    explicit operator bool() const { return get() != nullptr; }

private:
    engine::Weak<Entity> mEntity;
};

/// What all nodes of one tree share. A tree is only ticked while its role is on the stage.
struct Blackboard {
    /// Seconds between two regular ticks.
    static constexpr double updatePeroid = 0.3;

    Role& model;
    /// Whom it fights.
    Noticed target{};
    /// Whom it might fight instead: found by a look around, or by being hit.
    Noticed tempTarget{};
    /// The friend to whom a healer walks.
    Noticed cureTarget{};
    /// By skill, who was within its reach when it was last considered.
    std::map<std::string, Noticed> skillTargets{};
};

}  // namespace game

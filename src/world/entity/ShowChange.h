#pragma once

#include <memory>

#include "src/rules/fight/Damage.h"

namespace engine {
class Node;
struct Point;
}  // namespace engine

namespace game {

class Entity;

enum class LABELTYPE { HURTBUFF, ADDHPBUFF, HURT, ELUSION, ADDHP };

/// Shows what happens to an entity: its hit points, the numbers that rise from it, its turn towards
/// whoever has hit it, and what it leaves off when an attribute changes.
class ShowChange {
public:
    /// Numbers lie above all who stand on the ground.
    static constexpr int ZORDER_LABEL = 10000;

    explicit ShowChange(Entity& entity) : mEntity(entity) {}

    /// Gives a monster its bar, which is not seen until its hit points change.
    void initHpBar();
    /// Players and bosses have their bars in the HUD, which is told.
    void updateHpBar(double hp);
    void updateHpBarPosition();

    /// A number above the entity, rounded and without its sign, that is not shown yet. `causer` has
    /// dealt it, if anybody has.
    std::shared_ptr<engine::Node> makeLabel(double value, HurtBehaviorType behavior,
                                            const Entity* causer) const;
    /// The same on the ground layer, where it pops up, falls and goes.
    engine::Node* showLabel(LABELTYPE kind, double value,
                            HurtBehaviorType behavior = HURT_BEHAVIOR_TYPE_NONE,
                            const Entity* causer = nullptr);

    /// Everybody takes the depth facing. Only monsters turn, and in fights between players all do.
    void updateDirectionWithHitEntity(const Entity& hitter);
    /// Unlocks the facing and turns to the point; to the left when it is level.
    void setDirectionByPos(engine::Point point);

    /// That attribute has changed. True when the entity has to stop what it does and stand.
    bool reactTo(Attr key);

private:
    Entity& mEntity;
    engine::Node* mHpBar = nullptr;
    engine::Node* mRedBar = nullptr;
};

}  // namespace game

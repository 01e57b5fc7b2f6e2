#pragma once

#include <initializer_list>
#include <string>

#include "engine/base/Geometry.h"
#include "src/rules/fight/Damage.h"

namespace engine {
class Armature;
}

namespace game {

class Entity;

/// What flashes on a victim: the spark that the attacker's box names, gold on one who shrugs the
/// blow off, splinters on a barrier. Each is a child of the victim that goes when it has played.
class BeHitEffect {
public:
    static constexpr int BEHIT_EFFECT1 = 10;
    static constexpr int BEHIT_PIAOXUE = 5;
    static constexpr int DIE_EFFECT = 2;

    explicit BeHitEffect(Entity& entity) : mEntity(entity) {}

    /// Nothing for a dodge.
    void playEffect(const Entity& attacker, HurtBehaviorType behavior);
    /// In the middle of its body, never mirrored.
    void playDieEffect(const std::string& armatureId, const std::string& movement, float scale);

private:
    // Whatever another player deals or takes is faint.
    void showEffect(const Entity& attacker, HurtBehaviorType behavior, bool isFaint);
    void splashLater(float rotation, bool isFaint);
    void playBarrierEffect(const Entity& attacker, bool isFaint);
    void playDefaultEffect(bool isFaint);
    void playStoic();
    engine::Point getEffectPosition() const;
    /// Mirrored like the entity, at its effect point, playing the first of these movements that it
    /// has, or else its first. None when there is no such armature.
    engine::Armature* addEffect(const std::string& armatureId, int z, bool isFaint,
                                std::initializer_list<std::string> movements = {});

    Entity& mEntity;
};

}  // namespace game

#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "src/base/global.h"
#include "src/rules/fight/Damage.h"

namespace game {

class Entity;
struct HitBox;

/// What a hit has come to, before it is taken.
struct HitOutcome {
    /// The attacker, or whoever let the projectile loose.
    std::string ownerEntityId;
    HurtOutcome hurt;
};

/// Turns the enemies that a frame has touched into hits. The attacker's component works through
/// them, nearest first, and stops time for the first two; the victim's takes each hit: spark,
/// number, hit points, combo and reaction.
class SkillValid {
public:
    struct Hp {
        double left = 0;
        double taken = 0;
    };

    explicit SkillValid(Entity& entity) : mEntity(entity) {}

    // The attacker
    /// Hits these enemies, which its boxes touch in that frame. Whoever was still waiting from an
    /// earlier frame is spared.
    void skillToAll(const std::vector<HitBox>& boxes, int frame,
                    const std::vector<Entity*>& enemies);
    /// Goes on with those who are waiting, as far as they can still be hit and are in range.
    void skillToEnemys();

    // The victim
    void beHit(Entity& attacker, BoxAttackType attackType, std::optional<double> pause);
    /// Throws the number, and changes or reports the hit points if the owner's hits count here.
    /// True when it is the victim's death.
    bool CalculateHit(const HitOutcome& outcome);
    Hp getCurrentHp(double damage) const;

private:
    bool startHitStop();
    void react(Entity& attacker, BoxAttackType attackType, std::optional<double> pause);
    void FlyBloodHandler(const HurtOutcome& hurt, const Entity* owner);

    Entity& mEntity;
    const std::vector<HitBox>* mBoxes = nullptr;
    int mFrameIndex = -1;
    /// Those who are waiting, the nearest last.
    std::vector<engine::Weak<Entity>> mEnemys;
    int mPauseActionCount = 0;
    int mPauseHitCount = 0;
};

}  // namespace game

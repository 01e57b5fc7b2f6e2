#pragma once

#include "src/world/ai/minds/AiEntity.h"

namespace game {

/// The mind of a hero: a clone, the arena's rival, or the player's own when he lets him fight by
/// himself. It hunts any enemy on the stage, always casts the usable skill that rests longest, and
/// steps back from a target who lies on the ground.
class AiRole : public AiEntity {
public:
    /// A `difficulty` without chances of its own takes those of the next lower one.
    AiRole(Role& hero, const std::vector<std::string>& skillIds, int difficulty = 1);

    /// None when it can cast nothing at its target.
    const SkilldataRow* getAvailableSkill();
    bool isFighting() const override;

    /// Whom it walks to while there is no enemy.
    Noticed motherEntity;

protected:
    BTNode createAiTree() override;
    /// Nobody, once the fight is decided.
    virtual bool mayFight(const Entity& foe) const;

private:
    BTNode getWalkTree();
    BTNode getFindLockTargetTree();

    int mDifficulty;
};

}  // namespace game

#pragma once

#include "src/world/ai/minds/AiEntity.h"

namespace game {

/// A mind that goes by its role's row of the monster table.
class AiMonster : public AiEntity {
public:
    /// The role walks at the row's speed from now on.
    explicit AiMonster(Role& monster);

protected:
    const MonsterRow& row() const { return *blackboard.model.monsterData; }

    /// What it would cast now, by chance among those that it can; none when it can cast nothing.
    virtual const SkilldataRow* getAvailableAttackSkill();
    BTNodeCondition canCast();
    /// Casts that.
    BTNode cast();
};

}  // namespace game

#pragma once

#include <functional>
#include <optional>

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

/// Casts a skill and waits until the role is out of it; no precondition cuts that short. A cast
/// that the role refuses is no failure: the node waits one tick and succeeds.
class BTAttack : public BTNodeBase {
public:
    using SkillChoice = std::function<const SkilldataRow*()>;
    /// Where a position skill takes the role. Without a place it is not cast.
    using PlaceChoice = std::function<std::optional<engine::Point>()>;

    /// Chooses its skill at each cast.
    BTAttack(Blackboard& board, SkillChoice dynamicGetSkill);
    BTAttack(Blackboard& board, const SkilldataRow& skill, PlaceChoice getSkillParamPos = {});

    bool isActionCanBeStop() override;
    void stopAction() override {}

protected:
    BTree run() override;

private:
    bool isInSkill() const;
    void enterToSkill();
    void castAtPlace(const SkilldataRow& skill);
    std::vector<Entity*> getSkillTargets(const SkilldataRow& skill, Entity* inReach) const;

    Blackboard& mBoard;
    SkillChoice mGetSkill;
    PlaceChoice mGetPlace;
};

}  // namespace game

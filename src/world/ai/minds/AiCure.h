#pragma once

#include "src/world/ai/minds/AiMonsterCommon.h"

namespace game {

/// A healer. It lives as the usual monster does, but casts cures on wounded friends, itself among
/// them, and comes close to the nearest of these rather than to its enemy.
class AiCure : public AiMonsterCommon {
public:
    using AiMonsterCommon::AiMonsterCommon;

protected:
    const SkilldataRow* getAvailableAttackSkill() override;
    BTNode getCloseToTargetTree() override;

private:
    std::vector<Entity*> getAllAnemiaFriends() const;
    /// Makes the nearest wounded friend its `cureTarget`; false when there is none.
    bool findCureTarget();
};

}  // namespace game

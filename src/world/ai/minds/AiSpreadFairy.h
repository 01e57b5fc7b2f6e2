#pragma once

#include <optional>

#include "src/world/ai/minds/AiMonsterCommon.h"

namespace game {

/// The usual monster, but for how it flees: sideways on foot, and with its first position skill
/// when its own side is blocked, or when its enemy is close and it has nothing to strike with.
class AiSpreadFairy : public AiMonsterCommon {
public:
    using AiMonsterCommon::AiMonsterCommon;

protected:
    BTNode getEscapeTree() override;

private:
    const SkilldataRow& getTeleportSkill() const;
    /// Free ground to the left or right of the target; none when many draws have found none.
    std::optional<engine::Point> drawHidingPlace() const;
};

}  // namespace game

#pragma once

#include "src/world/ai/minds/AiMonster.h"

namespace game {

/// The usual monster. It guards until it has a target. Then it dawdles, flees or comes close, by
/// the chances of its row, until one of its skills would reach; and it turns on whoever hits it.
class AiMonsterCommon : public AiMonster {
public:
    using AiMonster::AiMonster;

protected:
    BTNode createAiTree() override;
    // Each call builds a new sub-tree.
    virtual BTNode getCloseToTargetTree();
    virtual BTNode getEscapeTree();

private:
    BTNode getWalkTree();
    BTNode getSkillReleaseTree();
    BTNode getDazeTreeByBehaviorAction(const std::string& action, const Range& seconds);
};

}  // namespace game

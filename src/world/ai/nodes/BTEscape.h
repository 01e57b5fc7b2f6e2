#pragma once

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

enum class AiEscapeType { LeftRight, UpDown };

/// Walks into the one of two areas that lies on the role's own side of its target, or into the
/// other when there is no ground in that. A stop from above does not reach the walk.
class BTEscape : public BTNodeBase {
public:
    /// `rect1` is the left or the upper area.
    BTEscape(Blackboard& board, AiEscapeType escapeType, const engine::Rect& rect1,
             const engine::Rect& rect2);

    BTree doAction() override { return run(); }

protected:
    BTree run() override { return mAiTree->doAction(); }

private:
    BTNode mAiTree;
};

}  // namespace game

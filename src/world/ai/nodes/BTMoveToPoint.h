#pragma once

#include <functional>

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

/// Walks to a point, and succeeds when the role has arrived or runs no more. A stop makes it stand.
class BTMoveToPoint : public BTNodeBase {
public:
    /// Asks for its point at the start of each walk.
    BTMoveToPoint(Blackboard& board, std::function<engine::Point()> genNewPoint)
        : mRole(board.model), mGenNewPoint(std::move(genNewPoint)) {}
    BTMoveToPoint(Blackboard& board, engine::Point point)
        : BTMoveToPoint(board, [point] { return point; }) {}

    void stopAction() override;

protected:
    BTree run() override;

private:
    Role& mRole;
    std::function<engine::Point()> mGenNewPoint;
    /// Shared with the walk, which may outlast the tree.
    const std::shared_ptr<bool> mIsMoveFinished = std::make_shared<bool>();
};

}  // namespace game

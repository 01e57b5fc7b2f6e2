#pragma once

#include "src/world/ai/library/BTNodeDecorator.h"

namespace game {

/// Runs its child again and again, once a tick, until the child fails or the loop's condition no
/// longer holds. It may lack either: without a child it only waits.
///
/// While the child waits, the loop does not count as running, so a failing precondition leaves the
/// child where it is, to go on later.
class BTNodeLoop : public BTNodeDecorator {
public:
    BTNodeLoop(BTNodeCondition loopCondition, BTNode child)
        : BTNodeDecorator(std::move(child)), mLoopCondition(std::move(loopCondition)) {}

protected:
    BTree run() override {
        if (mLoopCondition.isSet() && !mLoopCondition.condition()) {
            return answer(BTree::RES_SUCCESS);
        }
        const BTree result = mChild ? mChild->doAction() : BTree::RES_SUCCESS;
        setRunning(result == BTree::RES_SUCCESS);
        return isRunning() ? BTree::RES_WAIT : result;
    }

private:
    BTNodeCondition mLoopCondition;
};

}  // namespace game

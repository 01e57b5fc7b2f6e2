#pragma once

#include "src/world/ai/library/BTNodeDecorator.h"

namespace game {

/// Fails when its condition does not hold. Otherwise it sees its action through, without asking
/// again, and succeeds however that ends. A stop from above reaches the action, but leaves this
/// node running.
class BTNodeIfDo : public BTNodeDecorator {
public:
    BTNodeIfDo(BTNodeCondition condition, BTNode action)
        : BTNodeDecorator(std::move(action)), mCondition(std::move(condition)) {}

protected:
    BTree run() override {
        if (!isRunning()) {
            const bool holds = mCondition.condition();
            trace(holds ? "条件成立" : "条件不成立");
            if (!holds) return BTree::RES_FAIL;
        }
        return answer(mChild->doAction() == BTree::RES_WAIT ? BTree::RES_WAIT : BTree::RES_SUCCESS);
    }

private:
    BTNodeCondition mCondition;
};

}  // namespace game

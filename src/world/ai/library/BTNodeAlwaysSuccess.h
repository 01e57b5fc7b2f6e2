#pragma once

#include "src/world/ai/library/BTNodeDecorator.h"

namespace game {

/// Takes its child's failure for a success.
class BTNodeAlwaysSuccess : public BTNodeDecorator {
public:
    using BTNodeDecorator::BTNodeDecorator;

protected:
    BTree run() override {
        return mChild->doAction() == BTree::RES_WAIT ? BTree::RES_WAIT : BTree::RES_SUCCESS;
    }
};

}  // namespace game

#pragma once

#include "src/world/ai/library/BTNodeBase.h"

namespace game {

/// A node with one child. As it stands, it answers as the child does and passes a stop on to it.
class BTNodeDecorator : public BTNodeBase {
public:
    explicit BTNodeDecorator(BTNode child) : mChild(std::move(child)) {}

    void stopAction() override {
        if (mChild) mChild->stopAction();
    }

protected:
    BTree run() override { return mChild->doAction(); }

    const BTNode mChild;
};

}  // namespace game

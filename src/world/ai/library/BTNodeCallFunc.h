#pragma once

#include <functional>

#include "src/world/ai/library/BTNodeBase.h"

namespace game {

/// A leaf that calls a function, and succeeds when that says so. It heeds no precondition.
class BTNodeCallFunc : public BTNodeBase {
public:
    explicit BTNodeCallFunc(std::function<bool()> actionFun) : mActionFun(std::move(actionFun)) {}

    BTree doAction() override { return run(); }

protected:
    BTree run() override {
        const bool isDone = mActionFun();
        trace(isDone ? "true" : "false");
        return isDone ? BTree::RES_SUCCESS : BTree::RES_FAIL;
    }

private:
    std::function<bool()> mActionFun;
};

}  // namespace game

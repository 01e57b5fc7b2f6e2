#pragma once

#include <functional>

#include "src/world/ai/library/BTNodeBase.h"

namespace game {

/// Lets a function pick the action of each run, and answers as that does. It fails when the
/// function picks none. The action is not told of a stop.
class BTNodeActionFilter : public BTNodeBase {
public:
    explicit BTNodeActionFilter(std::function<BTNode()> filterFun)
        : mFilterFun(std::move(filterFun)) {}

protected:
    BTree run() override {
        if (!isRunning()) {
            mSelectedAction = mFilterFun();
            trace(mSelectedAction ? " 筛选成功" : " 筛选失败, 筛选不到结果");
        }
        return answer(mSelectedAction ? mSelectedAction->doAction() : BTree::RES_FAIL);
    }

private:
    std::function<BTNode()> mFilterFun;
    BTNode mSelectedAction;
};

}  // namespace game

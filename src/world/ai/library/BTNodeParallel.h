#pragma once

#include <vector>

#include "src/world/ai/library/BTNodeBase.h"

namespace game {

/// Runs all its children side by side, and answers when the last of them has.
class BTNodeParallel : public BTNodeBase {
public:
    enum Policy { POLICY_FAIL_ON_ONE, POLICY_FAIL_ON_ALL };

    /// There must be at least one.
    explicit BTNodeParallel(std::vector<BTNode> children, Policy policy = POLICY_FAIL_ON_ONE);

    bool isActionCanBeStop() override;
    void stopAction() override;

protected:
    BTree run() override;

private:
    void reset();

    std::vector<BTNode> mChildren;
    Policy mPolicy;
    std::vector<BTNode> mWaits;
    bool mHasSuccess = false;
    bool mHasFailure = false;
};

}  // namespace game

/*
 * Ticks all children at the start of a run and later just those still waiting, while two flags
 * gather successes and failures.
 */
#include "src/world/ai/library/BTNodeParallel.h"

#include <algorithm>

#include "engine/base/Errors.h"

namespace game {

BTNodeParallel::BTNodeParallel(std::vector<BTNode> children, Policy policy)
    : mChildren(std::move(children)), mPolicy(policy) {
    engine::check(!mChildren.empty(), "a parallel node needs a child");
}

BTree BTNodeParallel::run() {
    std::vector<BTNode> waits;
    // An empty waiting list means a new run. The next list is built aside, because the loop may be
    // walking the present one.
    for (const BTNode& child : mWaits.empty() ? mChildren : mWaits) {
        const BTree result = child->doAction();
        if (result == BTree::RES_WAIT) waits.push_back(child);
        mHasSuccess |= result == BTree::RES_SUCCESS;
        mHasFailure |= result == BTree::RES_FAIL;
    }
    mWaits = std::move(waits);
    if (!mWaits.empty()) return answer(BTree::RES_WAIT);

    // Taken before the reset clears the flags. One success and one failure fail under
    // POLICY_FAIL_ON_ONE, but succeed under the other policy.
    const bool hasFailed = mPolicy == POLICY_FAIL_ON_ONE ? mHasFailure : !mHasSuccess;
    reset();
    return hasFailed ? BTree::RES_FAIL : BTree::RES_SUCCESS;
}

bool BTNodeParallel::isActionCanBeStop() {
    return std::ranges::all_of(mWaits, &BTNodeBase::isActionCanBeStop);
}

void BTNodeParallel::stopAction() {
    for (const BTNode& child : mWaits) child->stopAction();
    reset();
}

void BTNodeParallel::reset() {
    mWaits.clear();
    mHasSuccess = mHasFailure = false;
    setRunning(false);
}

}  // namespace game

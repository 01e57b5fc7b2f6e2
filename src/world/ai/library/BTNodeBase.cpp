/*
 * Puts the precondition in front of a node's tick: a pass leads to its own run, a refusal to
 * failure.
 */
#include "src/world/ai/library/BTNodeBase.h"

#include "engine/base/Log.h"

namespace game {

BTree BTNodeBase::doAction() {
    if (checkPrecondition()) return run();
    onRefused();
    return BTree::RES_FAIL;
}

bool BTNodeBase::checkPrecondition() {
    if (!precondition.isSet() || precondition.condition()) return true;
    if (!mIsRunning) return false;
    if (!isActionCanBeStop()) return true;
    // Cleared here because an override of stopAction, such as the decorator's, may leave the flag
    // set.
    mIsRunning = false;
    stopAction();
    return false;
}

void BTNodeBase::trace(std::string_view what) const {
    if (!logInfo.empty()) engine::log::debug(logInfo + std::string(what));
}

}  // namespace game

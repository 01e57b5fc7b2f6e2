/*
 * Starts a walk on one tick and polls a shared flag and the role's state on the later ones.
 */
#include "src/world/ai/nodes/BTMoveToPoint.h"

namespace game {

BTree BTMoveToPoint::run() {
    if (isRunning()) {
        const bool isOver = *mIsMoveFinished || mRole.state != ROLESTATE_RUN;
        return answer(isOver ? BTree::RES_SUCCESS : BTree::RES_WAIT);
    }
    // The flag is cleared before `moveTo`, so a walk that ends at once still counts.
    trace();
    *mIsMoveFinished = false;
    mRole.moveActionInstance.moveTo(mGenNewPoint(),
                                    [finished = mIsMoveFinished] { *finished = true; });
    return answer(BTree::RES_WAIT);
}

void BTMoveToPoint::stopAction() {
    // Otherwise the next tick would poll the old walk instead of starting a new one.
    setRunning(false);
    mRole.turnTo(ROLESTATE_STAND, true);
}

}  // namespace game

#pragma once

#include <vector>

#include "src/world/ai/library/BTNodeBase.h"
#include "src/world/ai/nodes/Blackboard.h"

namespace game {

/// Walks to a random point of some areas at the target. It succeeds a tick before the role arrives,
/// and after three seconds at the latest, so that the next walk follows without a halt. A stop
/// makes the role stand; the next tick finds it so and succeeds.
class BTMoveToRectsRandomPos : public BTNodeBase {
public:
    /// `around`: at whom the areas lie.
    BTMoveToRectsRandomPos(Blackboard& board, std::vector<engine::Rect> rects,
                           Noticed Blackboard::*around = &Blackboard::target);

    void stopAction() override { mBoard.model.turnTo(ROLESTATE_STAND, true); }

protected:
    BTree run() override;
    void onRefused() override { trace("被打断"); }

private:
    Blackboard& mBoard;
    std::vector<engine::Rect> mRects;
    const Noticed& mAround;
    double mEndTime = 0;
};

}  // namespace game

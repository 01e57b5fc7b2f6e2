/*
 * Starts a walk to a random point around somebody and judges its end by the role's state and by
 * the clock, from the duration that `moveTo` reports.
 */
#include "src/world/ai/nodes/BTMoveToRectsRandomPos.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "src/world/ai/nodes/Chance.h"

namespace game {

namespace {

constexpr double LongestWalk = 3;

}  // namespace

BTMoveToRectsRandomPos::BTMoveToRectsRandomPos(Blackboard& board, std::vector<engine::Rect> rects,
                                               Noticed Blackboard::*around)
    : mBoard(board), mRects(std::move(rects)), mAround(board.*around) {
    engine::check(!mRects.empty(), "BTMoveToRectsRandomPos必须传rects");
}

BTree BTMoveToRectsRandomPos::run() {
    const double now = engine::the<engine::Clock>().processClock();
    Role& role = mBoard.model;
    if (isRunning()) {
        // A walk of 2 seconds begun at 10 is due at 12, so the first tick after 11.7 ends it.
        const bool isOver =
            role.state != ROLESTATE_RUN || mEndTime < now + Blackboard::updatePeroid;
        return answer(isOver ? BTree::RES_SUCCESS : BTree::RES_WAIT);
    }
    engine::check(mBoard.target && mAround, "BTMoveToRectsRandomPos只能在锁定目标下使用");
    trace();
    const engine::Point place = getRandomPos(mRects, mAround.get()->position());
    // Without a duration from `moveTo` the walk counts as due now, and the next tick ends it.
    mEndTime = now + std::min(role.moveActionInstance.moveTo(place).value_or(0), LongestWalk);
    return answer(BTree::RES_WAIT);
}

}  // namespace game

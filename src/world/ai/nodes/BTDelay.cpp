/*
 * Fixes an end time in the first run and compares the clock with it in the later ones.
 */
#include "src/world/ai/nodes/BTDelay.h"

#include "engine/base/Clock.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"

namespace game {

using engine::the;

BTree BTDelay::run() {
    const double now = the<engine::Clock>().processClock();
    if (isRunning()) return answer(mEndTime < now ? BTree::RES_SUCCESS : BTree::RES_WAIT);

    const double spread = mTimeRange.max - mTimeRange.min;
    // A range from 2 to 5 with a draw of 0.5 gives 3.5 seconds; equal ends need no draw.
    const double time = mTimeRange.min + (spread == 0 ? 0 : spread * the<engine::Random>().real());
    engine::check(time >= 0, "BTDelay的timeRange参数大小错误");
    if (time == 0) return BTree::RES_SUCCESS;
    trace();
    mEndTime = now + time;
    return answer(BTree::RES_WAIT);
}

}  // namespace game

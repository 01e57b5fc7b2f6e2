#include "src/ui/common/motion/Countdown.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "src/base/TimeHelpers.h"

namespace game {

using engine::Clock;
using engine::the;

void Countdown::start(std::int64_t seconds, std::function<void(std::int64_t)> show) {
    stop();
    mLeft = std::max<std::int64_t>(seconds, 0);
    if (mLeft > 0) {
        const auto count = [this, show, end = the<Clock>().wallClock() + mLeft](double) {
            // A second's grace, since the clock knows only whole ones.
            const std::int64_t leftByClock = end + 1 - the<Clock>().wallClock();
            mLeft = std::clamp<std::int64_t>(leftByClock, 0, mLeft - 1);
            if (mLeft == 0) stop();
            show(mLeft);
        };
        mTimer.start(count, 1);
    }
    show(mLeft);
}

void Countdown::startDaily(std::function<void()> ask) {
    const Time now = getSystemTime() - Tolerance;
    const Time left = RelayDayNo2Sec(GetRelaDayNo(now)) - now;
    // A second more, or the same midnight might be met twice.
    start(left + 1, [this, ask](std::int64_t seconds) {
        if (seconds > 0) return;
        ask();
        startDaily(ask);
    });
}

}  // namespace game

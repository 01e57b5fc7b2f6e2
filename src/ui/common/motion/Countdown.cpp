#include "src/ui/common/motion/Countdown.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"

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

}  // namespace game

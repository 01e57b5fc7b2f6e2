/*
 * Moves a number towards a target on a timer and reports each step; setting a value stops the
 * timer first.
 */
#include "src/ui/common/motion/Roller.h"

#include <cmath>

namespace game {

void Roller::set(double value) {
    mTimer.stop();
    mValue = value;
    mShow(value);
}

void Roller::rollTo(double target, double perSecond, std::function<void()> arrived) {
    mTimer.start(
        [this, target, perSecond, arrived = std::move(arrived)](double seconds) {
            const double stride = perSecond * seconds;
            // From 10 to 12 with strides of 1.5, the first tick gives 11.5 and the second, which
            // would overshoot, sets 12.
            if (stride > 0 && stride < std::abs(target - mValue)) {
                mValue += std::copysign(stride, target - mValue);
                mShow(mValue);
                return;
            }
            // Copied first, since stopping the timer may drop this closure and its captures.
            const auto then = arrived;
            set(target);
            if (then) then();
        },
        0);
}

}  // namespace game

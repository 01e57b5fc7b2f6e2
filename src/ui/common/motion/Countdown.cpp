#include "src/ui/common/motion/Countdown.h"

#include <algorithm>

namespace game {

void Countdown::start(std::int64_t seconds, std::function<void(std::int64_t)> show) {
    stop();
    mLeft = std::max<std::int64_t>(seconds, 0);
    if (mLeft > 0) {
        mTimer.start(
            [this, show](double) {
                if (--mLeft == 0) stop();
                show(mLeft);
            },
            1);
    }
    show(mLeft);
}

}  // namespace game

#include "src/ui/hud/fight/TimeLimit.h"

#include "src/ui/common/lines/Amounts.h"

namespace game {

void TimeLimit::start(int seconds) {
    mText.setVisible(seconds > 0);
    mLeft = seconds;
    fightSchedule.start(
        [this](double passed) {
            mLeft -= passed;
            show();
        },
        0);
    show();
}

void TimeLimit::show() {
    const int left = std::max(static_cast<int>(mLeft), 0);
    if (std::exchange(mShown, left) != left) mText.setText(clockText(left));
    if (left == 0) fightSchedule.stop();
}

}  // namespace game

/*
 * Counts down to a fixed end on the process clock, and rewrites the text when the whole second
 * changes.
 */
#include "src/ui/hud/fight/TimeLimit.h"

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "src/ui/common/lines/Amounts.h"

namespace game {

using namespace engine;

void TimeLimit::start(int seconds) {
    mText.setVisible(seconds > 0);
    mEndsAt = the<Clock>().processClock() + seconds;
    // Runs before show(), which stops it again when no time is left.
    fightSchedule.start([this](double) { show(); }, 0);
    show();
}

void TimeLimit::show() {
    const int left = std::max(static_cast<int>(mEndsAt - the<Clock>().processClock()), 0);
    if (std::exchange(mShown, left) != left) mText.setText(clockText(left));
    if (left == 0) fightSchedule.stop();
}

}  // namespace game

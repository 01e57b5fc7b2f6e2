#include "src/state/service/ReportCoolDown.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "src/state/role/DTRole.h"

namespace game {

using namespace engine;

void ReportCoolDown::begin() {
    lastSubmitTime = the<Clock>().processClock();
    mReporter = the<DTRole>().mPlayerID;
}

int ReportCoolDown::secondsLeft() const {
    if (!lastSubmitTime || mReporter != the<DTRole>().mPlayerID) return 0;
    return std::max(Seconds - static_cast<int>(the<Clock>().processClock() - *lastSubmitTime), 0);
}

}  // namespace game

/*
 * Starts a wait of 300 seconds when the server accepts a report, and works out what is left of it
 * on demand, without a timer. The reporter's id is kept beside the time, so another role does not
 * have to wait.
 */
#include "src/state/service/ReportCoolDown.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"

namespace game {

using namespace engine;

bool ReportCoolDown::send(int type, const std::string& text, Requests::Answer answered) {
    const Value report = Value::table({{"type", type}, {"text", text}});
    return mRequests.send(protocolno::GM_SERVICE, report, [this, answered](const Value& answer) {
        if (whole(answer["r"]) == msgno::SUCCESS) begin();
        answered(answer);
    });
}

void ReportCoolDown::begin() {
    lastSubmitTime = the<Clock>().processClock();
    mReporter = the<DTRole>().mPlayerID;
}

int ReportCoolDown::secondsLeft() const {
    if (!lastSubmitTime || mReporter != the<DTRole>().mPlayerID) return 0;
    // The cast drops the fraction of the elapsed time: after 10.4 seconds 290 are left. From 300
    // seconds on, max() keeps the result at 0.
    return std::max(Seconds - static_cast<int>(the<Clock>().processClock() - *lastSubmitTime), 0);
}

}  // namespace game

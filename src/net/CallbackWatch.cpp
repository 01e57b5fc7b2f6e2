/*
 * Collects the callbacks that ended owners left in the event and message registries, and complains
 * of them in the log by a timer.
 */
#include "src/net/CallbackWatch.h"

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"

using engine::the;

namespace game {

void CallbackWatch::start() {
    constexpr double Seconds = 1;
    // Nothing is remembered between looks, so a leftover is named again each second while it is
    // still found.
    mTimer.start(
        [](double) {
            for (const std::string& what : leftBehind()) {
                engine::log::complain("somebody ended and left a callback behind: " + what);
            }
        },
        Seconds);
}

std::vector<std::string> CallbackWatch::leftBehind() {
    auto found = the<NotifyMgr>().leftBehind();
    const auto ofLine = the<GnetMgr>().leftBehind();
    found.insert(found.end(), ofLine.begin(), ofLine.end());
    return found;
}

}  // namespace game

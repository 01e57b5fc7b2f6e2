/*
 * Logs trapped errors and passes new ones on to the back office and the game server.
 */
#include "src/app/ErrorReporter.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "src/net/GnetMgr.h"
#include "src/net/htHelper.h"
#include "src/net/protocolno.h"

namespace game {

using namespace engine;

void ErrorReporter::errorTrap(const std::string& text, const std::string& trace) {
    const std::string rule(40, '-');
    log::line(rule + "\nERROR: " + text + "\n" + trace + "\n" + rule);

    const std::string report = "客户端错误:" + text + "\n" + trace;
    if (std::find(reportedErrors.begin(), reportedErrors.end(), report) != reportedErrors.end())
        return;
    // Noted before sending, so that the same error trapped during the sending is not reported
    // again.
    reportedErrors.push_back(report);
    the<htHelper>().sendErrorLog(text + "\n" + trace);
    // An error first met while disconnected is already noted, so the game server does not hear of
    // it later.
    if (!Services::has<GnetMgr>() || !the<GnetMgr>().isConnect()) return;
    the<GnetMgr>().send(protocolno::CLIENT_ERROR_PRINT, Value::table({{"words", report}}));
}

}  // namespace game

/*
 * Keeps two counts of remaining entries, both replaced by each good push.
 */
#include "src/state/challenges/CacheDailyChallenge.h"

#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using engine::callback;
using engine::the;

void CacheDailyChallenge::registerMsg() {
    // Set back to 0, so that counts from before this registration do not linger until the first
    // push.
    eliteLeftTimes = 0;
    teamLeftTimes = 0;
    the<GnetMgr>().reg(protocolno::CHANGE_SCENE_EXTRA_DATA,
                       callback<&CacheDailyChallenge::recvDailyData>(this));
}

void CacheDailyChallenge::recvDailyData(const engine::Value& message) {
    // A failed push leaves the last counts standing.
    if (!isPushGood(message, "recvDailyData数据失败")) return;
    eliteLeftTimes = whole(message["p"]["cream_left_times"]);
    teamLeftTimes = whole(message["p"]["team_left_times"]);
}

}  // namespace game

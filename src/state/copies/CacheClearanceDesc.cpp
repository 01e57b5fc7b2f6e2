/*
 * Stores the conditions that the server pushes for a copy and then announces them; a failed push
 * leaves the former ones standing, without an event.
 */
#include "src/state/copies/CacheClearanceDesc.h"

#include "engine/base/Clock.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void CacheClearanceDesc::registerMsg() {
    forget();
    the<GnetMgr>().reg(protocolno::COMMON_ECTYPE_OVER_TYPE,
                       callback<&CacheClearanceDesc::recvData>(this));
}

void CacheClearanceDesc::recvData(const Value& message) {
    if (!isPushGood(message, "CacheLevelClearing请求失败")) return;
    const Value& conditions = message["p"];
    // Replaced as a whole, so no field survives from earlier conditions. The moment of arrival is
    // stored with them, from which a reader can work out their age.
    mDesc = Desc{.limit_time = whole(conditions["limit_time"]),
                 .guild_timestamp = conditions["guild_timestamp"].whole(),
                 .content = conditions["content"].text(),
                 .toldAt = the<engine::Clock>().processClock()};
    the<NotifyMgr>().push(TOLD);
}

}  // namespace game

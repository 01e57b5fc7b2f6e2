/*
 * Fetches the state of the elite copies and pushes TOLD once it is stored. The server's push and
 * `goToEliteLevel` both end in `requestEliteData`, so whoever enters sees fresh data.
 */
#include "src/state/challenges/EliteMgr.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/guide/OpenIconMgr.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void EliteMgr::registerMsg() {
    the<GnetMgr>().reg(protocolno::OPEN_CREAM_INSTANCE, callback<&EliteMgr::openEliteUI>(this));
}

void EliteMgr::destroy() {
    eliteData.clear();
    remain_times.reset();
    selectFubenID = 0;
    mRequests.clear();
}

void EliteMgr::goToEliteLevel(int levelId) {
    // 0 leaves the earlier choice standing.
    if (levelId != 0) selectFubenID = levelId;
    requestEliteData();
}

void EliteMgr::requestEliteData() {
    const auto open = [this](const Value& answer) {
        if (!isCallbackSuccess(answer)) return;
        setEliteData(answer["p"]);
        the<NotifyMgr>().push(TOLD);
    };
    mRequests.send(protocolno::PUSH_CREAM_INSTANCE_INFO, {}, open);
}

void EliteMgr::setEliteData(const Value& told) {
    eliteData.clear();
    for (const auto& [level, state] : told.entries()) {
        // `remain_times` lies among the levels in the same table; not being a table itself, it is
        // skipped here and read after the loop.
        if (!state.isTable()) continue;
        // The record is a pair, the holder's name at 1 and his seconds at 2. Times below 0 fall
        // outside the range and become none.
        eliteData[whole(level)] = {.star = whole(state["star"]),
                                   .left_times = whole(state["left_times"]),
                                   .my_min_time = wholeIn(state["my_min_time"], 0, LargestWhole),
                                   .min_time = wholeIn(state["min_time"][2], 0, LargestWhole),
                                   .recordHolder = state["min_time"][1].text()};
    }
    remain_times = wholeIn(told["remain_times"], -LargestWhole, LargestWhole);
}

void EliteMgr::openEliteUI(const Value& message) {
    if (the<OpenIconMgr>().isCanOpenOtherUI() && isCallbackSuccess(message)) requestEliteData();
}

}  // namespace game

/*
 * Turns the server's result of a copy into a Settlement and keeps the latest one. recvData reads
 * the message through settlementOf, which uses itemsOf for the item lists, then raises WON so that
 * listeners can fetch the result from getLevelClearingTable.
 */
#include "src/state/copies/CacheLevelClearing.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

// An item arrives as a small list, with the first two fields of ItemCount at positions 1 and 2.
std::vector<ItemCount> itemsOf(const Value& list) {
    std::vector<ItemCount> items;
    for (const auto& [place, item] : list.entries()) {
        items.push_back({whole(item[1]), whole(item[2])});
    }
    return items;
}

Settlement settlementOf(const Value& record) {
    // Designated initialisers have to follow the order in which Settlement declares its fields, or
    // this does not compile.
    Settlement settlement{.map_id = whole(record["map_id"]),
                          .money = record["money"].whole(),
                          .expGain = record["expGain"].whole(),
                          .SP = record["SP"].whole(),
                          .rewardsTable = {},
                          .soulTable = itemsOf(record["soulTable"]),
                          .chapter_reward = itemsOf(record["chapter_reward"]),
                          .reward_first = itemsOf(record["reward_first"]),
                          .dieCount = whole(record["dieCount"]),
                          .time = whole(record["time"]),
                          .laster_kill_player_name = record["laster_kill_player_name"].text(),
                          .world_boss_time_over = record["world_boss_time_over"].flag()};
    // Set apart from the other lists because a missing table has a meaning of its own: it stays
    // nullopt, while an empty table becomes an empty vector.
    if (record["rewardsTable"].isTable()) {
        settlement.rewardsTable = itemsOf(record["rewardsTable"]);
    }
    return settlement;
}

}  // namespace

void CacheLevelClearing::registerMsg() {
    the<GnetMgr>().reg(protocolno::COMMON_ECTYPE_RESULT,
                       callback<&CacheLevelClearing::recvData>(this));
}

void CacheLevelClearing::recvData(const Value& message) {
    if (!isPushGood(message, "CacheLevelClearing请求失败")) return;
    // Stored before the event, since a listener would otherwise read the previous copy's result.
    mSettlement = settlementOf(message["p"]);
    the<NotifyMgr>().push(WON);
}

}  // namespace game

/*
 * Fetches three rankings with one request each and files every answer under its type, followed by
 * an event that names the type.
 */
#include "src/state/challenges/RankLists.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using namespace engine;

void RankLists::requestAll() {
    const Value places = Value::table({{"upper", 1}, {"lower", 200}});
    for (const auto& [type, request] :
         {std::pair(RankType::Arena, protocolno::ARENA_SHOW_LIST),
          std::pair(RankType::Level, protocolno::CHECK_LV_RANK_INFO),
          std::pair(RankType::Fight, protocolno::CHECK_FIGHT_RANK_INFO)}) {
        // The type is captured by value, since the loop is over when the answers come and `take`
        // must still know which ranking is meant.
        mRequests.fetch(request, places, [this, type](const Value& answer) { take(type, answer); });
    }
}

void RankLists::take(RankType type, const Value& message) {
    Ranking& ranking = mRankings[type];
    // Set on a refusal too, which leaves the former list and place untouched; so an answered
    // ranking may still be empty.
    ranking.isAnswered = true;
    if (isCallbackSuccess(message)) {
        ranking.myRank = whole(message["p"]["myrank"]);
        ranking.list.clear();
        for (const auto& [place, entry] : message["p"]["list"].entries()) {
            ranking.list.push_back({.player_id = entry["player_id"].whole(),
                                    .player_name = entry["player_name"].text(),
                                    .player_lv = whole(entry["player_lv"]),
                                    .fight = entry["fight"].whole(),
                                    .profession = whole(entry["profession"])});
        }
    }
    the<NotifyMgr>().push(TOLD, static_cast<int>(type));
}

}  // namespace game

/*
 * Fetches the arena, level and fight rankings and keeps one list for each type. requestAll sends
 * three independent requests, and take stores an answer under its type and tells the ranking
 * screen if that is open, so the lists may arrive in any order.
 */
#include "src/state/copies/RankLists.h"

#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"

namespace game {

using namespace engine;

void RankLists::requestAll() {
    // Asks for places 1 to 200 in all three lists.
    const Value places = Value::table({{"upper", 1}, {"lower", 200}});
    auto& line = the<GnetMgr>();
    line.send(protocolno::ARENA_SHOW_LIST, places,
              callback<&RankLists::recvRankList<RankType::Arena>>(this));
    line.send(protocolno::CHECK_LV_RANK_INFO, places,
              callback<&RankLists::recvRankList<RankType::Level>>(this));
    line.send(protocolno::CHECK_FIGHT_RANK_INFO, places,
              callback<&RankLists::recvRankList<RankType::Fight>>(this));
}

void RankLists::take(RankType type, const Value& message) {
    // A failed answer leaves the previous ranking of that type in place.
    if (message["r"].whole() != msgno::SUCCESS) return;
    Ranking& ranking = mRankings[type];
    ranking.myRank = whole(message["p"]["myrank"]);
    ranking.list.clear();
    for (const auto& [place, entry] : message["p"]["list"].entries()) {
        ranking.list.push_back({.player_id = entry["player_id"].whole(),
                                .player_name = entry["player_name"].text(),
                                .player_lv = whole(entry["player_lv"]),
                                .fight = entry["fight"].whole(),
                                .profession = whole(entry["profession"])});
    }
    if (auto* screen = openScreen<RankingScreen>("UIRanking")) screen->onRankList(type);
}

}  // namespace game

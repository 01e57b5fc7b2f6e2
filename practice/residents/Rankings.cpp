/*
 * Puts everybody into an order by some score and answers requests for a stretch of it. The score
 * comes in as a function from id to number, so the rankings by level and by power share all the
 * rest. Both are worked out anew for each request.
 */
#include "practice/residents/Rankings.h"

#include <algorithm>

#include "practice/residents/Residents.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int LongestRanking = 200;

void rankByLevel(Role& role, const Request& request) {
    Server& server = role.server();
    // Goes by experience rather than by level, which also orders those within one level.
    replyWithRanking(role, request, rankedBy(server, [&](std::int64_t id) {
                         return recordOf(server, id)["basic"]["exp"].whole();
                     }));
}

void rankByPower(Role& role, const Request& request) {
    Server& server = role.server();
    replyWithRanking(role, request,
                     rankedBy(server, [&](std::int64_t id) { return powerOf(server, id); }));
}

}  // namespace

Ranking rankedBy(Server& server, const std::function<std::int64_t(std::int64_t)>& scoreOf) {
    // Equal keys stay in the order in which they were put in. That is the order of `everybody`, so
    // a resident is ahead of a saved role with the same score.
    std::multimap<std::int64_t, std::int64_t, std::greater<>> byScore;
    for (const std::int64_t id : everybody(server)) byScore.emplace(scoreOf(id), id);
    Ranking ranking;
    for (const auto& [score, id] : byScore) ranking.push_back(id);
    return ranking;
}

int placeIn(const Ranking& ranking, std::int64_t id) {
    const auto found = std::ranges::find(ranking, id);
    return found == ranking.end() ? 0 : static_cast<int>(found - ranking.begin()) + 1;
}

void replyWithRanking(Role& role, const Request& request, const Ranking& ranking) {
    const int first = std::max(whole(request.payload["upper"]), 1);
    const int last =
        std::min(whole(request.payload["lower"], LongestRanking), static_cast<int>(ranking.size()));
    Value list = Value::list({});
    // No answer holds more than 200 places: 5 to 1000 out of 300 gives 5 to 204. For an empty
    // ranking `last` is 0 and the list stays empty.
    for (int place = first; place <= last && place - first < LongestRanking; ++place) {
        list.append(cardOf(role.server(), ranking[place - 1]));
    }
    request.reply(msgno::SUCCESS,
                  Value::table({{"list", list}, {"myrank", placeIn(ranking, role.id)}}));
}

void addRankings(Features& features) {
    features.inGame(protocolno::CHECK_LV_RANK_INFO, rankByLevel);
    features.inGame(protocolno::CHECK_FIGHT_RANK_INFO, rankByPower);
}

}  // namespace practice

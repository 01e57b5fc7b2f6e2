/*
 * Keeps the state of the bosses and the ranking by damage, and tells listeners of changes by
 * events. An answer to `askForBosses` replaces all bosses at once, while a status push changes a
 * single one. Rankings arrive by two protocols, and both end in `takeRanking`, which replaces the
 * whole list. `STARTED` goes out only while the role is in a world boss scene.
 */
#include "src/state/challenges/CacheWorldBoss.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/TableText.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

constexpr int UnderWay = 1;

// Bosses are numbered from 1 and the last number is included, so 0 is refused.
bool isBoss(int number) {
    return number >= 1 && number <= CacheWorldBoss::Bosses;
}

}  // namespace

void CacheWorldBoss::registerMsg() {
    bossData.clear();
    rankData.clear();
    myData = {};
    auto& line = the<GnetMgr>();
    line.reg(protocolno::PUSH_WORLDBOSSS_INFO, callback<&CacheWorldBoss::recvPushData>(this));
    line.reg(protocolno::GUILD_UPDATE_BLOOD,
             callback<&CacheWorldBoss::recvSActivity3HurtRankData>(this));
    // The same handler is also the callback in `askForBosses`, so the data is treated alike either
    // way.
    line.reg(protocolno::CHECK_WORLDBOSSS_INFO, callback<&CacheWorldBoss::recvCheckData>(this));
}

void CacheWorldBoss::askForBosses() {
    the<GnetMgr>().send(protocolno::CHECK_WORLDBOSSS_INFO,
                        Value::table({{"type", 1}, {"player_id", the<DTRole>().mPlayerID}}),
                        callback<&CacheWorldBoss::recvCheckData>(this));
}

void CacheWorldBoss::recvCheckData(const Value& message) {
    // An unanswered question is asked again, and so on until an answer comes.
    if (isUnanswered(message)) return askForBosses();
    if (!isPushGood(message, "CacheWorldBossCheck数据失败")) return;
    // Cleared only once the message has passed the check, so a failed one keeps the old state. A
    // boss that a good one does not name is gone afterwards.
    bossData.clear();
    for (const auto& [key, news] : message["p"].entries()) {
        const int boss = whole(key);
        if (!isBoss(boss)) continue;
        bossData[boss] = {.status = whole(news["status"]), .diff_time = news["diff_time"].whole()};
    }
    the<NotifyMgr>().push(CHANGED);
    if (isSceneOfType(SCENE_TYPE_WORLDBOSS)) the<NotifyMgr>().push(STARTED);
}

void CacheWorldBoss::recvPushData(const Value& message) {
    enum Kind { StatusNews = 1, RankingNews = 2 };
    if (!isPushGood(message, "CacheWorldBossPush数据失败")) return;
    const Value& news = message["p"]["action"];
    switch (message["p"]["type"].whole()) {
        case StatusNews: takeStatus(news); break;
        case RankingNews: takeRanking(news); break;
        default: break;
    }
}

void CacheWorldBoss::recvSActivity3HurtRankData(const Value& message) {
    print_r(message, "公会战伤害排行数据");
    if (isPushGood(message, "CacheWorldBossPush数据失败")) takeRanking(message["p"]);
}

void CacheWorldBoss::takeStatus(const Value& news) {
    const int boss = whole(news["wid"]);
    if (!isBoss(boss)) return;
    const int status = whole(news["status"]);
    // Only the status is news here; `diff_time` is left alone.
    bossData[boss].status = status;
    if (status == UnderWay && isSceneOfType(SCENE_TYPE_WORLDBOSS)) {
        the<NotifyMgr>().push(STARTED);
    }
    the<NotifyMgr>().push(CHANGED);
}

void CacheWorldBoss::takeRanking(const Value& news) {
    rankData.clear();
    for (const auto& [place, player] : news["rank"].entries()) {
        // The place is not stored, so only the order within `rankData` tells it.
        rankData.push_back({player["player_name"].text(), player["player_hurt"].whole()});
    }
    myData = {.hurt = news["self_hurt"].whole(), .totalHurt = news["total_hurt"].whole()};
    the<NotifyMgr>().push(RANKED);
}

}  // namespace game

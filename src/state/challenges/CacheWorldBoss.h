#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Which world bosses can be fought, and who hurts them most. Fights between guilds are ranked in
/// the same place.
class CacheWorldBoss : public engine::Owner {
public:
    /// The event after news of any boss.
    static constexpr const char* CHANGED = "worldWossUIUpdate";
    /// The event, at a world boss only, when his fight is under way.
    static constexpr const char* STARTED = "WorldBossStartTime";
    /// The event after a new ranking.
    static constexpr const char* RANKED = "worldWossHurtUpdate";

    static constexpr int Bosses = 4;

    struct Status {
        /// 0 over, below 0 not yet open, 1 under way, 2 about to begin.
        int status = 0;
        /// Seconds until it begins.
        std::int64_t diff_time = 0;
    };
    struct Hurt {
        std::string player_name;
        std::int64_t player_hurt = 0;
    };
    struct MyHurt {
        std::int64_t hurt = 0;
        /// Of all players together.
        std::int64_t totalHurt = 0;
    };

    /// Boss 1 to 4; empty until the server has told.
    std::map<int, Status> bossData;
    /// The best first.
    std::vector<Hurt> rankData;
    MyHurt myData;

    void registerMsg();
    /// Until there is an answer.
    void askForBosses();

private:
    void recvCheckData(const engine::Value& message);
    void recvPushData(const engine::Value& message);
    void recvSActivity3HurtRankData(const engine::Value& message);

    void takeStatus(const engine::Value& news);
    void takeRanking(const engine::Value& news);
};

}  // namespace game

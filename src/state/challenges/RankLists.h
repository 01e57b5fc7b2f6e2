#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "src/net/Requests.h"

namespace game {

struct RankEntry {
    std::int64_t player_id = 0;
    std::string player_name;
    int player_lv = 0;
    std::int64_t fight = 0;
    int profession = 0;
};

enum class RankType { Level = 1, Fight, Arena };

/// The three rankings as the server last told them. They are everybody's, so they outlast their
/// screen and a logout, and are shown while the next answer is on its way.
class RankLists {
public:
    /// The event after a list was told or refused: its `RankType`.
    static constexpr const char* TOLD = "onRankList";

    struct Ranking {
        /// The best first.
        std::vector<RankEntry> list;
        /// The own place; 0 or less for none.
        int myRank = 0;
        bool isAnswered = false;
    };

    /// Asks for the first two hundred of each.
    void requestAll();
    /// Empty before the first answer.
    const Ranking& rankInfo(RankType type) { return mRankings[type]; }

private:
    void take(RankType type, const engine::Value& message);

    std::map<RankType, Ranking> mRankings;
    Requests mRequests;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/tables/Tables.h"

namespace game {

/// What a copy has brought.
struct Settlement {
    int map_id = 0;
    std::int64_t money = 0;
    std::int64_t expGain = 0;
    std::int64_t SP = 0;
    /// Of the boss that comes back again and again, none means that its day is over.
    std::optional<std::vector<ItemCount>> rewardsTable;
    std::vector<ItemCount> soulTable;
    std::vector<ItemCount> chapter_reward;
    std::vector<ItemCount> reward_first;
    int dieCount = 0;
    /// Seconds.
    int time = 0;
    /// Of a world boss.
    std::string laster_kill_player_name;
    bool world_boss_time_over = false;
};

/// The result of the last copy. How it comes to the player is the affair of `CopyEnd`.
class CacheLevelClearing : public engine::Owner {
public:
    /// The event of a result, ahead of the last blow's slow motion.
    static constexpr const char* WON = "onLevelClearing";

    void registerMsg();
    /// None before the first copy.
    const std::optional<Settlement>& getLevelClearingTable() const { return mSettlement; }

private:
    void recvData(const engine::Value& message);

    std::optional<Settlement> mSettlement;
};

}  // namespace game

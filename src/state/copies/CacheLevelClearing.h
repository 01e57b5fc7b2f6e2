#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/scene/Node.h"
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

/// The result of the last copy, and how it comes to the player: the fight stands still, the last
/// blow plays slowly, and then the result and the victory are shown. World bosses have a message in
/// place of that; the last of them comes back, so there the fight goes on.
class CacheLevelClearing : public engine::Owner {
public:
    /// The event of a result, ahead of the last blow's slow motion.
    static constexpr const char* WON = "onLevelClearing";
    /// The event when a world boss was felled who comes back.
    static constexpr const char* BOSS_RETURNS = "WorldBossRefTime";

    void registerMsg();
    /// None before the first copy.
    const std::optional<Settlement>& getLevelClearingTable() const { return mSettlement; }
    /// The result screen, or at a world boss what stands in its place.
    void showResult();

private:
    void recvData(const engine::Value& message);
    void setData(const Settlement& settlement);
    void showVictory();
    void tellWorldBoss();
    void leave();

    std::optional<Settlement> mSettlement;
    /// Its closing cut-scene is still to be followed by the result.
    engine::Weak<engine::Node> mClosingScene;
};

}  // namespace game

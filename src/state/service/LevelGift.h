#pragma once

#include <cstdint>
#include <optional>

#include "src/state/service/ActiveMgr.h"

namespace game {

struct ActivityrewardRow;

/// The level gift that is the role's by now: of those that the server lists, the highest that its
/// level has reached.
struct LevelGift {
    const ActivityrewardRow* row;
    /// Not to be had, for sale, bought.
    ActivityStatus::RewardState state;
    /// Goes with the purchase.
    std::int64_t instance_id;

    /// Whether the server lists any.
    static bool areOffered();
    /// Of two for the same level, the one with the lower id.
    static std::optional<LevelGift> current();

    static std::optional<int> getCurLevelGiftLevel();
    static bool isCurLevelGiftHaveBought();
    static bool isShowLevelGiftIcon();
};

}  // namespace game

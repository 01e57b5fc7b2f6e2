#pragma once

#include <cstdint>
#include <string>

#include "src/base/Tips.h"

namespace game {

/// A card of the lottery and its prize. The ids 1 to 4 are no items but ingots, coins, bound ingots
/// and honour, which the lottery numbers in its own way.
struct TurnCardEntry {
    int item_id = 0;
    std::int64_t item_count = 0;
    bool isTurned = false;

    /// "热包子 * 2", in the colour of its quality.
    TipLine words() const;
};

std::string lotteryPictureOf(int itemId);

}  // namespace game

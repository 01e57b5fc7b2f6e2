#pragma once

#include <cstdint>
#include <vector>

#include "practice/role/Role.h"
#include "src/tables/Tables.h"

namespace practice {

/// What a kill, a fight or a sweep brings.
struct Prize {
    std::int64_t exp = 0;
    std::int64_t SP = 0;
    std::int64_t money = 0;
    std::int64_t boundGold = 0;
    std::vector<game::ItemCount> items{};
    std::vector<game::ItemCount> souls{};

    /// The same things are counted together.
    Prize& operator+=(const Prize& more);
};

/// Hands it to the role and tells the client.
void award(Role& role, const Prize& prize, bool isResultShown = false);

/// The notice of each thing gained, for what no answer names.
void tellGained(Role& role, const std::vector<game::ItemCount>& items);

/// Of entries "item|count" of a table.
std::vector<game::ItemCount> itemsOf(const std::vector<game::PipeText>& entries);

/// [[id, count] ...], as messages list things.
Value listOf(const std::vector<game::ItemCount>& things);

}  // namespace practice

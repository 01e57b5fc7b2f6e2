#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "src/tables/Tables.h"

namespace game {

/// Finds the level that a role has reached. Experience is never used up: it counts everything since
/// the role was created.
class player_excel {
public:
    explicit player_excel(const Tables& tables = engine::the<Tables>());

    /// The level's row; nothing for a profession that has no levels.
    const PlayerLevRow* get_player(int profession, std::int64_t exp) const;

private:
    std::map<int, std::vector<const PlayerLevRow*>> mLevels;  // each by ascending up_exp
};

}  // namespace game

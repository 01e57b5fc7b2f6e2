#pragma once

#include <cstdint>
#include <optional>

#include "src/tables/Tables.h"

namespace game {

/// All experience that a role has gained when that level ends; none for a level that there is not.
inline std::optional<std::int64_t> experienceAtEndOf(int profession, int level) {
    for (const PlayerLevRow& row : engine::the<Tables>().TB_player_lev) {
        if (row.profession == profession && row.lv == level) return row.up_exp;
    }
    return std::nullopt;
}

}  // namespace game

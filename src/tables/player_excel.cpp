/*
 * Groups the level rows by profession and sorts each group once, so that get_player can search by
 * halves. The groups hold pointers into the tables, which must therefore outlive this object.
 */
#include "src/tables/player_excel.h"

#include <algorithm>

namespace game {

player_excel::player_excel(const Tables& tables) {
    for (const PlayerLevRow& row : tables.TB_player_lev) {
        mLevels[row.profession].push_back(&row);
    }
    for (auto& [profession, levels] : mLevels) {
        std::ranges::sort(levels, {}, &PlayerLevRow::up_exp);
    }
}

const PlayerLevRow* player_excel::get_player(int profession, std::int64_t exp) const {
    const auto found = mLevels.find(profession);
    if (found == mLevels.end()) return nullptr;
    const auto& levels = found->second;
    // Whoever has exactly what a level asks for has left it.
    const auto level = std::ranges::upper_bound(levels, exp, {}, &PlayerLevRow::up_exp);
    // With up_exp 100 and 300, an exp of 99 gives the first row, 100 the second, and 300 or more
    // stays at the last. A group is made along with its first row, so back() exists.
    return level == levels.end() ? levels.back() : *level;
}

}  // namespace game

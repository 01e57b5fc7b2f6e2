/*
 * Derives a player's level from the stored experience and finds the table row for it.
 */
#include "practice/Growth.h"

#include "src/tables/Tables.h"

namespace practice {

namespace {

const game::PlayerLevRow* rowOf(const game::Tables& tables, const engine::Value& player,
                                int level) {
    const int profession = static_cast<int>(player["basic"]["profession"].whole());
    // Profession 3 at level 12 gives the key 10003012.
    return tables.TB_player_lev.find(10000000 + profession * 1000 + level);
}

}  // namespace

int levelOf(const game::Tables& tables, const engine::Value& player) {
    const std::int64_t experience = player["basic"]["exp"].whole();
    int level = 1;
    while (const game::PlayerLevRow* row = rowOf(tables, player, level)) {
        // Reaching up_exp exactly already gives the next level. The last level with a row is the
        // highest, however much experience there is.
        if (experience < row->up_exp || rowOf(tables, player, level + 1) == nullptr) break;
        ++level;
    }
    return level;
}

const game::PlayerLevRow* growthOf(const game::Tables& tables, const engine::Value& player) {
    return rowOf(tables, player, levelOf(tables, player));
}

}  // namespace practice

/*
 * Reads level and progress out of a role's total experience. The row that fits profession and
 * experience is looked up afresh on each call, and the other two answers are drawn from it;
 * without a row they are level 1 and 0.
 */
#include "practice/role/Growth.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/tables/player_excel.h"

namespace practice {

int levelOf(const game::Tables& tables, const engine::Value& player) {
    const game::PlayerLevRow* const growth = growthOf(tables, player);
    return growth == nullptr ? 1 : growth->lv;
}

const game::PlayerLevRow* growthOf(const game::Tables& tables, const engine::Value& player) {
    const engine::Value& basic = player["basic"];
    return game::player_excel(tables).get_player(game::whole(basic["profession"]),
                                                 basic["exp"].whole());
}

std::int64_t experienceOfLevel(const game::Tables& tables, const engine::Value& player) {
    const game::PlayerLevRow* const level = growthOf(tables, player);
    if (level == nullptr) return 0;
    std::int64_t begin = 0;
    bool isHighest = true;
    // `up_exp` is a total, so a level takes its own less the next lower one of that profession.
    // With 100, 250 and 450, the level of 250 takes 150, and that of 450 gives 0 as the highest.
    // The rows may come in any order.
    for (const game::PlayerLevRow& row : tables.TB_player_lev) {
        if (row.profession != level->profession) continue;
        if (row.up_exp < level->up_exp) begin = std::max(begin, row.up_exp);
        if (row.up_exp > level->up_exp) isHighest = false;
    }
    return isHighest ? 0 : level->up_exp - begin;
}

}  // namespace practice

#include "practice/role/Growth.h"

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

}  // namespace practice

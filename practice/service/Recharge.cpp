/*
 * Raises a role's recharge total and derives its VIP level and stamina limit from that before the
 * ingots are paid out.
 */
#include "practice/service/Recharge.h"

#include <algorithm>

#include "practice/role/Purse.h"
#include "practice/server/Server.h"

namespace practice {

void bookRecharge(Role& role, std::int64_t ingots) {
    const auto& levels = role.tables().TB_VIP;
    const auto staminaOf = [&](int level) {
        const game::VIPRow* row = levels.find(level);
        return row != nullptr ? row->max_energy : 0;
    };
    const Value basic = role.kept("basic");
    const std::int64_t total = basic["recharge_gold"].whole() + ingots;
    const int before = whole(basic["vip"]);
    int vip = before;
    for (const game::VIPRow& row : levels) {
        if (row.recharge_gold <= total) vip = std::max(vip, row.vip_lev);
    }
    // Only the difference between the two levels is added to max_energy, so what it holds from
    // elsewhere survives: 130 with a step from 100 to 120 becomes 150.
    role.setBasics(Value::table(
        {{"recharge_gold", total},
         {"vip", vip},
         {"max_energy", basic["max_energy"].whole() + staminaOf(vip) - staminaOf(before)}}));
    earn(role, Value::table({{"gold", ingots}}));
}

}  // namespace practice

#include <algorithm>

#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr game::Time SecondsAPoint = 60;

/// Stamina returns up to its maximum, whether the role plays or not. It keeps "since" when the next
/// point has been on its way.
void regainStamina(Role& role) {
    const game::Time now = role.now();
    const game::Time since = std::min(role.kept("stamina")["since"].whole(now), now);
    const Value basic = role.kept("basic");
    const std::int64_t lacking = basic["max_energy"].whole() - basic["energy"].whole();
    const std::int64_t points = std::min(lacking, (now - since) / SecondsAPoint);
    role.keep("stamina",
              Value::table({{"since", points == lacking ? now : since + points * SecondsAPoint}}));
    if (points <= 0) return;
    role.setBasics(Value::table({{"energy", basic["energy"].whole() + points}}));
}

/// A VIP may more often.
void buyStamina(Role& role, const Request& request) {
    constexpr int Price = 50;
    constexpr int Points = 100;
    constexpr int PurchasesADay = 2;
    const Value basic = role.kept("basic");
    const auto* vip = role.vip();
    if (basic["buy_energy"].whole() >= PurchasesADay + (vip != nullptr ? vip->buy_energy : 0)) {
        return request.reply(msgno::PLAYER_BUY_ENERGY_LIMIT);
    }
    if (!owns(role, "gold", Price)) return request.reply(msgno::SCENE_NOT_GOLD);
    request.reply(msgno::SUCCESS);
    earn(role, Value::table({{"gold", -Price}, {"energy", Points}, {"buy_energy", 1}}));
}

void renewStamina(Role& role) {
    // What is given for the day before may go beyond the maximum, and so comes after it.
    regainStamina(role);
    role.setBasics(Value::table({{"buy_energy", 0}}));
}

}  // namespace

void addStamina(Features& features) {
    features.inGame(protocolno::PLAYER_BUY_ENERGY, buyStamina);
    features.everySecond(regainStamina);
    features.atNewDay(renewStamina);
}

}  // namespace practice

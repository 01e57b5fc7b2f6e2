#include <algorithm>

#include "practice/role/Purse.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr game::Time SecondsAPoint = 60;

/// Stamina returns up to its maximum, whether the role plays or not. It keeps "since" when the next
/// point has been on its way.
void regainStamina(Session& session) {
    const game::Time now = session.now();
    const game::Time since = std::min(session.kept("stamina")["since"].whole(now), now);
    const Value basic = session.kept("basic");
    const std::int64_t lacking = basic["max_energy"].whole() - basic["energy"].whole();
    const std::int64_t points = std::min(lacking, (now - since) / SecondsAPoint);
    session.keep(
        "stamina",
        Value::table({{"since", points == lacking ? now : since + points * SecondsAPoint}}));
    if (points <= 0) return;
    session.setBasics(Value::table({{"energy", basic["energy"].whole() + points}}));
}

/// A VIP may more often.
void buyStamina(Session& session, const Request& request) {
    constexpr int Price = 50;
    constexpr int Points = 100;
    constexpr int PurchasesADay = 2;
    const Value basic = session.kept("basic");
    const auto* vip = session.vip();
    if (basic["buy_energy"].whole() >= PurchasesADay + (vip != nullptr ? vip->buy_energy : 0)) {
        return session.reply(request, msgno::PLAYER_BUY_ENERGY_LIMIT);
    }
    if (!owns(session, "gold", Price)) return session.reply(request, msgno::SCENE_NOT_GOLD);
    session.reply(request, msgno::SUCCESS);
    earn(session, Value::table({{"gold", -Price}, {"energy", Points}, {"buy_energy", 1}}));
}

void renewStaminaPurchases(Session& session) {
    session.setBasics(Value::table({{"buy_energy", 0}}));
}

}  // namespace

void addStamina(Features& features) {
    features.inGame(protocolno::PLAYER_BUY_ENERGY, buyStamina);
    features.everySecond(regainStamina);
    features.atNewDay(renewStaminaPurchases);
}

}  // namespace practice

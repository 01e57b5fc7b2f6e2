#include <algorithm>

#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr game::Time SecondsAPoint = 60;

/// Stamina returns up to its maximum, whether the role plays or not. It keeps "since" when the next
/// point has been on its way.
void regainStamina(Session& session) {
    const game::Time now = session.server().calendar().now();
    const game::Time since = std::min(session.kept("stamina")["since"].whole(now), now);
    Value basic = session.kept("basic");
    const std::int64_t lacking = basic["max_energy"].whole() - basic["energy"].whole();
    const std::int64_t points = std::min(lacking, (now - since) / SecondsAPoint);
    session.keep(
        "stamina",
        Value::table({{"since", points == lacking ? now : since + points * SecondsAPoint}}));
    if (points <= 0) return;
    const std::int64_t energy = basic["energy"].whole() + points;
    session.keep("basic", basic.set("energy", energy));
    session.push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"energy", energy}}));
}

void renewStaminaPurchases(Session& session) {
    session.keep("basic", session.kept("basic").set("buy_energy", 0));
    session.push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"buy_energy", 0}}));
}

}  // namespace

void addStamina(Features& features) {
    features.everySecond(regainStamina);
    features.atNewDay(renewStaminaPurchases);
}

}  // namespace practice

#include "practice/role/Purse.h"

#include "practice/role/Growth.h"
#include "practice/scenes/Place.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

bool isOnFightMap(Session& session) {
    const auto& place = session.where.place;
    const game::SceneRow* scene = place ? place->tables().TB_scene.find(place->map()) : nullptr;
    return scene != nullptr && scene->scene_type != game::SceneRow::Scene_typeIs::town;
}

}  // namespace

void earn(Session& session, const Value& amounts) {
    const game::Tables& tables = session.server().tables();
    const int levelBefore = levelOf(tables, session.player());
    Value basic = session.kept("basic");
    Value totals = Value::table();
    Value changes = Value::table();
    for (const auto& [currency, amount] : amounts.entries()) {
        if (amount.whole() == 0) continue;
        const std::int64_t total = basic[currency].whole() + amount.whole();
        basic.set(currency, total);
        totals.set(currency, total);
        if (amount.whole() < 0 || !isOnFightMap(session)) changes.set(currency, amount);
    }
    if (totals.size() == 0) return;
    session.keep("basic", basic);
    session.push(protocolno::PLAYER_UPDATE_BASIC, totals);
    if (changes.size() > 0) session.push(protocolno::PLAYER_UPDATE_CURRENCY, changes);
    if (levelOf(tables, session.player()) > levelBefore) session.server().features().rise(session);
}

bool owns(Session& session, const std::string& currency, std::int64_t amount) {
    return amount >= 0 && session.kept("basic")[currency].whole() >= amount;
}

bool pay(Session& session, const std::string& currency, std::int64_t amount) {
    if (!owns(session, currency, amount)) return false;
    earn(session, Value::table({{currency, -amount}}));
    return true;
}

}  // namespace practice

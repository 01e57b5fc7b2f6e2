#include "practice/role/Purse.h"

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
    const int levelBefore = session.level();
    const Value basic = session.kept("basic");
    Value totals = Value::table();
    Value changes = Value::table();
    for (const auto& [currency, amount] : amounts.entries()) {
        if (amount.whole() == 0) continue;
        totals.set(currency, basic[currency].whole() + amount.whole());
        if (amount.whole() < 0 || !isOnFightMap(session)) changes.set(currency, amount);
    }
    if (totals.size() == 0) return;
    session.setBasics(totals);
    if (changes.size() > 0) session.push(protocolno::PLAYER_UPDATE_CURRENCY, changes);
    if (session.level() > levelBefore) session.server().features().rise(session);
}

bool owns(Session& session, const std::string& currency, std::int64_t amount) {
    return amount >= 0 && session.kept("basic")[currency].whole() >= amount;
}

bool pay(Session& session, const std::string& currency, std::int64_t amount) {
    if (!owns(session, currency, amount)) return false;
    earn(session, Value::table({{currency, -amount}}));
    return true;
}

int lackOf(game::Currency currency) {
    return currency == game::Currency::Coins ? msgno::SCENE_NOT_MONEY : msgno::SCENE_NOT_GOLD;
}

}  // namespace practice

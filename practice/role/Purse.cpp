#include "practice/role/Purse.h"

#include "practice/role/Growth.h"
#include "practice/server/Server.h"

namespace practice {

void earn(Session& session, const Value& amounts) {
    const int levelBefore = session.level();
    const Value basic = session.kept("basic");
    Value totals = Value::table();
    Value changes = Value::table();
    for (const auto& [currency, amount] : amounts.entries()) {
        if (amount.whole() == 0) continue;
        totals.set(currency, basic[currency].whole() + amount.whole());
        if (amount.whole() < 0 || !session.isOnFightMap()) changes.set(currency, amount);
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

Value effectOf(Session& session, const game::PropsItemRow& row, int count) {
    static constexpr std::pair<const char*, const char*> effects[] = {{"AddEnergy", "energy"},
                                                                      {"AddExp", "exp"},
                                                                      {"AddGold", "gold"},
                                                                      {"AddMoney", "money"},
                                                                      {"AddSP", "SP"}};
    const auto strengthOf = [&](const char* effect) {
        const auto found = row.effect.find(effect);
        const bool isThere = found != row.effect.end() && !found->second.empty();
        return isThere ? Value(found->second.front()).whole() * count : 0;
    };
    Value amounts = Value::table();
    for (const auto& [effect, currency] : effects) {
        if (const std::int64_t amount = strengthOf(effect)) amounts.set(currency, amount);
    }
    if (const std::int64_t percent = strengthOf("AddLevelPart")) {
        amounts.set("exp", experienceOfLevel(session.tables(), session.player()) * percent / 100);
    }
    return amounts;
}

}  // namespace practice

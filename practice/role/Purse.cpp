/*
 * Changes the amounts in a role's "basic" section and works out what an item would add to them.
 * `earn` turns differences into new totals, saves and sends them with `setBasics`, and then tells
 * of the differences and of a rise in level. `pay` is `earn` with a negative amount, once `owns`
 * has agreed. `effectOf` changes nothing; its table of amounts has the form that `earn` takes.
 */
#include "practice/role/Purse.h"

#include "practice/role/Growth.h"
#include "practice/role/Herald.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// The effect of books.
constexpr const char* LevelPart = "AddLevelPart";

/// What so many books teach him that are worth that part of a level each. Each is read at the level
/// to which those before it have brought him.
std::int64_t learnt(Role& role, std::int64_t percent, int books) {
    if (percent == 0) return 0;
    // The loop raises exp in this copy, so the role's own record stays as it is.
    Value reader = Value::table({{"basic", role.kept("basic")}});
    const std::int64_t before = reader["basic"]["exp"].whole();
    std::int64_t exp = before;
    for (int book = 0; book < books; ++book) {
        // Each book is rounded down by itself: at 50 percent, two books within a level of 101 exp
        // bring 50 each, not 101 together.
        exp += experienceOfLevel(role.tables(), reader) * percent / 100;
        reader.at("basic").set("exp", exp);
    }
    return exp - before;
}

}  // namespace

void earn(Role& role, const Value& amounts, bool isResultShown) {
    const int levelBefore = role.level();
    const bool isGainTold = !isResultShown && !role.isOnFightMap();
    const Value basic = role.kept("basic");
    Value totals = Value::table();
    Value changes = Value::table();
    for (const auto& [currency, amount] : amounts.entries()) {
        if (amount.whole() == 0) continue;
        // With 30 money and an amount of 100, `totals` gets 130 and `changes` 100. Losses are
        // listed even where gains are kept quiet.
        totals.set(currency, basic[currency].whole() + amount.whole());
        if (amount.whole() < 0 || isGainTold) changes.set(currency, amount);
    }
    if (totals.size() == 0) return;
    role.setBasics(totals);
    if (changes.size() > 0) role.push(protocolno::PLAYER_UPDATE_CURRENCY, changes);
    if (role.level() <= levelBefore) return;
    announceRise(role, levelBefore);
    role.server().features().rise(role);
}

bool owns(Role& role, const std::string& currency, std::int64_t amount) {
    // A negative amount is refused, or `pay` would turn it into a gain.
    return amount >= 0 && role.kept("basic")[currency].whole() >= amount;
}

bool pay(Role& role, const std::string& currency, std::int64_t amount) {
    if (!owns(role, currency, amount)) return false;
    earn(role, Value::table({{currency, -amount}}));
    return true;
}

int lackOf(game::Currency currency) {
    switch (currency) {
        case game::Currency::Coins: return msgno::SCENE_NOT_MONEY;
        case game::Currency::BoundIngots: return msgno::SCENE_NOT_BOUND_GOLD;
        default: return msgno::SCENE_NOT_GOLD;
    }
}

Value effectOf(Role& role, const game::PropsItemRow& row, int count) {
    static constexpr std::pair<const char*, const char*> effects[] = {{"AddEnergy", "energy"},
                                                                      {"AddExp", "exp"},
                                                                      {"AddGold", "gold"},
                                                                      {"AddMoney", "money"},
                                                                      {"AddSP", "SP"}};
    const auto strengthOf = [&](const char* effect) {
        const auto found = row.effect.find(effect);
        const bool isThere = found != row.effect.end() && !found->second.empty();
        return isThere ? Value(found->second.front()).whole() : 0;
    };
    Value amounts = Value::table();
    for (const auto& [effect, currency] : effects) {
        // Zeros are left out, since an empty table has to mean that the item adds nothing.
        if (const std::int64_t amount = strengthOf(effect)) amounts.set(currency, amount * count);
    }
    if (const std::int64_t exp = learnt(role, strengthOf(LevelPart), count)) {
        amounts.set("exp", exp);
    }
    return amounts;
}

bool isUsedInVain(Role& role, const game::PropsItemRow& row) {
    // Without the check for `LevelPart`, items that do something else would count as useless, for
    // their table is empty too.
    return row.isCanUse && row.effect.contains(LevelPart) && effectOf(role, row, 1).size() == 0;
}

}  // namespace practice

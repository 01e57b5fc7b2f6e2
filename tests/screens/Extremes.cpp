/*
 * Takes what a screen is given to show to one of two extremes. Two functions hand the server a
 * rewriting function through `retell`, which walks a payload table by table and gives back a
 * changed copy, so that only what is told differs. The others work on a role's own record: two of
 * them change it in place, and the third builds a sparse copy and leaves its argument alone.
 */
#include "tests/screens/Extremes.h"

#include <algorithm>
#include <array>
#include <map>

#include "engine/text/Utf8.h"
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "src/net/ProtocolMgr.h"
#include "src/rules/items/ItemRecord.h"

namespace game {
namespace {

using engine::Value;

constexpr std::int64_t FullPurse = 1999999999;
constexpr int FullStack = 999;
constexpr int HighestVip = 10;
constexpr std::array Currencies = {"money", "gold", "lock_gold", "SP", "honor"};

/// Seven Chinese characters, which is all that a guild gets; a role has two bytes more.
std::string lengthened(const std::string& name) {
    // The added text alone fills 21 bytes, at three a character, so even the shortest name reaches
    // the limit: 小梅 has 6 bytes and becomes 小梅天涯海角逍.
    return std::string(engine::cutUtf8(name + "天涯海角逍遥客", 21));
}

Value retold(practice::Server& server, const std::string& key, const Value& value) {
    static const std::map<std::string, std::int64_t> Largest = {
        {"fight", 9999999},        {"player_hurt", 999999999}, {"self_hurt", 999999999},
        {"total_hurt", 999999999}, {"total_point", 999999},    {"guild_con", 9999999},
        {"con", 9999999},          {"guild_bank", 999999999}};
    if (value.isTable()) {
        Value table = value;
        for (const auto& [inner, held] : value.entries())
            table.set(inner, retold(server, inner.text(), held));
        return table;
    }
    if (value.isNumber() && Largest.contains(key)) return Largest.at(key);
    if (!value.isText() || value.text().empty()) return value;
    // Roles are looked for before guilds, and 0 means that nobody has this name. The two digits
    // bring a role's name to 23 bytes.
    if (practice::whoIsCalled(server, value.text()) != 0) return lengthened(value.text()) + "88";
    if (server.shared<practice::Guilds>().named(value.text())) return lengthened(value.text());
    return value;
}

/// Whether it is a list's entry about a resident or one of their guilds.
bool isOfResidents(practice::Server& server, const Value& entry) {
    return std::ranges::any_of(entry.entries(), [&](const Value::Entry& field) {
        if (!field.second.isText()) return false;
        const std::string name = field.second.text();
        const practice::Guild* guild = server.shared<practice::Guilds>().named(name);
        return guild ? guild->isRunByResidents()
                     : practice::Residents::has(practice::whoIsCalled(server, name));
    });
}

Value depopulated(practice::Server& server, const Value& value) {
    if (!value.isTable()) return value;
    // Such a table ends the walk: its other fields stay as they are.
    if (value.has("team_num")) return Value(value).set("team_num", 0);
    const bool isList = value.length() == value.size();
    Value table = Value::table();
    for (const auto& [key, held] : value.entries()) {
        if (key.isNumber() && isOfResidents(server, held)) continue;
        // A list is numbered anew, or it would have gaps: when the second of three entries is left
        // out, the third gets the key 1 + 1 = 2. Other tables keep their keys.
        table.set(isList ? engine::Key(table.size() + 1) : key, depopulated(server, held));
    }
    return table;
}

}  // namespace

void lengthenWhatIsTold(practice::Server& server) {
    server.retell([&server](const Value& payload) { return retold(server, "", payload); });
}

void makeRich(practice::Role& role) {
    Value basics = Value::table({{"vip", HighestVip}, {"energy", FullStack}});
    for (const char* currency : Currencies) basics.set(currency, FullPurse);
    role.setBasics(basics);

    Value bag = role.kept("bag");
    for (const auto& [grid, values] : bag.entries()) {
        ItemRecord stack = ItemRecord::of(values);
        // What has a count of one keeps it; only a stack of two or more grows.
        if (stack.itemCount > 1) stack.itemCount = FullStack;
        bag.set(grid, stack.values());
    }
    role.keep("bag", bag);
    // The client has to hear of the new bag too, not only the record.
    role.push(protocolno::BAG_ITEM_CHANGE, bag);
}

void addDuels(practice::Role& role) {
    Value duels = Value::list({});
    // The four duels go once through each pairing of `common` and `ch_from`: 0 and 0, 1 and 0, 0
    // and 1, 1 and 1. This needs at least four residents.
    for (int duel = 0; duel < 4; ++duel) {
        const std::int64_t rival = practice::Residents::all().at(duel);
        duels.append(practice::cardOf(role.server(), rival)
                         .set("common", duel % 2)
                         .set("ch_from", duel / 2)
                         .set("c_rank", duel % 2 == 1 ? 9999 : -9999));
    }
    role.keep("arena", role.kept("arena").set("record", duels));
}

void depopulateWhatIsTold(practice::Server& server) {
    server.retell([&server](const Value& payload) { return depopulated(server, payload); });
}

Value destitute(const Value& role) {
    Value left = Value::table();
    for (const char* feature :
         {"account", "basic", "quests", "questLog", "guide", "icons", "copies", "towns"}) {
        left.set(feature, role[feature]);
    }
    // Without these he would be given what a newcomer gets.
    for (const char* feature : {"bag", "worn", "mail"}) left.set(feature, Value::table());
    // This has to come after the copying above, which brings in the real sums.
    for (const char* currency : Currencies) left.at("basic").set(currency, 0);
    const Value bare = Value::list({0, 0, 0, 0, 0, 0, 0, 0});
    left.at("basic").set("equip_up_data", Value::table({{"up_lev", bare}, {"up_quality", bare}}));
    return left;
}

}  // namespace game

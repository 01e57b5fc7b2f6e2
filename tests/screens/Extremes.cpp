#include "tests/screens/Extremes.h"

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

/// Seven Chinese characters, which is all that a guild gets; a role has two bytes more.
std::string lengthened(const std::string& name) {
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
    if (practice::whoIsCalled(server, value.text()) != 0) return lengthened(value.text()) + "88";
    if (server.shared<practice::Guilds>().named(value.text())) return lengthened(value.text());
    return value;
}

}  // namespace

void lengthenWhatIsTold(practice::Server& server) {
    server.retell([&server](const Value& payload) { return retold(server, "", payload); });
}

void makeRich(practice::Session& session) {
    Value purse = Value::table();
    Value basic = session.kept("basic");
    for (const char* currency : {"money", "gold", "lock_gold", "SP", "honor"}) {
        purse.set(currency, FullPurse);
        basic.set(currency, FullPurse);
    }
    session.keep("basic", basic);
    session.push(protocolno::PLAYER_UPDATE_BASIC, purse);

    Value bag = session.kept("bag");
    for (const auto& [grid, values] : bag.entries()) {
        ItemRecord stack = ItemRecord::of(values);
        if (stack.itemCount > 1) stack.itemCount = FullStack;
        bag.set(grid, stack.values());
    }
    session.keep("bag", bag);
    session.push(protocolno::BAG_ITEM_CHANGE, bag);
}

}  // namespace game

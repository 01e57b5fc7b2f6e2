#include "practice/role/Heroes.h"

#include <array>
#include <utility>

#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr std::string_view ReadyMadePrefix = "hero";
constexpr int HighestReadyMade = 130;
constexpr std::array<const char*, Professions> ReadyMadeNames = {"沈青崖", "苏晚照"};

/// Devices remember by the role's id what he has seen. So a world that is begun anew or copied back
/// must not give an id again that they know: it counts on from the minutes since 1970.
std::int64_t newRoleId(Server& server) {
    const bool isKept = !server.settings().worldFile.empty();
    return server.world().newId(isKept ? server.calendar().now() / 60 : 0);
}

Value newcomer(std::int64_t id, const Hero& hero) {
    const Value noSlots = Value::list({0, 0, 0, 0, 0, 0, 0, 0});
    const Value basic = Value::table({
        {"playerid", id},
        {"name", hero.name},
        {"profession", hero.profession},
        {"sex", 0},
        {"exp", 0},
        {"SP", 0},
        {"vip", 0},
        {"vip_data", Value::table()},
        {"gold", 0},
        {"lock_gold", 500},
        {"money", 10000},
        {"honor", 0},
        {"guildID", 0},
        {"recharge_gold", 0},
        {"energy", 100},
        {"max_energy", 100},
        {"buy_energy", 0},
        {"strgcd_time", 0},
        {"strgcd_status", 1},
        {"equip_up_data", Value::table({{"up_lev", noSlots}, {"up_quality", noSlots}})},
    });
    return Value::table({{"account", hero.account}, {"basic", basic}});
}

/// A third of the way through that level, or through the highest there is.
std::int64_t experienceAt(const game::Tables& tables, const Hero& hero) {
    std::int64_t begin = 0;
    std::int64_t end = 0;
    for (const game::PlayerLevRow* row : tables.TB_player_lev.byId()) {
        if (row->profession != hero.profession || row->lv > hero.level) continue;
        begin = std::exchange(end, row->up_exp);
    }
    return begin + (end - begin) / 3;
}

/// Enough to try everything that its level allows, many times over.
void fillPurse(Role& role) {
    const std::int64_t level = role.level();
    Value basic = role.kept("basic");
    basic.set("money", 1000 * level * level).set("SP", 50 * level * level);
    basic.set("gold", 100 * level).set("lock_gold", 50 * level).set("honor", 20 * level);
    role.keep("basic", basic);
}

}  // namespace

Value plainRole(const game::Tables& tables, std::int64_t id, const Hero& hero) {
    Value record = newcomer(id, hero);
    record.at("basic").set("exp", experienceAt(tables, hero));
    return record;
}

std::int64_t addNewcomer(Server& server, const Hero& hero) {
    const std::int64_t id = newRoleId(server);
    server.world().player(id) = newcomer(id, hero);
    return id;
}

std::int64_t addReadyMade(Server& server, const Hero& hero) {
    Role role(server, addNewcomer(server, hero));
    role.keep("basic", role.kept("basic").set("exp", experienceAt(server.tables(), hero)));
    fillPurse(role);
    server.features().fitOut(role);
    return role.id;
}

void provideReadyMade(Server& server, const std::string& account) {
    if (!account.starts_with(ReadyMadePrefix)) return;
    const std::string digits = account.substr(ReadyMadePrefix.size());
    const auto level = game::wholeIn(Value(digits), 1, HighestReadyMade);
    World& world = server.world();
    if (!level || std::to_string(*level) != digits || world.accounts()[account].has("lastRole")) {
        return;
    }
    for (int profession = Professions; profession >= 1; --profession) {
        std::string name = ReadyMadeNames[profession - 1];
        // A short number, for the search for friends takes six characters.
        for (int number = 2; world.playerNamed(name) != 0; ++number) {
            name = ReadyMadeNames[profession - 1] + std::to_string(number);
        }
        const std::int64_t id = addReadyMade(server, {account, name, profession, *level});
        world.account(account).set("lastRole", id);
    }
}

}  // namespace practice

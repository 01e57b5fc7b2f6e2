// Kept as "souls": {open, owned: soul to how many}.

#include "practice/growth/Souls.h"

#include <algorithm>

#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// Serves both ways: a negative `times` takes souls away. It does not look whether there are
// enough.
void changeSouls(Role& role, const std::vector<game::ItemCount>& souls, std::int64_t times) {
    // An empty list must not open the collection or send an update.
    if (souls.empty()) return;
    Value kept = role.kept("souls");
    Value totals = Value::table();
    for (const game::ItemCount& soul : souls) {
        // Reads the total that the loop has already changed, so a soul listed twice adds up: 5
        // owned, then 2 and 3 more, gives 7 and then 10.
        totals.set(soul.id, kept["owned"][soul.id].whole() + soul.count * times);
        kept.at("owned").set(soul.id, totals[soul.id]);
    }
    // The first soul opens the collection.
    if (!kept["open"].flag()) role.push(protocolno::SOUL_OPEN_FUN);
    role.keep("souls", kept.set("open", 1));
    role.push(protocolno::SOUL_UPDATE_LIST, Value::table({{"data", totals}}));
}

void tellSouls(Role& role) {
    const Value souls = role.kept("souls");
    role.push(protocolno::SOUL_QUERY_LIST,
              Value::table({{"open", souls["open"].whole()}, {"data", souls["owned"]}}),
              msgno::SOUL_LIST_SUC);
}

/// Of each soul the more, the longer ago he first met its owner, and the fewer the rarer it is.
void collectSoFar(Role& role) {
    constexpr int SoulsOfALevel = 6;
    const game::Tables& tables = role.tables();
    const int level = role.level();
    for (const game::SoulRow& soul : tables.TB_soul) {
        // Only the first map counts. A soul without one, or whose map has no row, is left out.
        const auto* map = soul.map.empty() ? nullptr : tables.TB_gamelevel.find(soul.map.front());
        if (map == nullptr) continue;
        const int since = level - map->needRoleLevel;
        // At level 40, a soul of quality 2 whose map needs level 20 comes to 20 * 6 / 3 = 40. Maps
        // above his level give a negative count and are passed over.
        const int count = since * SoulsOfALevel / (soul.quality + 1);
        if (count > 0) giveSouls(role, {{soul.id, count}});
    }
}

}  // namespace

void giveSouls(Role& role, const std::vector<game::ItemCount>& souls) {
    changeSouls(role, souls, 1);
}

void announceSouls(Role& role, const std::vector<game::ItemCount>& souls) {
    Value counts = Value::table();
    // These are the amounts gained, unlike the totals that changeSouls sends.
    for (const game::ItemCount& soul : souls) counts.set(soul.id, soul.count);
    if (!souls.empty()) role.push(protocolno::SOUL_CREATE_OUT, counts);
}

bool ownsSouls(Role& role, const std::vector<game::ItemCount>& souls, int times) {
    Value left = role.kept("souls")["owned"];
    return std::ranges::all_of(souls, [&](const game::ItemCount& soul) {
        // Subtracts as it goes, so entries for the same soul are counted together: with 5 owned,
        // two entries of 3 leave 2 and then -1, which is a no. Nothing is written back.
        left.set(soul.id, left[soul.id].whole() - std::int64_t{soul.count} * times);
        return left[soul.id].whole() >= 0;
    });
}

// Without ownsSouls beforehand a total could fall below zero.
void spendSouls(Role& role, const std::vector<game::ItemCount>& souls, int times) {
    changeSouls(role, souls, -times);
}

void addSouls(Features& features) {
    features.atLogin(tellSouls);
    features.atOutfit(collectSoFar);
}

}  // namespace practice

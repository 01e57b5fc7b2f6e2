/*
 * Answers questions of guild rank, gifts and growth from fixed titles and the item and guild
 * experience tables.
 */
#include "src/rules/growth/GuildRules.h"

#include "engine/data/Value.h"
#include "src/base/NumberHelpers.h"
#include "src/tables/Tables.h"

namespace game {

std::string titleOfPower(int power) {
    static constexpr std::array Titles = {"会长", "护法", "长老", "成员"};
    // The range check guards the index: 2 reads entry 1, "护法", while 0 or 5 gives an empty text.
    return power >= President && power <= PlainMember ? Titles[power - President] : "";
}

Donation donationOf(const Tables& tables, int itemId) {
    const PropsItemRow* item = tables.TB_propsItem.find(itemId);
    if (item == nullptr) return {};
    // Reads only the first value of an effect; a missing or empty one counts as 0.
    const auto first = [item](const char* effect) -> std::int64_t {
        const auto found = item->effect.find(effect);
        if (found == item->effect.end() || found->second.empty()) return 0;
        return amountOf(engine::Value(found->second.front()));
    };
    return {first("AddGuildMoney"), first("AddDevote"), first("AddGuildExp")};
}

// Adds up the steps: if the rows of levels 1 to 3 hold 0, 100 and 250, level 3 begins at 350.
std::int64_t guildExpAt(const Tables& tables, int level) {
    std::int64_t sum = 0;
    for (const GuildExpRow& row : tables.TB_guildExp) {
        if (row.guildLv <= level) sum += row.guildExp;
    }
    return sum;
}

std::optional<std::int64_t> guildExpToRise(const Tables& tables, int level) {
    const GuildExpRow* next = tables.TB_guildExp.find(level + 1);
    if (next == nullptr) return std::nullopt;
    return next->guildExp;
}

}  // namespace game

/*
 * Checks guild data in three independent passes: the effect of guild items, the times of the
 * contest, and the places of its levels.
 */
#include "src/tables/ContestTimes.h"
#include "src/tables/check/Subjects.h"

namespace game {

void checkGuilds(Content& content) {
    const Tables& tables = content.tables;
    for (const PropsItemRow& item : tables.TB_propsItem) {
        content.expect(item.item_type != "GUILD" || item.effect.contains("AddGuildExp"),
                       "TB_propsItem", item.id, "a guild item needs the effect AddGuildExp");
    }
    for (const GuildbloodRow& row : tables.TB_guildblood) {
        content.expect(ContestTimes::of(row).has_value(), "TB_guildblood", row.id,
                       "needs three rounds, and times like 19:10-19:12 that follow each other");
    }
    // A single levelID is too few: {501} fails, {501, 502} passes.
    for (const auto& level : tables.TB_bloodlevel) {
        content.expect(level.levelID.size() > 1, "TB_bloodlevel", level.id,
                       "needs a place to gather and at least one guardian's");
    }
}

}  // namespace game

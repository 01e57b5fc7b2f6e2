/*
 * Reports guild contest rows from which ContestTimes can make no times, and blood levels whose
 * levelID has too few scenes.
 */
#include "src/tables/ContestTimes.h"
#include "tools/check/Subjects.h"

namespace game {

void checkGuilds(Content& content) {
    const Tables& tables = content.tables;
    for (const GuildbloodRow& row : tables.TB_guildblood) {
        content.expect(ContestTimes::of(row).has_value(), row, "rounds",
                       "three rounds, and times like 19:10-19:12 that follow each other",
                       "they are not so");
    }
    for (const auto& level : tables.TB_bloodlevel) {
        // One entry is not enough, as the gathering place takes it and leaves none for a guardian.
        content.expect(level.levelID.size() > 1, level, "levelID",
                       "a place to gather and at least one guardian's",
                       "there are " + std::to_string(level.levelID.size()));
    }
}

}  // namespace game

/*
 * Runs the check of a package and returns its mistakes as text. The file of each table is
 * proofread first; if that finds nothing, the subjects run one after another and add to one
 * Content, whose mistakes are the result.
 */
#include "src/tables/check/ContentCheck.h"

#include "src/tables/check/Subjects.h"

namespace game {

std::vector<std::string> contentMistakes(const engine::Files& files) {
    Tables tables(files);
    RowLines lines;
    std::vector<std::string> unreadable;
    for (AnyTable* table : tables.all()) {
        const auto mistakes = table->proofread(files.read(table->path()), lines);
        unreadable.insert(unreadable.end(), mistakes.begin(), mistakes.end());
    }
    // Values that couldn't be read would lead the subjects to false conclusions, so these mistakes
    // are returned alone.
    if (!unreadable.empty()) return unreadable;

    Content content(files, tables, lines);
    checkRows(content);
    checkNamedThings(content);
    checkChances(content);
    checkStates(content);
    checkItems(content);
    checkWays(content);
    checkSmithies(content);
    checkSouls(content);
    checkSkills(content);
    checkBlows(content);
    checkCombos(content);
    checkSkillBook(content);
    checkFighters(content);
    checkGrowth(content);
    checkActivities(content);
    checkDrops(content);
    checkGuilds(content);
    checkStory(content);
    checkGuides(content);
    checkPlaces(content);
    return content.mistakes();
}

}  // namespace game

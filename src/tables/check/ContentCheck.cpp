#include "src/tables/check/ContentCheck.h"

#include "src/tables/check/Subjects.h"

namespace game {

std::vector<std::string> contentMistakes(const engine::Files& files) {
    std::vector<std::string> unreadable;
    AllTables written;
    for (AnyTable* table : written.all()) {
        const std::vector<std::string> mistakes = table->read(files.read(table->path()));
        unreadable.insert(unreadable.end(), mistakes.begin(), mistakes.end());
    }
    if (!unreadable.empty()) return unreadable;

    Content content(files);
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
    checkFightKinds(content);
    checkFighters(content);
    checkGrowth(content);
    checkActivities(content);
    checkDrops(content);
    checkGuilds(content);
    checkStory(content);
    checkGuides(content);
    checkPlaces(content);
    checkKinds(content);
    return content.mistakes();
}

}  // namespace game

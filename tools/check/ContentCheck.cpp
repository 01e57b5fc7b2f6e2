#include "tools/check/ContentCheck.h"

#include "tools/check/Subjects.h"

namespace game {
namespace {

/// What is wrong in one group shows again in those behind it, so they wait until it is right.
const std::vector<void (*)(Content&)> Groups[] = {
    {checkRows},
    {checkNamedThings},
    {checkRises},
    {checkChances, checkStates, checkSounds, checkItems, checkShops, checkSmithies, checkSkills,
     checkGrowth, checkActivities, checkDrops, checkGuilds, checkWorldBosses},
    {checkBlows, checkMarks, checkFighters},
    {checkCombos, checkSkillBook, checkCurve},
    {checkScenes, checkDoors, checkChapters},
    {checkJourney},
    {checkPlaces, checkQuests, checkCutScenes, checkGuides},
    {checkWays, checkPromises, checkSouls}};

}  // namespace

std::vector<std::string> contentMistakes(const engine::Files& files) {
    RowLines lines;
    std::vector<std::string> unreadable;
    const Tables tables(files, lines, unreadable);
    if (!unreadable.empty()) return unreadable;

    Content content(files, tables, lines);
    for (const auto& group : Groups) {
        for (const auto& subject : group) subject(content);
        if (!content.mistakes().empty()) break;
    }
    return content.mistakes();
}

}  // namespace game

/*
 * Checks that souls can be collected as their rows promise, and that stories and formulas of the
 * sky book fit the tables they refer to. checkSoulSources compares the grades of each soul and
 * uses isSoulLeftIn to search its dungeons for a monster that leaves it. checkSkyBook works on its
 * own tables and shares nothing with that but Content.
 */
#include <algorithm>
#include <span>

#include "tools/check/Subjects.h"

namespace game {
namespace {

// Follows the dungeon through its scenes, waves and cells to the monsters placed there, and stops
// at the first that has the soul. Scenes and monsters missing from their tables are skipped.
bool isSoulLeftIn(const Tables& tables, int soulId, const GamelevelRow& level) {
    for (const int sceneId : level.levelID) {
        const auto* scene = tables.ScenesGridAndDistributeData.find(sceneId);
        if (scene == nullptr) continue;
        for (const auto& wave : scene->monsterDistribuiteData) {
            for (const auto& [cell, placed] : wave) {
                const MonsterRow* monster = tables.TB_monster.find(placed.id);
                if (monster != nullptr && monster->soulId == soulId) return true;
            }
        }
    }
    return false;
}

void checkSoulSources(Content& content) {
    for (const SoulRow& soul : content.tables.TB_soul) {
        int needed = 0;
        const std::pair<const char*, const SoulGrade*> grades[] = {
            {"activeAttr1", &soul.activeAttr1},
            {"activeAttr2", &soul.activeAttr2},
            {"activeAttr3", &soul.activeAttr3},
            {"activeAttr4", &soul.activeAttr4},
            {"activeAttr5", &soul.activeAttr5}};
        // Only as many grades as the soul has stars are compared, so star has to lie between 0 and
        // 5.
        for (const auto& [field, grade] : std::span(grades).first(soul.star)) {
            content.expect(grade->count > needed, soul, field,
                           "more souls than the " + std::to_string(needed) + " of the grade before",
                           "it takes " + std::to_string(grade->count));
            // Keeps the highest count so far. After 10, 30 and 20 a fourth grade of 25 fails too,
            // since it is measured against 30.
            needed = std::max(needed, grade->count);
        }
        for (const int id : soul.map) {
            const GamelevelRow* level = content.tables.TB_gamelevel.find(id);
            // An id that isn't in TB_gamelevel passes here; only known dungeons are searched.
            content.expect(level == nullptr || isSoulLeftIn(content.tables, soul.id, *level), soul,
                           "map", "dungeons where it is left",
                           "nobody leaves it in " + std::to_string(id));
        }
    }
}

void checkSkyBook(Content& content) {
    constexpr int Materials = 4;
    const Tables& tables = content.tables;
    for (const auto& story : tables.TB_MPenStory) {
        const GamelevelRow* level = tables.TB_gamelevel.find(story.id);
        content.expect(level == nullptr || tables.TB_MPenChapter.has(level->belongChapterId), story,
                       "id", "a dungeon whose chapter is in TB_MPenChapter",
                       "that of this one is not");
    }
    for (const FireMonRow& formula : tables.TB_fireMon) {
        const int type = formula.formulaType;
        // Whether the target is equipment decides which types fit: 1 to 3 if it is, exactly 4 if
        // not.
        const bool fits = tables.TB_equipment.has(formula.formulaTarget)
                              ? type >= 1 && type < Materials
                              : type == Materials;
        content.expect(fits, formula, "formulaType", "1 to 3 for equipment and 4 for other things",
                       "it is " + std::to_string(type));
    }
}

}  // namespace

void checkSouls(Content& content) {
    checkSoulSources(content);
    checkSkyBook(content);
}

}  // namespace game

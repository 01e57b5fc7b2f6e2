/*
 * Compares scenes with the rows that lead to them. visitSceneUses supplies each such row with the
 * type its scenes should have, and checkScenes looks up every scene of the row and checks its
 * type, its monsters and their level. Towns and arrows are checked in loops of their own. Ids
 * without a scene or monster are passed over here without a complaint.
 */
#include <algorithm>

#include "src/tables/Form.h"
#include "tools/check/SceneUses.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

void expectType(Content& content, const SceneRow& scene, int type) {
    // The form of the table holds the words for the type numbers, so the message can name them; a
    // number without a word is shown as it is.
    const std::vector<Word>& words = content.tables.TB_scene.form().find("scene_type")->words;
    const auto nameOf = [&](int number) {
        const auto word = std::ranges::find(words, number, &Word::number);
        return word == words.end() ? std::to_string(number) : std::string(word->text);
    };
    content.expect(scene.scene_type == type, scene, "scene_type", nameOf(type) + ", as it is used",
                   "it is " + nameOf(scene.scene_type));
}

/// Whoever leads a fight there puts the enemies in by himself.
bool bringsOwnEnemies(int type) {
    using Type = SceneRow::Scene_typeIs;
    return type == Type::arena || type == Type::guildFight || type == Type::worldBoss;
}

void expectMonsters(Content& content, const SceneRow& scene) {
    const auto* const ground = content.tables.ScenesGridAndDistributeData.find(scene.id);
    // Monsters that come by time are listed in TB_timing_monster, so a scene found there may have
    // none on its ground.
    if (ground == nullptr || content.tables.TB_timing_monster.has(scene.id)) return;
    const auto isWave = [](const auto& wave) { return !wave.empty(); };
    // One wave with monsters is enough; waves may be empty beside it.
    content.expect(std::ranges::any_of(ground->monsterDistribuiteData, isWave), *ground,
                   "monsterDistribuiteData", "monsters, since it is a fight", "there are none");
}

/// A dungeon says from which level on it can be won.
template <class Place>
void expectTheirLevel(Content& content, const Place& place, const SceneRow& scene) {
    // A place open from level 40 accepts enemies of level 10 to 48, both ends included.
    constexpr int below = 30, above = 8;
    int level = 0;
    // The place types name their level differently, and a member can only be read where the type
    // has it, so each line is compiled just for the types that fit. A type with none of them keeps
    // 0 and is not checked.
    if constexpr (requires { place.needRoleLevel; }) level = place.needRoleLevel;
    if constexpr (requires { place.needLevel; }) level = place.needLevel;
    if constexpr (requires { place.fubenlv; }) level = place.fubenlv;
    if (level == 0) return;
    const auto expectFitting = [&](const auto& row, const char* field, int id) {
        const MonsterRow* monster = content.tables.TB_monster.find(id);
        // Only enemies are measured; monsters of another camp may have any level.
        if (monster == nullptr || monster->camp != MonsterRow::CampIs::enemy) return;
        content.expect(
            monster->mosterLevel >= level - below && monster->mosterLevel <= level + above, row,
            field,
            "monsters of about level " + std::to_string(level) + ", from which on it is open",
            std::to_string(id) + " is of level " + std::to_string(monster->mosterLevel));
    };
    // Both sources are looked at, since a scene can have monsters on its ground and others that
    // come later.
    if (const auto* ground = content.tables.ScenesGridAndDistributeData.find(scene.id)) {
        for (const auto& wave : ground->monsterDistribuiteData) {
            for (const auto& [_, standing] : wave)
                expectFitting(*ground, "monsterDistribuiteData", standing.id);
        }
    }
    if (const auto* later = content.tables.TB_timing_monster.find(scene.id)) {
        for (const PlacedMonster& coming : later->monster)
            expectFitting(*later, "monster", coming.id);
        expectFitting(*later, "boss", later->boss.id);
    }
}

}  // namespace

void checkScenes(Content& content) {
    const Tables& tables = content.tables;
    for (const WorldMapRow& town : tables.TB_worldMap) {
        const SceneRow* const scene = tables.TB_scene.find(town.id);
        if (scene != nullptr) expectType(content, *scene, SceneRow::Scene_typeIs::town);
    }
    for (const SceneRow& scene : tables.TB_scene) {
        const SceneArrow arrow = scene.arrow.value_or(SceneArrow{});
        content.expect(arrow.path.empty() || content.hasFigure(arrow.path, arrow.id), scene,
                       "arrow", "a figure in " + arrow.path, "there is no " + arrow.id);
    }
    visitSceneUses(tables, [&](const auto& place, int type) {
        // A scene is checked anew for each place that leads to it, so it must suit all of them: if
        // two ask for different types, at least one complains.
        for (const int id : place.levelID) {
            const SceneRow* const scene = tables.TB_scene.find(id);
            if (scene == nullptr) continue;
            if constexpr (requires { place.gamecopyID; }) {
                // Only the first scene has to match gamecopyID; the later ones pass by the first
                // half of the condition.
                content.expect(id != place.levelID.front() || place.gamecopyID == id, place,
                               "gamecopyID", std::to_string(id) + ", its first scene",
                               "it is " + std::to_string(place.gamecopyID));
            }
            expectType(content, *scene, type);
            if (!bringsOwnEnemies(type)) expectMonsters(content, *scene);
            expectTheirLevel(content, place, *scene);
        }
    });
}

}  // namespace game

/*
 * Checks that what the tables put into a scene can be reached, seen and beaten there. Places goes
 * through the grids first and compares each with its map file and with the doors, monsters and
 * barriers on it; then it goes through the dungeons, timed monsters, scenes, persons and events
 * that refer to such grids. Whether a spot can be walked to is answered by a Reach, built from the
 * grid's row. Checks that find no grid mostly return early, as there is no ground to measure.
 * checkBarrages stands apart and only takes the ids of its rows to pieces.
 */
#include <algorithm>
#include <set>

#include "engine/base/Errors.h"
#include "src/base/TableText.h"
#include "tools/check/Reach.h"
#include "tools/check/Subjects.h"

namespace game {
namespace {

/// The layer that people stand on.
constexpr int groundLayer = 2;

/// How far a map goes on beyond either end of its ground. With less, the camera stops too early and
/// a hero at the end stands behind the stick or the buttons; with more, what bars his way is out of
/// sight, and he is stopped in an open field.
constexpr float leastBeyond = 420;
constexpr float mostBeyond = 900;
/// And in front of it, to keep his feet above the skills, or above a town's menu.
constexpr float leastBefore = 90;
constexpr float leastBeforeInTown = 205;

bool hasTiles(const ScenesGridAndDistributeDataRow& row) {
    return row.gridWidth > 0 && row.gridHeight > 0;
}

class Places {
public:
    explicit Places(Content& content) : mContent(content) {}

    void check() {
        for (const ScenesGridAndDistributeDataRow& row :
             mContent.tables.ScenesGridAndDistributeData) {
            mContent.expect(hasTiles(row), row, "gridWidth", "tiles with a width and a height",
                            "they are " + std::to_string(row.gridWidth) + " by " +
                                std::to_string(row.gridHeight));
            // One Reach serves both checks of this row. The checks further down start from other
            // tables and build their own.
            const Reach ground(row, mContent.tables);
            map(row, ground.ground());
            standing(row, ground);
        }
        for (const GamelevelRow& dungeon : mContent.tables.TB_gamelevel) wayBack(dungeon);
        for (const TimingMonsterRow& row : mContent.tables.TB_timing_monster) comingLater(row);
        for (const SceneRow& scene : mContent.tables.TB_scene) enoughToBeat(scene);
        for (const NpcRow& person : mContent.tables.TB_npc) {
            asHeStands(person);
            atHome(person);
        }
        for (const WorldEventRow& event : mContent.tables.TB_worldEvent) somebodyToReach(event);
    }

private:
    void map(const ScenesGridAndDistributeDataRow& row, const engine::Rect& ground) {
        const std::string path = "res/json/map/map_" + std::to_string(row.mapId) + ".table";
        engine::Value layout;
        try {
            // Reading and parsing fail alike with an engine::Error. It becomes a complaint about
            // this row, and the check goes on with the next one, since all that follows here needs
            // the layout.
            layout = convertStringToTable(mContent.files.read(path));
        } catch (const engine::Error& error) {
            mContent.expect(false, row, "mapId", "a map that can be read",
                            path + " cannot: " + error.what());
            return;
        }
        room(row, ground, layout);
        bool hasGround = false;
        for (const auto& [_, layer] : layout["layers"].entries()) {
            // Once true it stays true, yet the loop goes on, because the pictures of the remaining
            // layers have to be looked for as well.
            hasGround = hasGround || layer["mapScene"].whole() == groundLayer;
            for (const auto& [_, element] : layer["elements"].entries()) {
                const std::string image = element["image"].text();
                mContent.expect(mContent.files.exists(image), row, "mapId",
                                "a map whose pictures are there", path + " shows " + image);
            }
        }
        mContent.expect(hasGround, row, "mapId", "a map with a layer to stand on, mapScene 2",
                        path + " has none");
    }

    /// Wherever feet may stand, the camera can show the whole figure clear of the controls.
    void room(const ScenesGridAndDistributeDataRow& row, const engine::Rect& ground,
              const engine::Value& layout) {
        const engine::Value& begin = layout["beginPoint"];
        // With a ground from 500 to 2500 on a map from 0 to 3200, 500 is left over on the left and
        // 700 on the right, and both are within the limits.
        const double left = ground.x - begin["x"].number();
        const double right = layout["endPoint"]["x"].number() - ground.x - ground.width;
        for (const double beyond : {left, right}) {
            // Both limits are themselves allowed. The message gives both sides, whichever of them
            // is wrong.
            mContent.expect(beyond >= leastBeyond && beyond <= mostBeyond, row, "mapId",
                            "a map that goes on for 420 to 900 points beyond where one can walk",
                            "it does for " + engine::numberText(left) + " to the left and " +
                                engine::numberText(right) +
                                " to the right; its length stands in art/places");
        }
        const SceneRow* const scene = mContent.tables.TB_scene.find(row.id);
        // A grid without a row in TB_scene counts as no town, so the smaller limit holds for it. A
        // ground that ends 120 above the edge is enough there, but not in a town.
        const bool isTown = scene != nullptr && scene->scene_type == SceneRow::Scene_typeIs::town;
        const double before = ground.y - begin["y"].number();
        mContent.expect(before >= (isTown ? leastBeforeInTown : leastBefore), row, "mapId",
                        isTown ? "a map that its place calls a town, with room for the menu"
                               : "a map with room for the skills in front of the ground",
                        "the ground ends " + engine::numberText(before) + " points above its edge");
    }

    // Doors and monsters need tiles that heroes can walk to. For barriers it is enough that the
    // ground touches their tile, as nobody has to stand in them.
    void standing(const ScenesGridAndDistributeDataRow& row, const Reach& ground) {
        const auto expect = [&](bool holds, const GridCell& cell, const char* field,
                                const std::string& what) {
            mContent.expect(holds, row, field, what + " where heroes can walk to",
                            "they cannot reach " + cell.text());
        };
        for (const DoorPlace& door : row.doorDistributeData) {
            // Only the first tile out of reach is named, so a door with several of them gets one
            // complaint for its tiles.
            const auto outside = std::ranges::find_if_not(
                door.grids, [&](const GridCell& cell) { return ground.holds(cell); });
            if (outside != door.grids.end()) {
                expect(false, *outside, "doorDistributeData", "doors");
            } else if (ground.holds(door.pos)) {  // In the wall behind, nobody stands in it.
                // Asked only when all tiles of the door can be reached, and pos is turned into its
                // tile first, because grids lists tiles and not points.
                const GridCell light = ground.tileAt(door.pos);
                mContent.expect(
                    std::ranges::count(door.grids, light) > 0, row, "doorDistributeData",
                    light.text() + " among a door's tiles, since its light stands there",
                    std::to_string(door.id) + " has others");
            }
            const DoorRow* const kind = mContent.tables.TB_door.find(door.id);
            // A door that isn't in TB_door counts as one that doesn't lead away, so it has to
            // reach the edge as well.
            const bool leadsAway = kind && kind->doorType == DoorRow::DoorTypeIs::scene;
            const auto isAtEdge = [&](const GridCell& cell) { return ground.isAtEdge(cell); };
            // One tile at the edge is enough. A door without any tiles fails here unless it leads
            // away, since any_of finds nothing in an empty list.
            mContent.expect(leadsAway || std::ranges::any_of(door.grids, isAtEdge), row,
                            "doorDistributeData", "town doors that reach to the edge of the ground",
                            "who stands behind " + std::to_string(door.id) +
                                " would open it again on his way back");
        }
        for (const auto& wave : row.monsterDistribuiteData) {
            for (const auto& [cell, _] : wave)
                expect(ground.holds(cell), cell, "monsterDistribuiteData", "monsters");
        }
        for (const auto& [cell, _] : row.barrierDistributeData)
            expect(ground.touches(cell), cell, "barrierDistributeData", "barriers");
    }

    /// Whoever has won comes out in a town, where he can go on.
    void wayBack(const GamelevelRow& dungeon) {
        const auto* const town =
            mContent.tables.ScenesGridAndDistributeData.find(dungeon.clearBackCity);
        const WorldMapRow* const back = mContent.tables.TB_worldMap.find(dungeon.clearBackCity);
        // An activeLevel of 0 or less never counts as open. For a dungeon from level 25 on, a town
        // with 20 is open and one with 30 is not; the dungeon's own town passes in either case.
        const bool isOpen =
            back != nullptr && back->activeLevel > 0 && back->activeLevel <= dungeon.needRoleLevel;
        mContent.expect(isOpen || dungeon.clearBackCity == dungeon.belongCityId, dungeon,
                        "clearBackCity", "its own town or one that is open by then",
                        std::to_string(dungeon.clearBackCity) + " is neither");
        const engine::Point& spot = dungeon.clearBackPosition;
        // A default Point means that no spot was given. Without a grid for the town there is no
        // ground to look for the spot on.
        if (town == nullptr || spot == engine::Point()) return;
        mContent.expect(Reach(*town, mContent.tables).holds(spot), dungeon, "clearBackPosition",
                        "a place where one can walk to", "nobody can");
    }

    void comingLater(const TimingMonsterRow& row) {
        const auto* const scene = mContent.tables.ScenesGridAndDistributeData.find(row.id);
        // The id is that of a scene. Without a grid for it there is nothing to compare the tiles
        // with.
        if (scene == nullptr) return;
        const Reach ground(*scene, mContent.tables);
        for (const PlacedMonster& monster : row.monster) {
            mContent.expect(ground.holds(monster.grid), row, "monster",
                            "monsters where heroes can walk to",
                            "they cannot reach " + monster.grid.text());
        }
    }

    void enoughToBeat(const SceneRow& scene) {
        const auto* const row = mContent.tables.ScenesGridAndDistributeData.find(scene.id);
        if (row == nullptr) return;
        // It holds an id as often as such a monster comes, for the count as well as for destroy_id
        // below.
        std::multiset<int> enemies;
        const auto come = [&](int id) {
            const MonsterRow* const monster = mContent.tables.TB_monster.find(id);
            // A monster that has no row counts as an enemy. Those of another camp are left out, as
            // they don't add to what can be beaten.
            if (monster == nullptr || monster->camp == MonsterRow::CampIs::enemy)
                enemies.insert(id);
        };
        std::ptrdiff_t beforeLastWave = 0;
        for (const auto& wave : row->monsterDistribuiteData) {
            const std::ptrdiff_t before = std::ssize(enemies);
            for (const auto& [_, place] : wave) come(place.id);
            // A wave without enemies changes nothing here. With waves of 3 enemies, 4 enemies and
            // friends alone, this ends as 3: so many come before the last wave that has to be
            // fought.
            if (std::ssize(enemies) > before) beforeLastWave = before;
        }
        // Those that come by the clock are added after beforeLastWave is settled, so they raise
        // the most that kill_count may be, but not the least.
        if (const auto* const later = mContent.tables.TB_timing_monster.find(scene.id)) {
            // The whole list comes again with each wave: 5 monsters and a timing_monster_count of
            // 3 add 15.
            for (int wave = 0; wave < later->timing_monster_count; ++wave) {
                for (const PlacedMonster& place : later->monster) come(place.id);
            }
            if (later->boss.id != 0) come(later->boss.id);
        }
        const SceneEnd& end = scene.ectype_over;
        // The cast makes a negative kill_count a huge number, so it fails here too.
        mContent.expect(
            static_cast<std::size_t>(end.kill_count) <= enemies.size(), scene, "ectype_over",
            "a kill_count of at most " + std::to_string(enemies.size()) + ", as many as come",
            "it is " + std::to_string(end.kill_count));
        // Events and the clock may bring more than have to fall, and some fights end with others.
        const bool endsByCount = end.kill_count > 0 && end.destroy_id.empty() &&
                                 scene.scene_type != SceneRow::Scene_typeIs::event &&
                                 !mContent.tables.TB_timing_monster.has(scene.id);
        // If 3 come before the last wave and the fight ends with the third kill, that wave is
        // never seen. So kill_count has to be 4 or more.
        mContent.expect(!endsByCount || end.kill_count > beforeLastWave, scene, "ectype_over",
                        "a kill_count of at least " + std::to_string(beforeLastWave + 1) +
                            ", or the last wave never comes",
                        "it is " + std::to_string(end.kill_count));
        for (const int id : end.destroy_id) {
            const auto wanted = enemies.find(id);
            mContent.expect(wanted != enemies.end(), scene, "ectype_over",
                            "a destroy_id for monsters that come",
                            "it names " + std::to_string(id) + " more often than it comes");
            // Erasing by iterator takes away one monster; erasing by id would take all of its
            // kind. So an id that destroy_id names twice has to come twice. This has to stay
            // behind the checks that use the size.
            if (wanted != enemies.end()) enemies.erase(wanted);
        }
    }

    /// Whom an event sends the hero to has to stand where it ends.
    void somebodyToReach(const WorldEventRow& event) {
        using Condition = WorldEventRow::ConditionTypeIs;
        mContent.expect(event.conditionType != Condition::holdOut || event.timeLimit > 0, event,
                        "timeLimit", "seconds to hold out for", "there are none");
        if (event.conditionType != Condition::reach) return;
        // TB_npc has text for its keys, so the number is written out first. An empty conditionData
        // is told below as nobody.
        const NpcRow* const person =
            event.conditionData.empty()
                ? nullptr
                : mContent.tables.TB_npc.find(std::to_string(event.conditionData.front()));
        // levelID has to be known not to be empty before back() is called, hence the order of
        // these conditions.
        mContent.expect(person != nullptr && !event.levelID.empty() &&
                            person->sceneId == std::to_string(event.levelID.back()),
                        event, "conditionData", "somebody who stands on its last map",
                        person == nullptr ? "there is nobody" : person->npcId + " does not");
    }

    /// Only somebody whose figure can lie dead does.
    void asHeStands(const NpcRow& person) {
        const ArmatureRow* const figure = mContent.tables.TB_armature.find(person.armature);
        for (const RoleStateRow& state : mContent.tables.TB_role_state) {
            // A person whose armature has no row is passed over here, as there is no figure whose
            // movements could be looked up.
            if (figure == nullptr || state.state != person.defaultState) continue;
            mContent.expect(mContent.movement(figure->armature, state.action) != nullptr, person,
                            "defaultState", "a state that " + person.armature + " can show",
                            "it has no movement " + state.action);
        }
    }

    void atHome(const NpcRow& person) {
        // An empty sceneId means that he stands in no scene, so there is no spot to check.
        if (person.sceneId.empty()) return;
        const auto* const row = mContent.tables.ScenesGridAndDistributeData.find(
            static_cast<int>(engine::Key(person.sceneId).whole()));
        mContent.expect(row != nullptr, person, "sceneId", "a row of ScenesGridAndDistributeData",
                        "there is no " + person.sceneId);
        // A missing row passes here because the line before has told of it. The test also keeps
        // the null pointer from being followed.
        mContent.expect(row == nullptr || Reach(*row, mContent.tables).holds(person.position),
                        person, "position", "a place where one can walk to", "nobody can");
        for (const NpcRow& other : mContent.tables.TB_npc) {
            // Only those before him in the table are compared, so two on one spot are told once,
            // at the later one. It works by address, as both loops walk the rows of the same
            // table.
            if (&other == &person) break;
            mContent.expect(other.sceneId != person.sceneId || other.position != person.position,
                            person, "position", "a place beside others",
                            other.npcId + " stands there");
        }
    }

    Content& mContent;
};

void checkBarrages(Content& content) {
    // An id of nine digits has one for the wave, one of ten has two: 100010013 is wave 3 of scene
    // 10001001, and 1000100112 is wave 12 of it.
    for (const BarrageRow& row : content.tables.TB_barrage) {
        // The wave stands behind the eight digits of its scene.
        const int tens = row.id < 1'000'000'000 ? 10 : 100;
        const auto* ground = content.tables.ScenesGridAndDistributeData.find(row.id / tens);
        content.expect(ground != nullptr, row, "id", "a scene and the number of its wave",
                       "there is no scene " + std::to_string(row.id / tens));
        const std::size_t waves = ground ? ground->monsterDistribuiteData.size() : 0;
        // Without a grid the number of waves is unknown, and the complaint above is enough.
        content.expect(!ground || static_cast<std::size_t>(row.id % tens) <= waves, row, "id",
                       "one of " + std::to_string(waves) + " waves of the scene",
                       "it is " + std::to_string(row.id % tens));
    }
}

}  // namespace

void checkPlaces(Content& content) {
    checkBarrages(content);
    Places(content).check();
}

}  // namespace game

/*
 * Complains of scenes whose ground, map file, doors, monsters, people and events do not fit
 * together. checkPlaces() makes a short-lived Places, whose check() first goes over the ground
 * rows, handing one Reach to both map() and standing(), and then over scenes, people and events.
 * Complaints pass through expect(), which puts mWhere in front, so a step has to set mWhere before
 * it expects anything. expect() itself never stops a check; a step that cannot go on has to return
 * by itself.
 */
#include <set>

#include "engine/base/Errors.h"
#include "src/base/TableText.h"
#include "src/tables/check/Reach.h"
#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// The layer that people stand on.
constexpr int groundLayer = 2;

bool hasTiles(const ScenesGridAndDistributeDataRow& row) {
    return row.gridWidth > 0 && row.gridHeight > 0;
}

class Places {
public:
    explicit Places(Content& content) : mContent(content) {}

    void check() {
        for (const ScenesGridAndDistributeDataRow& row :
             mContent.tables.ScenesGridAndDistributeData) {
            // map() and standing() complain under this name too, so it has to be set before either
            // is called.
            mWhere = "ScenesGridAndDistributeData, row " + std::to_string(row.id) + ": ";
            expect(hasTiles(row), "gridWidth and gridHeight have to be above 0");
            const Reach ground(row, mContent.tables);
            map(row.mapId, ground);
            standing(row, ground);
        }
        for (const SceneRow& scene : mContent.tables.TB_scene) enoughToBeat(scene);
        for (const NpcRow& person : mContent.tables.TB_npc) atHome(person);
        for (const WorldEventRow& event : mContent.tables.TB_worldEvent) somebodyToReach(event);
    }

private:
    void expect(bool holds, const std::string& what) {
        if (!holds) mContent.complain(mWhere + what);
    }

    void map(int id, const Reach& ground) {
        const std::string path = "res/json/map/map_" + std::to_string(id) + ".table";
        engine::Value layout;
        // An engine::Error from reading or from converting ends in a single complaint, and nothing
        // more of this map is looked at.
        try {
            layout = convertStringToTable(mContent.files.read(path));
        } catch (const engine::Error& error) {
            expect(false, path + " cannot be read: " + error.what());
            return;
        }
        expect(ground.width() <= layout["endPoint"]["x"].number(),
               path + " is narrower than the ground");
        bool hasGround = false;
        for (const auto& [_, layer] : layout["layers"].entries()) {
            // Once true it stays true, so one layer with the right mapScene is enough. The
            // pictures of the other layers are looked at nonetheless.
            hasGround = hasGround || layer["mapScene"].whole() == groundLayer;
            for (const auto& [_, element] : layer["elements"].entries()) {
                const std::string image = element["image"].text();
                expect(mContent.files.exists(image),
                       path + " shows " + image + ", which is not there");
            }
        }
        expect(hasGround, path + " has no layer with mapScene 2 to stand on");
    }

    void standing(const ScenesGridAndDistributeDataRow& row, const Reach& ground) {
        const auto within = [&](const GridCell& cell, const char* what) {
            expect(ground.holds(cell),
                   std::string(what) + " at " + cell.text() + " cannot be reached");
        };
        for (const DoorPlace& door : row.doorDistributeData) {
            for (const GridCell& cell : door.grids) within(cell, "a door");
        }
        for (const auto& wave : row.monsterDistribuiteData) {
            for (const auto& [cell, _] : wave) within(cell, "a monster");
        }
        // Doors and monsters need a cell that the ground holds; for a barrier it is enough that
        // the ground touches its cell.
        for (const auto& [cell, _] : row.barrierDistributeData) {
            expect(ground.touches(cell), "a barrier at " + cell.text() + " cannot be reached");
        }
    }

    void enoughToBeat(const SceneRow& scene) {
        const auto* const row = mContent.tables.ScenesGridAndDistributeData.find(scene.id);
        // A scene without a row of its own id in the grid table has no places to count and is
        // passed over.
        if (row == nullptr) return;
        // One entry for each place, not for each kind: three places with the same id count as
        // three towards kill_count.
        std::multiset<int> enemies;
        for (const auto& wave : row->monsterDistribuiteData) {
            for (const auto& [_, place] : wave) {
                const MonsterRow* const monster = mContent.tables.TB_monster.find(place.id);
                // An id that TB_monster does not have counts as an enemy, so it does not lower the
                // number here.
                if (monster == nullptr || monster->camp == MonsterRow::CampIs::enemy)
                    enemies.insert(place.id);
            }
        }
        mWhere = "TB_scene, row " + std::to_string(scene.id) + ": ";
        const SceneEnd& end = scene.ectype_over;
        expect(static_cast<std::size_t>(end.kill_count) <= enemies.size(),
               "kill_count is " + std::to_string(end.kill_count) + ", but only " +
                   std::to_string(enemies.size()) + " monsters come");
        for (const int id : end.destroy_id) {
            // Each id uses up one enemy. With enemies 5, 5 and 7 and a destroy_id of 5, 5, 5, the
            // third 5 finds nothing and is told. Erasing by iterator takes away one entry; erasing
            // by value would take both fives at once.
            const auto wanted = enemies.find(id);
            expect(wanted != enemies.end(),
                   "destroy_id names " + std::to_string(id) + " more often than it comes");
            if (wanted != enemies.end()) enemies.erase(wanted);
        }
    }

    /// Whom an event sends the hero to has to stand where it ends.
    void somebodyToReach(const WorldEventRow& event) {
        if (event.conditionType != WorldEventRow::ConditionTypeIs::reach) return;
        const NpcRow* const person =
            event.conditionData.empty()
                ? nullptr
                : mContent.tables.TB_npc.find(std::to_string(event.conditionData.front()));
        mWhere = "TB_worldEvent, row " + std::to_string(event.id) + ": ";
        // The tests before the comparison guard it: without a person or with an empty levelID the
        // expectation fails before either is used.
        expect(person != nullptr && !event.levelID.empty() &&
                   person->sceneId == std::to_string(event.levelID.back()),
               "whom conditionData names does not stand on its last map");
    }

    void atHome(const NpcRow& person) {
        // People without a scene are not placed anywhere, so there is nothing to check.
        if (person.sceneId.empty()) return;
        const auto* const row = mContent.tables.ScenesGridAndDistributeData.find(
            static_cast<int>(engine::Key(person.sceneId).whole()));
        mWhere = "TB_npc, row " + person.npcId + ": ";
        // sceneId is text while the grid rows have whole numbers as keys, hence the conversion
        // above. Reach is built only once the row is known to be there.
        expect(row != nullptr && Reach(*row, mContent.tables).holds(person.position),
               "stands where nobody can walk");
    }

    Content& mContent;
    std::string mWhere;
};

}  // namespace

void checkPlaces(Content& content) {
    Places(content).check();
}

}  // namespace game

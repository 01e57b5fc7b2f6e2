/*
 * Copies the rows that one scene needs into maps and then clears the large tables they came from.
 * `load` reads a table's file when the table is empty, so a call after a clear reads it anew.
 * Lookups go to the copies, except that `monster` asks the full table while nothing is trimmed.
 */
#include "src/tables/OptimizeTBData.h"

#include "engine/base/Log.h"
#include "engine/file/Files.h"

namespace game {
namespace {

template <class Row>
const Row* in(const std::map<int, Row>& kept, int id) {
    const auto found = kept.find(id);
    return found == kept.end() ? nullptr : &found->second;
}

}  // namespace

void OptimizeTBData::sceneData(int sceneId) {
    auto& table = mTables.ScenesGridAndDistributeData;
    load(table);
    currentScenesGridAndDistributeData.clear();
    if (const auto* scene = table.find(sceneId))
        currentScenesGridAndDistributeData.emplace(sceneId, *scene);
    table.clear();
}

void OptimizeTBData::monsterData(const std::vector<int>& monsterIds, bool isTrimmed) {
    load(mTables.TB_monster);
    // Pointers that `monster` gave out into the old copies end here.
    currentMonsterData.clear();
    mIsTrimmed = isTrimmed;
    if (!isTrimmed) return;
    for (const int id : monsterIds) {
        const MonsterRow* const monster = mTables.TB_monster.find(id);
        if (monster == nullptr) continue;
        engine::log::debug("add monster " + std::to_string(id));
        keep(id);
        if (monster->alwaysCallMoster) keep(monster->alwaysCallMoster->monster);
        for (const CallAtDeath& call : monster->deadCallMoster) keep(call.monster);
        for (const CallBySkill& call : monster->skillCallMoster) {
            for (const CalledMonster& called : call.monsters) keep(called.monster);
        }
    }
    // Comes last because `keep` looks its rows up in this table.
    mTables.TB_monster.clear();
}

const ScenesGridAndDistributeDataRow* OptimizeTBData::scene(int id) const {
    return in(currentScenesGridAndDistributeData, id);
}

const MonsterRow* OptimizeTBData::monster(int id) const {
    return mIsTrimmed ? in(currentMonsterData, id) : mTables.TB_monster.find(id);
}

void OptimizeTBData::load(AnyTable& table) {
    if (table.size() == 0) table.read(mFiles.read(table.path()));
}

void OptimizeTBData::keep(int monsterId) {
    // Ids without a row are skipped, and a monster called by several others is kept once, as
    // `emplace` leaves an existing entry alone.
    if (const MonsterRow* monster = mTables.TB_monster.find(monsterId))
        currentMonsterData.emplace(monsterId, *monster);
}

}  // namespace game

#pragma once

#include <functional>
#include <map>
#include <vector>

#include "src/tables/Tables.h"

namespace game {

/// For machines with little memory: keeps copies of the few rows that one scene needs and lets the
/// largest tables go. Nothing in the game uses it; whoever does has to look rows up here
/// afterwards, because rows of a table that was let go are gone.
class OptimizeTBData {
public:
    OptimizeTBData(Tables& tables, const engine::Files& files) : mTables(tables), mFiles(files) {}

    /// Keeps the ground of one scene, in place of the one kept before.
    void sceneData(int sceneId);
    /// Keeps these monsters and those they call themselves, though not whom the called ones call.
    /// Without `isTrimmed` the whole table stays in use.
    void monsterData(const std::vector<int>& monsterIds, bool isTrimmed);

    const ScenesGridAndDistributeDataRow* scene(int id) const;
    const MonsterRow* monster(int id) const;

private:
    void load(AnyTable& table);
    void keep(int monsterId);

    Tables& mTables;
    const engine::Files& mFiles;
    std::map<int, ScenesGridAndDistributeDataRow> currentScenesGridAndDistributeData;
    std::map<int, MonsterRow> currentMonsterData;
    bool mIsTrimmed = false;
};

}  // namespace game

/*
 * Collects the tiles of each trap that the map's grid data lists, then compares the hero's tile
 * with them and reports changes only. Each area remembers whether it held him at the last check.
 */
#include "src/world/scene/TileAreas.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "src/base/NotifyMgr.h"
#include "src/tables/Tables.h"
#include "src/world/entity/FightEvents.h"

namespace game {

using namespace engine;

TileAreas::TileAreas(const ScenesGridAndDistributeDataRow& ground) {
    for (const BarrierRow& barrier : the<Tables>().TB_barrier) {
        if (barrier.logicType != BarrierRow::LogicTypeIs::trap) continue;
        log::debug("注册" + std::to_string(barrier.id));
        const auto listed = ground.gridEventData.find(std::to_string(barrier.id));
        if (listed == ground.gridEventData.end()) continue;
        mAreas[barrier.id].tiles.insert(listed->second.begin(), listed->second.end());
    }
}

// Steps within an area push nothing. Areas are judged separately in order of id: from trap 7
// straight into trap 3, the entering of 3 is told before the leaving of 7. A hero who starts
// inside counts as entering at the first check.
void TileAreas::checkNormalEvent(Tile tile) {
    for (auto& [id, area] : mAreas) {
        const bool holdsHero = area.tiles.contains(tile);
        if (std::exchange(area.holdsHero, holdsHero) == holdsHero) continue;
        the<NotifyMgr>().push(holdsHero ? fight::TrapEntered : fight::TrapLeft, std::to_string(id));
    }
}

}  // namespace game

/*
 * Holds the set of towns open for travel, replaced as a whole by each push that carries a table.
 */
#include "src/state/copies/CacheWorldMap.h"

#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

void CacheWorldMap::registerMsg() {
    engine::the<GnetMgr>().reg(protocolno::WORLD_MAP_UPDATE,
                               engine::callback<&CacheWorldMap::recWorldMapTowns>(this));
}

void CacheWorldMap::recWorldMapTowns(const engine::Value& message) {
    if (!message["p"].isTable()) return printErrorCode(whole(message["r"]));
    // Emptied first, so a town missing from the new list closes; a message without a table has
    // already returned and keeps the old set.
    openTownList.clear();
    for (const auto& [place, town] : message["p"].entries()) openTownList.insert(whole(town));
}

}  // namespace game

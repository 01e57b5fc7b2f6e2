#pragma once

#include <set>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// The towns that the role may travel to. The server tells them unasked.
class CacheWorldMap : public engine::Owner {
public:
    void registerMsg();
    bool isTownOpen(int townId) const { return openTownList.contains(townId); }

private:
    void recWorldMapTowns(const engine::Value& message);

    std::set<int> openTownList;
};

}  // namespace game

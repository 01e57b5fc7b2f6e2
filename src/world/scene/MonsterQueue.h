#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "src/world/scene/SceneRecords.h"

namespace game {

class MapScene;

/// The monsters that the server has sent and that are not on the ground yet. They are taken one at
/// a time, and not while a cut-scene or the guide holds them; those that walk in do so a second
/// apart. Somebody else may hurt or kill one meanwhile, which it learns as it comes.
class MonsterQueue {
public:
    explicit MonsterQueue(MapScene& map) : mMap(map) {}

    /// Several calls with the same tag make one wave. Whoever has been told before is on the map,
    /// on his way or dead, and does not come again.
    void addWave(int tag, const std::vector<Monster::Record>& monsters);
    /// For one that is on its way.
    void keepHp(const HpRecord& hp);

    void loadOne();
    /// False while a cut-scene or the guide holds them.
    static bool isLoadMonster();

private:
    struct Waiting {
        Monster::Record record;
        int waveTag = 0;
    };

    void addMonster(const Monster::Record& record);
    void addMonstersCallback(int waveTag) const;

    MapScene& mMap;
    std::deque<Waiting> mWaiting;
    /// How many have walked in since the last wave was complete.
    int mStagger = 0;
    /// All that are on their way, with the last word on their hit points.
    std::map<std::int64_t, std::optional<HpRecord>> mExpected;
    std::set<std::int64_t> mTold;
};

}  // namespace game

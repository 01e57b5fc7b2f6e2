#pragma once

#include <list>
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

    /// Several calls with the same tag make one wave. An id may come again, in the next wave or
    /// with a boss who returns, and whoever bears it then takes the place of the one before.
    void addWave(int tag, const std::vector<Monster::Record>& monsters);
    /// For one that is on its way; false when none of that id is.
    bool updateHp(const HpRecord& hp);

    void loadOne();
    /// False while a cut-scene or the guide holds them.
    static bool isLoadMonster();

private:
    struct Coming {
        Monster::Record record;
        int waveTag = 0;
    };

    void walkIn();
    /// For one who walks in; nothing when none of that id does.
    void enter(std::int64_t id);
    void addMonstersCallback(int waveTag) const;

    MapScene& mMap;
    std::list<Coming> mWaiting;
    std::list<Coming> mWalkingIn;
    /// How many have walked in since the last wave was complete.
    int mStagger = 0;
};

}  // namespace game

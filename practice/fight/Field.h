#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "practice/role/Role.h"
#include "src/tables/Tables.h"

namespace practice {

/// A monster, or a barrier that can be broken.
struct Target {
    std::int64_t id = 0;
    /// One of the two.
    const game::MonsterRow* monster = nullptr;
    const game::BarrierRow* barrier = nullptr;
    game::GridCell tile{};
    int direction = 0;
    double maxHp = 0;
    double hp = 0;

    bool isAlive() const { return hp > 0; }
    /// A monster that is not on the players' side.
    bool isFoe() const;
    bool isBoss() const;
    /// As the client is told of it when it appears.
    Value record() const;
};

/// What stands on one map of a fight and what is still to come there. It keeps the books and tells
/// nobody.
class Field {
public:
    using Wave = std::vector<game::PlacedMonster>;

    /// With the barriers of that map, and no monster yet. Ids are counted on from `lastId`.
    Field(Server& server, int map, std::int64_t lastId);

    /// The waves that the map's rows lay out: those that follow each other, and those that come by
    /// the clock.
    static std::vector<Wave> wavesOf(const game::Tables& tables, int map);
    static std::vector<Wave> timedWavesOf(const game::Tables& tables, int map);

    /// Puts the monsters down and gives their records.
    Value add(const Wave& wave);
    /// Nothing for an id that was never given here, and for the dead.
    Target* findAlive(std::int64_t id);
    std::vector<Target*> alive();
    bool hasFoes() const;
    /// Whether the scene's row asks for certain kills, and these are done.
    bool isGoalMet() const;
    std::int64_t lastId() const { return mLastId; }

private:
    /// It may be that of one who is dead, where the server's manner has it so.
    std::int64_t nextId();

    Server* mServer;
    int mMap;
    std::int64_t mLastId;
    /// The dead too, for kills are counted. They stay in their places.
    std::deque<Target> mTargets;
};

}  // namespace practice

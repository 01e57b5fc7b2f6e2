#pragma once

#include <list>
#include <vector>

#include "practice/teams/Room.h"

namespace practice {

/// All rooms there are. Residents see to it that each dungeon has one with a free seat. There is
/// one: `server.shared<Hall>()`.
class Hall {
public:
    explicit Hall(Server& server) : mServer(server) {}

    /// The oldest first.
    std::list<Room>& rooms();
    /// Players' rooms before those of residents, the highest dungeon first.
    std::vector<Room*> ranked();
    /// Whether the role's story has led it to teams yet.
    static bool isOpenTo(Role& role);
    /// The first of the ranked rooms in which the role could sit down at once, if any. None for
    /// whoever sits already.
    Room* bestFor(Role& role);
    /// Where that role or resident sits, if anywhere.
    Room* roomOf(std::int64_t id);

    /// Residents of that level who sit nowhere, in an order drawn by chance.
    std::vector<std::int64_t> idlers(int level);

    Room& open(const game::TeamdataRow& copy, int level, std::int64_t captain);

private:
    /// False when nobody is free.
    bool openForResidents(const game::TeamdataRow& copy);

    Server& mServer;
    std::list<Room> mRooms;
    int mLastNumber = 100;
};

}  // namespace practice

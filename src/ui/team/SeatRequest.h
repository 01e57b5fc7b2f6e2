#pragma once

#include <functional>

#include "src/net/Requests.h"
#include "src/state/challenges/TeamMgr.h"

namespace game {

/// Asks for a seat in a room, one at a time. A screen that leaves withdraws what it has asked for,
/// and a request that waits too long is withdrawn by itself: the server would keep a seat for a
/// player who sees no room, and the captain's start would take him along.
class SeatRequest {
public:
    void send(int number, const engine::Value& payload, std::function<void(TeamRoomData)> seated);
    void withdraw();

private:
    /// The seat that an unanswered request may bring. Nobody hears the answer.
    void giveBack();

    Requests mRequests;
};

}  // namespace game

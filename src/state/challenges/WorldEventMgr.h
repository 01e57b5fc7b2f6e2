#pragma once

#include <deque>
#include <string>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "src/net/Requests.h"

namespace game {

/// Somebody has found an item in a world event.
struct Rumour {
    std::string name;
    int eventId = 0;
    int itemId = 0;
};

/// Starts world events, and listens for rumours of them all the time, so that their screen has some
/// to tell when it opens.
class WorldEventMgr : public engine::Owner {
public:
    /// The event that follows each rumour.
    static constexpr const char* RUMOUR = "onWorldEventRumour";
    static constexpr std::size_t BROADCAST_MAX_NUM = 3;

    void registerMsg();
    void cleanData() { broadcastData.clear(); }

    void sendStartEvent(int eventId);
    /// The latest few, the oldest first.
    const std::deque<Rumour>& getBroadCastData() const { return broadcastData; }

private:
    void recvEventBroadCast(const engine::Value& message);
    /// The screen asks for its list whenever it opens.
    void recvUpdateWorldEvent(const engine::Value&) {}

    std::deque<Rumour> broadcastData;
    Requests mRequests;
};

}  // namespace game

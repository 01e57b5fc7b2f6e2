/*
 * Sends the challenge for a world event and collects broadcast rumours in a short queue, pushing
 * an event after each that is stored.
 */
#include "src/state/challenges/WorldEventMgr.h"

#include "engine/base/Services.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

void WorldEventMgr::registerMsg() {
    cleanData();
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::WORLD_EVENTS_BROADCAST,
             callback<&WorldEventMgr::recvEventBroadCast>(this));
    line.reg(protocolno::WORLD_EVENTS_UPDATE_LIST,
             callback<&WorldEventMgr::recvUpdateWorldEvent>(this));
}

void WorldEventMgr::sendStartEvent(int eventId) {
    mRequests.sendAlone(protocolno::WORLD_EVENTS_CHALLENGE, Value::table({{"id", eventId}}),
                        [](const Value& answer) { printErrorCode(whole(answer["r"])); });
}

void WorldEventMgr::recvEventBroadCast(const Value& message) {
    const Value& rumour = message["p"];
    if (!isCallbackSuccess(message) || !rumour.isTable()) return;
    // Makes room before adding, so the queue never exceeds its limit: with A, B and C stored, D
    // pushes out A and leaves B, C, D. Testing for equality is enough because rumours are added
    // one at a time, here alone.
    if (broadcastData.size() == BROADCAST_MAX_NUM) broadcastData.pop_front();
    broadcastData.push_back({rumour["name"].text(), whole(rumour["id"]), whole(rumour["item_id"])});
    the<NotifyMgr>().push(RUMOUR);
}

}  // namespace game

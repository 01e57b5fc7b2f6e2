/*
 * Wraps one server request for a room: a successful answer becomes TeamRoomData for the caller,
 * while silence or a withdrawal sends TEAM_EXIT instead.
 */
#include "src/ui/team/SeatRequest.h"

#include <utility>

#include "engine/base/Services.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

using namespace engine;

void SeatRequest::send(int number, const Value& payload, std::function<void(TeamRoomData)> seated) {
    mRequests.sendOnly(number, payload, [this, seated = std::move(seated)](const Value& answer) {
        if (isUnanswered(answer)) return giveBack();
        if (isCallbackSuccess(answer)) seated(TeamRoomData::of(answer["p"]));
    });
}

void SeatRequest::withdraw() {
    if (mRequests.isWaiting()) giveBack();
}

void SeatRequest::giveBack() {
    // Goes straight through GnetMgr with no handler, so the answer to this exit is not looked at
    // here.
    the<GnetMgr>().send(protocolno::TEAM_EXIT, Value::list({}));
    mRequests.clear();
}

}  // namespace game

/*
 * Asks for a room by the number typed in and, once seated, swaps dialog and hall for the room.
 */
#include "src/ui/team/UIfindTeam.h"

#include "src/base/NodeHelpers.h"
#include "src/base/NumberHelpers.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/team/UITeam.h"

namespace game {

using namespace engine;

void UIfindTeam::onEnter() {
    UIBase::onEnter();
    whenTapped("okBtn", [this] { find(); });
    widget("cancleBtn")->setTouchListener([this](Widget&, TouchPhase phase) {
        // Acts as the finger goes down and ignores later phases, so one touch closes once.
        if (phase != TouchPhase::Began) return;
        click();
        close();
    });
}

void UIfindTeam::onExit() {
    mSeat.withdraw();
    UIBase::onExit();
}

void UIfindTeam::find() {
    Value wanted = Value::list({});
    // Input that is no number in range leaves the list empty, and the request is sent all the
    // same.
    if (const auto number = wholeIn(Value(widget<EditBox>("input")->text()), 0, LargestWhole)) {
        wanted.append(*number);
    }
    mSeat.send(protocolno::TEAM_FIND_ROOM, wanted, [this](TeamRoomData room) {
        close();
        the<UIMgr>().closeIfOpen("UIteamRoom");
        UITeam::open(std::move(room));
    });
}

}  // namespace game

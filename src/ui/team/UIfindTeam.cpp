#include "src/ui/team/UIfindTeam.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/stack/UIMgr.h"
#include "src/ui/team/UITeam.h"

namespace game {

using namespace engine;

void UIfindTeam::onEnter() {
    UIBase::onEnter();
    whenTapped("okBtn", [this] { find(); });
    widget("cancleBtn")->setTouchListener([this](Widget&, TouchPhase phase) {
        if (phase == TouchPhase::Began) close();
    });
}

void UIfindTeam::find() {
    Value wanted = Value::list({});
    if (const auto number = wholeIn(Value(widget<EditBox>("input")->text()), 0, LargestWhole)) {
        wanted.append(*number);
    }
    ask(protocolno::TEAM_FIND_ROOM, wanted, [this](const Value& answer) {
        if (!isCallbackSuccess(answer)) return;
        close();
        the<UIMgr>().closeIfOpen("UIteamRoom");
        UITeam::open(TeamRoomData::of(answer["p"]));
    });
}

}  // namespace game

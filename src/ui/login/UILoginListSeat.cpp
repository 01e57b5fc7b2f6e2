/*
 * Shows the player's number in the queue, which LoginQueue keeps up to date, and gives the place
 * up by closing the connection.
 */
#include "src/ui/login/UILoginListSeat.h"

#include "src/base/NodeHelpers.h"
#include "src/ui/stack/LoginFlags.h"

namespace game {

using namespace engine;

void UILoginListSeat::onEnter() {
    UIBase::onEnter();
    labelNum = widget<Text>("LabelNum");
    // The number waits in mFirstSeat until here, where the label is first looked up.
    labelNum->setText(std::to_string(mFirstSeat));
    whenTapped("BtnCancel", [this] { onCancel(); });
}

void UILoginListSeat::updateListSeatView(int seat) {
    labelNum->setText(std::to_string(seat) + "人");
}

void UILoginListSeat::onCancel() {
    the<GnetMgr>().closeConnect();
    the<LoginFlags>().needLoginAgain = true;
    close();
}

}  // namespace game

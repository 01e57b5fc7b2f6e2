/*
 * Shows the player's place in the login queue and keeps it current from two server messages.
 * LoginQueue hears both: a place either updates the open screen or opens one with that number, and
 * an admission goes to the login screen before the queue screen is closed. Cancelling closes the
 * connection and sets a flag in LoginFlags.
 */
#include "src/ui/uilogin/UILoginListSeat.h"

#include "src/base/NodeHelpers.h"
#include "src/ui/UIMgr.h"
#include "src/ui/uilogin/LoginFlags.h"
#include "src/ui/uilogin/UILoginEnter.h"

namespace game {

using namespace engine;

void UILoginListSeat::onEnter() {
    UIBase::onEnter();
    labelNum = widget<Text>("LabelNum");
    labelNum->setText(std::to_string(mFirstSeat));
    addCallBackToGUIButton(widget("BtnCancel"), callback<&UILoginListSeat::onCancel>(this));
}

void UILoginListSeat::updateListSeatView(int seat) {
    labelNum->setText(std::to_string(seat) + "人");
}

void UILoginListSeat::onCancel() {
    the<GnetMgr>().closeConnect();
    the<LoginFlags>().needLoginAgain = true;
    close();
}

void LoginQueue::registerMsg() {
    the<GnetMgr>().reg(protocolno::ACCOUNT_LIST_SEAT,
                       callback<&LoginQueue::listSeatCallback>(this));
    the<GnetMgr>().reg(protocolno::AUTH_ALLOW, callback<&LoginQueue::admitCallback>(this));
}

void LoginQueue::listSeatCallback(const Value& message) {
    if (message["r"].whole() != msgno::SUCCESS) return;
    const int seat = static_cast<int>(message["p"]["seat"].whole());
    if (auto* screen = the<UIMgr>().get<UILoginListSeat>()) {
        screen->updateListSeatView(seat);
    } else {
        // The first place travels through the constructor, because the label it belongs to is
        // looked up only in onEnter.
        the<UIMgr>().open<UILoginListSeat>(seat);
    }
}

void LoginQueue::admitCallback(const Value& message) {
    if (message["r"].whole() != msgno::SUCCESS) return;
    if (auto* login = the<UIMgr>().get<UILoginEnter>()) login->admitCallback();
    the<UIMgr>().closeIfOpen("UILoginListSeat");
}

}  // namespace game

/*
 * Takes two server messages, the place in the queue and the admission, and passes them to the
 * screens that are there. A place opens the queue screen or updates the open one, as long as the
 * login screen counts itself as queuing; an admission goes on to the login screen and closes the
 * queue screen.
 */
#include "src/ui/login/LoginQueue.h"

#include "src/base/NumberHelpers.h"
#include "src/ui/login/UILoginEnter.h"
#include "src/ui/login/UILoginListSeat.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

void LoginQueue::registerMsg() {
    the<GnetMgr>().reg(protocolno::ACCOUNT_LIST_SEAT,
                       callback<&LoginQueue::listSeatCallback>(this));
    the<GnetMgr>().reg(protocolno::AUTH_ALLOW, callback<&LoginQueue::admitCallback>(this));
}

void LoginQueue::listSeatCallback(const Value& message) {
    if (whole(message["r"]) != msgno::SUCCESS) return;
    // Who has been let in stands in no queue, whatever comes late or twice.
    const auto* const login = the<UIMgr>().get<UILoginEnter>();
    if (login == nullptr || !login->isQueuing()) return;
    const int seat = whole(message["p"]["seat"]);
    if (auto* screen = the<UIMgr>().get<UILoginListSeat>()) {
        screen->updateListSeatView(seat);
    } else {
        the<UIMgr>().open<UILoginListSeat>(seat);
    }
}

void LoginQueue::admitCallback(const Value& message) {
    if (whole(message["r"]) != msgno::SUCCESS) return;
    // The login screen clears its queuing flag in here, so a place that arrives afterwards opens
    // nothing.
    if (auto* login = the<UIMgr>().get<UILoginEnter>()) login->admitCallback();
    the<UIMgr>().closeIfOpen("UILoginListSeat");
}

}  // namespace game

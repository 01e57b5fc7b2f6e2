/*
 * Turns three server messages into state that can be read later and, for cards and goals, into
 * events at once. registerMsg() hooks the handlers up and starts both counts afresh. The sign-in
 * is kept as the id of the role that was told, so it needs no reset there: another role does not
 * match it.
 */
#include "src/state/service/Reminders.h"

#include "engine/base/Services.h"
#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/state/role/DTRole.h"

namespace game {

using namespace engine;

void Reminders::registerMsg() {
    trunCardCount.reset();
    rewardNumber = 0;
    auto& line = the<GnetMgr>();
    line.reg(protocolno::SIGN_CAN_SIGN, callback<&Reminders::recvCanSign>(this));
    line.reg(protocolno::TURN_CARD_CAN_TURN, callback<&Reminders::recCanTrunCard>(this));
    line.reg(protocolno::GOAL_SEND_FINISH_NUM, callback<&Reminders::recvUpdateGetTask>(this));
}

bool Reminders::remindFlag() const {
    return mMaySignIn == the<DTRole>().mPlayerID;
}

void Reminders::clearRemindFlag() {
    mMaySignIn.reset();
    the<NotifyMgr>().push(SIGN_SEEN);
}

void Reminders::trunCardBtnEffect(int turnsLeft) {
    the<NotifyMgr>().push(CARDS_CHANGED, turnsLeft);
}

void Reminders::recvCanSign(const Value& message) {
    if (isCallbackSuccess(message)) mMaySignIn = the<DTRole>().mPlayerID;
}

void Reminders::recCanTrunCard(const Value& message) {
    // Stored before the event goes out, so that a listener who reads trunCardCount finds the new
    // number.
    trunCardCount = countOf(message["p"]["left_turn_times"]);
    trunCardBtnEffect(*trunCardCount);
}

void Reminders::recvUpdateGetTask(const Value& message) {
    // A failure or a message without data leaves the last number standing and tells nobody.
    if (!isCallbackSuccess(message) || message["p"].isNothing()) return;
    rewardNumber = countOf(message["p"]["num"]);
    the<NotifyMgr>().push(GOALS_CHANGED);
}

}  // namespace game

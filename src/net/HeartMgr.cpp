/*
 * Two timers watch the line. The beat timer sends a heartbeat, and the answer timer runs from
 * there until the server's reply stops it. When that one runs out, or a heartbeat is not sent,
 * listening pauses, a dialog opens and both timers stop; the next `checkSendMsg` starts the beat
 * again.
 */
#include "src/net/HeartMgr.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/protocolno.h"

using engine::callback;
using engine::the;
using engine::Value;

namespace game {
namespace {

constexpr double BeatSeconds = 10;
constexpr double AnswerSeconds = 30;

}  // namespace

void HeartMgr::checkSendMsg() {
    mIsTalking = true;
    if (!mBeat.isRunning()) mBeat.start([this](double) { sendToServerHeat(); }, BeatSeconds);
}

void HeartMgr::sendToServerHeat() {
    // A line that stalls in the middle of a fight or a request has the whole time to come back.
    const bool isUsed = std::exchange(mIsTalking, false) || the<GnetMgr>().isAnyoneWaiting();
    // A beat unanswered after 10 seconds has until 30 if the line was used. On a quiet line the
    // next one is tried, which `send` refuses while the first is open, so the line counts as lost
    // at once.
    if (mAnswer.isRunning() && isUsed) return;
    engine::log::debug("sendToServerHeat( ) 发送心跳");
    const bool isSent = the<GnetMgr>().send(protocolno::COMMON_DO_HEART, Value::table(),
                                            callback<&HeartMgr::serverToClientHeat>(this));
    // Cleared after sending, so that the beat itself does not count as use.
    mIsTalking = false;
    if (isSent) {
        mAnswer.start([this](double) { timeOutOfLine(); }, AnswerSeconds);
    } else {
        timeOutOfLine();
    }
}

void HeartMgr::serverToClientHeat(const Value&) {
    engine::log::debug("收到心跳数据");
    mAnswer.stop();
}

void HeartMgr::timeOutOfLine() {
    engine::log::debug("HeartMgr.timeOutOfLine(  ) 心跳断线");
    the<GnetMgr>().pause();
    ConfirmContent content;
    content.textContent = "服务器已断开连接";
    content.isUrgent = true;
    const auto back = callback<&HeartMgr::backToLogin>(this);
    the<Screens>().openConfirm("提示", content, back, back);
    stop();
}

void HeartMgr::stop() {
    mBeat.stop();
    mAnswer.stop();
}

void HeartMgr::backToLogin() {
    the<Screens>().openLoginAgain(true);
}

}  // namespace game

/*
 * Sends numbered messages over one line and brings each answer to whoever waits for it. An answer
 * finds its way either by message number, to a handler set with `reg`, or by the id of the
 * request, to the callback given to `send`. The poll begun by `start` drives the line and advances
 * `mNow`, the clock by which waiting is measured. `recv` ends a wait; an answered heartbeat makes
 * it give up older requests that are still open. The address has to be set before `init`, which
 * hands it to the line.
 */
#include "src/net/GnetMgr.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/base/config.h"
#include "src/net/HeartMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

using engine::callback;
using engine::the;
using engine::Value;

namespace game {

namespace {

/// Whoever taps twice need not be told to wait.
constexpr double SecondsInSilence = 1;

}  // namespace

GnetMgr::GnetMgr()
    : mHost(the<Config>().defaultServerIp),
      mPort(the<Config>().defaultServerPort),
      mLastId(protocolno::GLOBAL_START_ID) {}

// Only stored: a line already set up keeps its address until the next `init`.
void GnetMgr::setIPAndPort(std::string host, int port) {
    mHost = std::move(host);
    mPort = port;
}

void GnetMgr::init() {
    // What was asked on the former line, heartbeats too, is not answered on this one.
    mRequests.clear();
    mNews = {};
    the<HeartMgr>().stop();
    mLine.init(mHost, mPort, callback<&GnetMgr::recv>(this), callback<&GnetMgr::close>(this));
    start();
}

// Unlike `init` this keeps the line's address and the requests still open.
void GnetMgr::connectAgain() {
    mLine.connect();
    start();
}

void GnetMgr::closeConnect() {
    mLine.close();
    the<HeartMgr>().timeOutOfLine();
}

void GnetMgr::close() {
    engine::log::debug("服务器推送断线");
    the<HeartMgr>().timeOutOfLine();
}

void GnetMgr::start() {
    // `init` and `connectAgain` both come here, and a poll that already runs is left as it is.
    if (mPoll.isRunning()) return;
    const auto poll = [this](double seconds) {
        // Time moves before the line is read, so that messages arriving in this step are measured
        // by its time. It is a sum of steps, not the time of day.
        mNow += seconds;
        mLine.update();
    };
    mPoll.start(poll, 0);
}

void GnetMgr::dealloc() {
    pause();
    mHandlers.clear();
    mRequests.clear();
    mNews = {};
}

void GnetMgr::reg(int number, Callback handler) {
    mHandlers[number] = {std::move(handler)};
}

void GnetMgr::settle(int number) {
    if (Handler* handler = handlerOf(number)) handler->settle();
}

void GnetMgr::unregWithObj(const engine::Owner* owner) {
    // Callbacks without an owner report null as theirs, so a null let through would strip all of
    // them.
    if (owner == nullptr) return;
    std::erase_if(mHandlers,
                  [owner](const auto& one) { return one.second.callback.owner() == owner; });
    // They stay, for what they have done counts whether or not anybody hears the answer.
    for (auto& [id, request] : mRequests) {
        if (request.callback.owner() == owner) request.callback = {};
    }
}

// A handler whose callback no longer holds is dropped on the way, so what is returned can be
// called.
GnetMgr::Handler* GnetMgr::handlerOf(std::int64_t number) {
    const auto found = mHandlers.find(number);
    if (found == mHandlers.end()) return nullptr;
    if (found->second.callback) return &found->second;
    mHandlers.erase(found);
    return nullptr;
}

// Empty means free to send. A handler is asked about its own message alone; any other callback
// with an owner may wait for only one answer at a time. Where no start of the wait is known `mNow`
// is returned, which blocks the sending but is too fresh for the notice.
std::optional<double> GnetMgr::busySince(const Handler* handler, const Callback& callback) const {
    if (!callback) return {};
    if (handler != nullptr)
        return handler->isBusy ? handler->awaitedSince.value_or(mNow) : std::optional<double>();
    if (callback.owner() == nullptr) return {};
    // An owner that has ended may have left its address to the one that asks now.
    const auto isSame = [&callback](const Callback& other) { return other && other == callback; };
    for (const auto& [id, request] : mRequests) {
        if (isSame(request.callback)) return request.sentAt;
    }
    const bool isHandler = std::ranges::any_of(
        mHandlers, [&](const auto& one) { return isSame(one.second.callback); });
    return isHandler ? std::optional(mNow) : std::nullopt;
}

bool GnetMgr::isTooEarlyFor(int request) const {
    const auto since = mNews.untoldSince(request, mNow);
    if (since) tellToWaitIf(mNow - *since > SecondsInSilence);
    return since.has_value();
}

bool GnetMgr::send(int number, Value payload, Callback callback) {
    if (!isConnect()) return false;
    // `busySince` does not look at `isGivenUp`, so a request given up would bar its own repeat if
    // it were not removed first.
    std::erase_if(mRequests, [&](const auto& one) {
        return one.second.isGivenUp && one.second.callback == callback;
    });
    if (const auto since = busySince(handlerOf(number), callback)) {
        engine::log::debug("GnetMgr:send 协议为" + std::to_string(number) + "还没返回，发送无效");
        // Asked at 10.0 and again at 10.4, the second is dropped silently; at 12.0 the player is
        // told to wait. Heartbeats never cause the notice.
        if (number != protocolno::COMMON_DO_HEART && mNow - *since > SecondsInSilence)
            the<Tips>().showRoleTips({{"服务器还没有回应，请稍候"}});
        return false;
    }
    const auto id = write(number, std::move(payload));
    if (!id) return false;
    // Only what has left can be answered, so only that is waited for.
    if (Handler* handler = handlerOf(number)) {
        // The answer will go to the handler, not to the callback passed in; that one only decides
        // whether the wait is timed. The first unanswered sending sets the time, later ones leave
        // it.
        handler->isBusy = true;
        if (callback && !handler->awaitedSince) handler->awaitedSince = mNow;
    } else if (callback) {
        mRequests[*id] = {number, std::move(callback), mNow};
    }
    return true;
}

std::optional<std::int64_t> GnetMgr::write(int number, Value payload) {
    // Counted up even if the line refuses the message, so no id is used twice.
    const std::int64_t id = ++mLastId;
    if (!mLine.send(Value::table({{"m", number}, {"p", std::move(payload)}, {"g", id}}))) return {};
    if (number == protocolno::COMMON_DO_HEART) mBeatSentAt = mNow;
    the<HeartMgr>().checkSendMsg();
    return id;
}

bool GnetMgr::isWaiting(const engine::Owner* owner) const {
    return std::ranges::any_of(mRequests, [&](const auto& one) {
        return !one.second.isGivenUp && one.second.callback.owner() == owner;
    });
}

bool GnetMgr::isAnyoneWaiting() const {
    const auto isAwaited = [](const auto& one) {
        const Request& request = one.second;
        return !request.isGivenUp && request.number != protocolno::COMMON_DO_HEART;
    };
    return std::ranges::any_of(mRequests, isAwaited) ||
           std::ranges::any_of(mHandlers,
                               [](const auto& one) { return one.second.awaitedSince.has_value(); });
}

void GnetMgr::giveUpOverdue() {
    constexpr double Patience = 5;
    // With the last heartbeat sent at 20, a request from 15 is overdue and one from 16 is not.
    const auto isOverdue = [this](double sentAt) { return sentAt + Patience <= mBeatSentAt; };
    // Called only after both loops, because a callback may send or unregister and so change the
    // maps being walked.
    std::vector<std::pair<std::int64_t, Callback>> missed;
    for (auto& [id, request] : mRequests) {
        if (request.isGivenUp || !isOverdue(request.sentAt)) continue;
        request.isGivenUp = true;
        if (request.callback) missed.emplace_back(request.number, request.callback);
    }
    for (auto& [number, handler] : mHandlers) {
        // Handlers that nobody timed are simply freed; those timed and overdue are freed and told.
        if (handler.awaitedSince && !isOverdue(*handler.awaitedSince)) continue;
        handler.isBusy = false;
        if (!std::exchange(handler.awaitedSince, {})) continue;
        if (handler.callback) missed.emplace_back(number, handler.callback);
    }
    if (!missed.empty())
        the<Tips>().showRoleTips({{"服务器没有回应，请确认未成功再重试", colors::Red}}, LongTip);
    for (const auto& [number, callback] : missed) {
        engine::log::debug("no answer to " + protocolno::nameOf(static_cast<int>(number)));
        // Shaped like a server's answer, so that callbacks learn of the failure through their
        // usual code.
        const Value answer = Value::table({{"m", number}, {"r", msgno::NO_ANSWER}});
        the<engine::ErrorTrap>().run("no answer", [&] { callback(answer); });
    }
}

void GnetMgr::recv(const Value& message) {
    const std::int64_t number = message["m"].whole();
    const int code = whole(message["r"]);
    if (!msgno::isSuccess(code) && msgno::get_content(code).empty())
        engine::log::debug(protocolno::nameOf(static_cast<int>(number)) + " came with the code " +
                           std::to_string(code) + ", which has no text");
    Callback callback;
    mNews.noteMessage(static_cast<int>(number), mLastId);
    // What is only told may carry any id, also that of a request.
    const auto request = mRequests.find(message["g"].whole());
    if (request != mRequests.end() && request->second.number == number) {
        callback = request->second.callback;
        if (msgno::isSuccess(code)) mNews.noteSuccess(number, request->first, mNow);
        mRequests.erase(request);
        if (number == protocolno::COMMON_DO_HEART) giveUpOverdue();
    }
    if (Handler* handler = handlerOf(number)) {
        // Settled before the call, so that the callback may send the same message again at once.
        // The handler's callback replaces the request's, so only one of them hears the message; it
        // is a copy and outlasts a `reg` made during the call.
        handler->settle();
        callback = handler->callback;
    }
    if (callback) {
        callback(message);
    } else {
        engine::log::debug("GnetMgr:recv 没有注册回调函数 " + std::to_string(number));
    }
}

}  // namespace game

#include "src/net/GnetMgr.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "src/base/Tips.h"
#include "src/base/config.h"
#include "src/net/HeartMgr.h"
#include "src/net/protocolno.h"

using engine::callback;
using engine::the;
using engine::Value;

namespace game {

GnetMgr::GnetMgr()
    : mHost(the<Config>().defaultServerIp),
      mPort(the<Config>().defaultServerPort),
      mLastId(protocolno::GLOBAL_START_ID) {}

void GnetMgr::setIPAndPort(std::string host, int port) {
    mHost = std::move(host);
    mPort = port;
}

void GnetMgr::init() {
    mLine.init(mHost, mPort, callback<&GnetMgr::recv>(this), callback<&GnetMgr::close>(this));
    start();
}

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
    if (!mPoll.isRunning()) mPoll.start([this](double) { mLine.update(); }, 0);
}

void GnetMgr::dealloc() {
    pause();
    mHandlers.clear();
    mRequests.clear();
}

void GnetMgr::reg(int number, Callback handler) {
    mHandlers[number] = {std::move(handler)};
}

void GnetMgr::unregWithObj(const engine::Owner* owner) {
    if (owner == nullptr) return;
    std::erase_if(mHandlers,
                  [owner](const auto& one) { return one.second.callback.owner() == owner; });
    std::erase_if(mRequests, [owner](const auto& one) { return one.second.owner() == owner; });
}

std::vector<std::string> GnetMgr::leftBehind() const {
    const auto hasEnded = [](const Callback& one) { return one.owner() != nullptr && !one; };
    std::vector<std::string> found;
    for (const auto& [number, handler] : mHandlers) {
        if (hasEnded(handler.callback)) found.push_back("message " + std::to_string(number));
    }
    for (const auto& [id, callback] : mRequests) {
        if (hasEnded(callback)) found.push_back("request " + std::to_string(id));
    }
    return found;
}

GnetMgr::Handler* GnetMgr::handlerOf(std::int64_t number) {
    const auto found = mHandlers.find(number);
    if (found == mHandlers.end()) return nullptr;
    if (found->second.callback) return &found->second;
    mHandlers.erase(found);
    return nullptr;
}

bool GnetMgr::isSending(const Handler* handler, const Callback& callback) const {
    if (!callback) return false;
    if (handler != nullptr) return handler->isBusy;
    if (callback.owner() == nullptr) return false;
    // An owner that has ended may have left its address to the one that asks now.
    const auto isSame = [&callback](const Callback& other) { return other && other == callback; };
    return std::any_of(mRequests.begin(), mRequests.end(),
                       [&](const auto& one) { return isSame(one.second); }) ||
           std::any_of(mHandlers.begin(), mHandlers.end(),
                       [&](const auto& one) { return isSame(one.second.callback); });
}

bool GnetMgr::send(int number, Value payload, Callback callback) {
    if (!isConnect()) return false;
    std::erase_if(mRequests, [&](const auto& one) {
        return one.first < mOverdueBelow && one.second == callback;
    });
    if (isSending(handlerOf(number), callback)) {
        engine::log::debug("GnetMgr:send 协议为" + std::to_string(number) + "还没返回，发送无效");
        return false;
    }
    const std::int64_t id = ++mLastId;
    if (!mLine.send(Value::table({{"m", number}, {"p", std::move(payload)}, {"g", id}})))
        return false;
    // Only what has left can be answered, so only that is waited for.
    if (Handler* handler = handlerOf(number)) {
        handler->isBusy = true;
    } else if (callback) {
        mRequests[id] = std::move(callback);
    }
    the<HeartMgr>().checkSendMsg();
    return true;
}

bool GnetMgr::isWaiting(const engine::Owner* owner) const {
    return std::ranges::any_of(mRequests, [&](const auto& one) {
        return one.first >= mOverdueBelow && one.second.owner() == owner;
    });
}

// A heartbeat leaves ten seconds after the last request.
void GnetMgr::markOverdue(std::int64_t heartbeatId) {
    const bool isMissed = std::any_of(mRequests.lower_bound(std::min(mOverdueBelow, heartbeatId)),
                                      mRequests.lower_bound(heartbeatId), [](const auto& one) {
                                          return static_cast<bool>(one.second);
                                      });
    if (isMissed) the<Tips>().showRoleTips({{"服务器没有回应，请重试", TipRed}}, LongTip);
    mOverdueBelow = heartbeatId;
    for (auto& [number, handler] : mHandlers) handler.isBusy = false;
}

void GnetMgr::recv(const Value& message) {
    const std::int64_t number = message["m"].whole();
    const auto request = mRequests.extract(message["g"].whole());
    Callback callback = request ? request.mapped() : Callback();
    if (request && number == protocolno::COMMON_DO_HEART) markOverdue(request.key());
    if (Handler* handler = handlerOf(number)) {
        handler->isBusy = false;
        callback = handler->callback;
    }
    if (callback) {
        callback(message);
    } else {
        engine::log::debug("GnetMgr:recv 没有注册回调函数 " + std::to_string(number));
    }
}

}  // namespace game

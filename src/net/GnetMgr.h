#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/scene/Scheduler.h"
#include "src/net/gnet.h"

namespace game {

/// Through this everybody talks to the game server:
///
///     the<GnetMgr>().send(protocolno::BAG_SELL_ITEM, Value::list({grid, count}),
///                         callback<&UIBag::onSold>(this));
///
/// The answer is a table: "r" the result code, "p" what it carries. A number with a push handler is
/// always answered there and never by the request's own callback. While a request is unanswered,
/// the same callback cannot ask again, so a button pressed twice buys once. It may again when the
/// server has answered a later heartbeat, and the player is then told that no answer has come.
/// Callbacks fall silent with their owner; an answer for somebody who has left is dropped.
class GnetMgr : public engine::Owner {
public:
    using Callback = engine::Callback<const engine::Value&>;

    GnetMgr();

    void setIPAndPort(std::string host, int port);
    /// Connects to the address that was set and starts listening.
    void init();
    /// The same address once more, if the line is down.
    void connectAgain();
    /// Ends the line, which brings the player the way back to the login.
    void closeConnect();
    bool isConnect() const { return mLine.isconnect(); }

    /// Listens for messages every step, or no longer. The line stays as it is.
    void start();
    void pause() { mPoll.stop(); }
    /// Stops listening and forgets all handlers and requests.
    void dealloc();

    /// Every message with this number goes to `handler`, which replaces the one before.
    void reg(int number, Callback handler);
    /// Ends the handlers and requests of `owner`.
    void unregWithObj(const engine::Owner* owner);
    /// The handlers and requests whose owner has ended without taking them back; see `NotifyMgr`.
    std::vector<std::string> leftBehind() const;

    /// Whether the request was written. Without a line, or while the same request is unanswered,
    /// nothing is sent.
    bool send(int number, engine::Value payload = {}, Callback callback = {});
    /// Whether any request of `owner` is unanswered and not overdue.
    bool isWaiting(const engine::Owner* owner) const;

private:
    struct Handler {
        Callback callback;
        bool isBusy = false;
    };

    void recv(const engine::Value& message);
    void close();
    Handler* handlerOf(std::int64_t number);
    bool isSending(const Handler* handler, const Callback& callback) const;
    void markOverdue(std::int64_t heartbeatId);

    gnet mLine;
    std::string mHost;
    int mPort;
    engine::Timer mPoll;
    std::map<std::int64_t, Handler> mHandlers;
    std::map<std::int64_t, Callback> mRequests;
    std::int64_t mLastId;
    /// The server has passed over every request with a smaller id.
    std::int64_t mOverdueBelow = 0;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Services.h"
#include "engine/data/Value.h"
#include "engine/scene/Scheduler.h"
#include "src/net/News.h"
#include "src/net/gnet.h"

namespace game {

/// Through this everybody talks to the game server:
///
///     the<GnetMgr>().reg(protocolno::HALO_UPDATE, callback<&UIHaloMgr::updateHaloData>(this));
///     the<GnetMgr>().send(protocolno::COMMON_SCENE_COMPLETE);
///
/// What somebody waits for is best asked through `Requests`, which remembers what it was about.
/// The answer is a table: "r" the result code, "p" what it carries. A number with a push handler is
/// always answered there and never by the request's own callback. While a request is unanswered,
/// the same callback cannot ask again, so a button pressed twice buys once; whoever presses it
/// after a second is told to wait.
///
/// A callback means that the server has promised an answer; what it only tells later, or not at
/// all, is asked without one. Every callback hears something. When the server has answered a later
/// heartbeat and not the request, the player is told so, and the callback hears
/// `msgno::NO_ANSWER`: a refusal like others, except that nobody knows what the server has done.
/// Should its answer come after all, the callback hears that too, unless it has asked anew.
/// Callbacks fall silent with their owner.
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
    /// What its handler was asked has been answered in another way, so it may be asked anew.
    void settle(int number);
    /// Ends the handlers and requests of `owner`.
    void unregWithObj(const engine::Owner* owner);

    /// Whether the request was written. Without a line, or while the same request is unanswered,
    /// nothing is sent.
    bool send(int number, engine::Value payload = {}, Callback callback = {});
    /// The id of the last request. Later ones, and so their answers, have higher ones.
    std::int64_t lastId() const { return mLastId; }
    /// Whether any request of `owner` is unanswered and not given up.
    bool isWaiting(const engine::Owner* owner) const;
    /// The same for everybody, heartbeats aside.
    bool isAnyoneWaiting() const;
    /// Whether that message has yet to tell the player something; see `News`.
    bool isDue(int message) const { return mNews.isDue(message, mNow); }
    /// Whether what this request changes is still to be told. After a second he hears that he has to
    /// wait.
    bool isTooEarlyFor(int request) const;
    /// An answer has told him what `message` would have.
    void noteTold(int message) { mNews.noteMessage(message, mLastId); }

private:
    struct Handler {
        Callback callback;
        bool isBusy = false;
        /// When a request left whose answer somebody waits for here.
        std::optional<double> awaitedSince{};

        void settle() {
            isBusy = false;
            awaitedSince.reset();
        }
    };
    struct Request {
        int number = 0;
        Callback callback;
        double sentAt = 0;
        /// Nobody waits for its answer any more.
        bool isGivenUp = false;
    };

    void recv(const engine::Value& message);
    void close();
    Handler* handlerOf(std::int64_t number);
    /// When the request left because of which this one is refused; none, if it may go.
    std::optional<double> busySince(const Handler* handler, const Callback& callback) const;
    void giveUpOverdue();
    /// Gives the request's own number; none when it was not written.
    std::optional<std::int64_t> write(int number, engine::Value payload);

    gnet mLine;
    std::string mHost;
    int mPort;
    engine::Timer mPoll;
    std::map<std::int64_t, Handler> mHandlers;
    std::map<std::int64_t, Request> mRequests;
    News mNews;
    std::int64_t mLastId;
    /// Seconds in which the line was listened to.
    double mNow = 0;
    double mBeatSentAt = 0;
};

}  // namespace game

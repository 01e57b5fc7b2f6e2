#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "practice/role/Role.h"
#include "practice/server/Line.h"

namespace practice {

/// One client that is connected, from the login screen on: who is there, and what he is sent.
class Session : public engine::Owner {
public:
    Session(Server& server, int socket) : mServer(server), mLine(socket) {}

    /// Tells the client something that it did not ask for.
    void push(int message, const Value& payload = {}, int code = msgno::SUCCESS);
    /// Calls once, so many seconds from now, unless the client has left.
    void later(double seconds, std::function<void()> call);

    /// Whether he is to hear this only when he stands in his town, as the server's manner may have
    /// it; then he will.
    bool isKeptForTown(const Value& message);

    Server& server() { return mServer; }
    Line& line() { return mLine; }

    /// Whose roles these are; empty until the client has registered.
    std::string account;
    /// Whether the queue is over.
    bool isAdmitted = false;
    /// By `Server::seconds`, when the client last said anything.
    double heardAt = 0;
    /// Whether somebody, maybe he himself on a lost line, was playing with this account just before.
    bool hasThrownOut = false;
    /// The one in play; none before it was chosen.
    std::unique_ptr<Role> role;

private:
    Server& mServer;
    Line mLine;
    /// Whether he has yet to come to his town, and what he hears there.
    bool mIsOnHisWay = true;
    std::vector<Value> mKept;
};

/// What a client asks of the server.
struct Request {
    Session& from;
    int message;
    /// Given by the client; the answer carries it too.
    Value id;
    Value payload;

    /// Every request is answered once. Mere reports, such as a position, are not.
    void reply(int code, const Value& answer = {}) const;
};

}  // namespace practice

#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <deque>

#include "engine/data/MessagePack.h"
#include "practice/server/Server.h"

namespace practice {

/// A client that knows nothing but the wire. It moves the server by hand, so that nothing waits.
class Client {
public:
    explicit Client(Server& server) : mServer(&server), mLine(connectTo(server.gamePort())) {}
    /// Of a server that moves by itself.
    explicit Client(int port) : mLine(connectTo(port)) {}

    void say(int message, const Value& payload = {}) {
        const Value body = Value::table({{"m", message}, {"g", ++mLastId}, {"p", payload}});
        mLine.write(engine::packMessage(body));
    }

    /// The answer to that request; nothing when none comes.
    Value ask(int message, const Value& payload = {}, int steps = 20) {
        say(message, payload);
        const int id = mLastId;
        return next([&](const Value& heard) { return heard["g"].whole() == id; }, steps);
    }

    /// The next push of that number.
    Value hear(int message) {
        return next([&](const Value& heard) {
            return heard["m"].whole() == message && heard["g"].isNothing();
        });
    }

    /// Through the queue to the list of roles.
    void logIn(const std::string& account) {
        ask(protocolno::AUTH_REGISTER, Value::table({{"plat", 0}, {"token", account}}));
        ask(protocolno::AUTH_LOGIN, Value::list({protocolno::PROTOCOL_VERSIONS_NO}));
        hear(protocolno::AUTH_ALLOW);
    }

    /// That role, which is made when it is new, steps into the game.
    std::int64_t enterAs(const std::string& name) {
        logIn("account of " + name);
        ask(protocolno::ACCOUNT_ROLES_CREATE, Value::table({{"name", name}, {"profession", 1}}));
        const Value id = ask(protocolno::ACCOUNT_ROLES_GET)["p"]["player_id"];
        ask(protocolno::ACCOUNT_ROLES_USE, Value::table({{"playerid", id}}));
        return id.whole();
    }

    /// The ready-made hero of that level steps into the game.
    std::int64_t enterAsHero(int level) {
        logIn("hero" + std::to_string(level));
        const Value id = ask(protocolno::ACCOUNT_ROLES_GET)["p"]["player_id"];
        ask(protocolno::ACCOUNT_ROLES_USE, Value::table({{"playerid", id}}));
        return id.whole();
    }

    Line& line() { return mLine; }

private:
    static int connectTo(int port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
        EXPECT_EQ(connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        // Nothing may wait for the other side to acknowledge: the steps do not wait either.
        const int yes = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        return socket;
    }

    void letServerMove() {
        constexpr int LongestWaitMs = 5000;
        if (mServer != nullptr) return mServer->step(0.5);
        pollfd socket{mLine.socket(), POLLIN, 0};
        poll(&socket, 1, LongestWaitMs);
    }

    template <class Wanted>
    Value next(Wanted wanted, int steps = 20) {
        for (int step = 0; step < steps; ++step) {
            for (auto heard = mHeard.begin(); heard != mHeard.end(); ++heard) {
                if (!wanted(*heard)) continue;
                const Value found = *heard;
                mHeard.erase(mHeard.begin(), heard + 1);
                return found;
            }
            letServerMove();
            for (const std::string& body : mLine.read()) {
                mHeard.push_back(engine::unpackMessage(body));
            }
        }
        return {};
    }

    Server* const mServer = nullptr;
    Line mLine;
    int mLastId = protocolno::GLOBAL_START_ID;
    std::deque<Value> mHeard;
};

}  // namespace practice

/*
 * Connects the game's own network line to a practice server on a local port and takes it through
 * registration, login and the list of roles. Server and client share one thread, so each request
 * is followed by turns for both until the answer has come in. The log is read at the end to see
 * that the line connected and kept the token to itself.
 */
#include <gtest/gtest.h>

#include "engine/base/Services.h"
#include "engine/scene/Scheduler.h"
#include "practice/server/Server.h"
#include "src/net/GnetMgr.h"
#include "tests/support/HeardLog.h"

namespace practice {

using engine::callback;
using engine::the;
using game::GnetMgr;

namespace {

struct Listener : engine::Owner {
    void onAnswer(const Value& message) { answer = message; }
    void onAllowed(const Value&) { isAllowed = true; }

    Value answer;
    bool isAllowed = false;
};

}  // namespace

/// The other tests speak the wire by themselves; here the game's own line does.
TEST(PracticeServerTest, UnderstandsTheGamesOwnLine) {
    Server server({.queue = 3});
    const HeardLog log;
    {
        Listener listener;
        auto& line = the<GnetMgr>();
        line.setIPAndPort("127.0.0.1", server.gamePort());
        line.init();
        // Registered before the login, because this message is pushed by the server and is not the
        // answer to a request.
        line.reg(protocolno::AUTH_ALLOW, callback<&Listener::onAllowed>(&listener));
        const auto ask = [&](int message, const Value& payload) {
            // Without this, the answer to the request before could pass for one to this request.
            listener.answer = {};
            line.send(message, payload, callback<&Listener::onAnswer>(&listener));
            // Ten turns give the server 5 and the client 0.25 of time in all. Neither side may
            // wait for the other within a turn, since both run here.
            for (int step = 0; step < 10; ++step) {
                server.step(0.5);
                the<engine::Scheduler>().step(0.025);
            }
            return listener.answer;
        };
        // A long run of one letter is easy to find again: the last check looks for "xxx" in the
        // log.
        const Value account =
            Value::table({{"plat", 0}, {"uid", 7}, {"token", std::string(3000, 'x')}});
        EXPECT_EQ(ask(protocolno::AUTH_REGISTER, account)["r"].whole(), msgno::SUCCESS);
        EXPECT_EQ(ask(protocolno::AUTH_LOGIN, Value::list({13}))["r"].whole(), msgno::SUCCESS);
        EXPECT_TRUE(listener.isAllowed);
        EXPECT_TRUE(ask(protocolno::ACCOUNT_ROLES_GET, Value::list({}))["p"]["listrole"].isTable());
    }
    engine::Services::clear();
    const std::string written = log.text();
    EXPECT_NE(written.find("gnet>connet OK"), written.npos);
    EXPECT_EQ(written.find("xxx"), written.npos);
}

}  // namespace practice

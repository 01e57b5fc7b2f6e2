#pragma once

#include <memory>
#include <string>

#include "engine/scene/Scheduler.h"
#include "practice/server/Server.h"
#include "src/net/GnetMgr.h"
#include "src/net/ProtocolMgr.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/DTGuild.h"
#include "tests/support/Packaged.h"

namespace game {

using engine::the;
using engine::Value;

/// A role in play: the client's caches on one side, the practice server in the same process on the
/// other, the designers' tables on both. Time passes only in `settle`.
class PlayedRole : public engine::Owner {
public:
    void startServer(std::optional<Time> now = {}) {
        server = std::make_unique<practice::Server>(
            practice::Settings{.tables = mServerTables, .now = now});
    }

    /// Logs in as that role, which is made when it is new.
    void logIn(const std::string& name) {
        openAccount(name);
        ask(protocolno::ACCOUNT_ROLES_CREATE, Value::table({{"name", name}, {"profession", 1}}));
        enterAs(ask(protocolno::ACCOUNT_ROLES_GET, Value::list({}))["p"]["player_id"].whole());
    }

    /// Logs in as the ready-made hero of that level.
    void logInAsHero(int level, int profession = 1) {
        openAccount("hero" + std::to_string(level));
        const Value roles = ask(protocolno::ACCOUNT_ROLES_GET, Value::list({}))["p"]["listrole"];
        for (const auto& [place, role] : roles.entries()) {
            if (role["profession"].whole() == profession) enterAs(role["playerid"].whole());
        }
    }

    Value ask(int message, const Value& payload) {
        mAnswer = {};
        the<GnetMgr>().send(message, payload, engine::callback<&PlayedRole::onAnswer>(this));
        settle();
        return mAnswer;
    }

    /// Until everything that was said has been heard.
    void settle() {
        for (int step = 0; step < 4; ++step) {
            server->step(0.01);
            the<engine::Scheduler>().step(0.01);
        }
    }

    /// The role as the server's features see it.
    practice::Role& role() { return *server->playing(playerId); }

    /// Tells the client something that only happens elsewhere.
    void push(int message, const Value& payload, int code = msgno::SUCCESS) {
        role().push(message, payload, code);
        settle();
    }

    /// What the server keeps about the role.
    Value truth(const char* feature) const { return server->world().players()[playerId][feature]; }
    void setTruth(const char* feature, const Value& value) {
        server->world().player(playerId).set(feature, value);
    }

    std::unique_ptr<practice::Server> server;
    std::int64_t playerId = 0;

protected:
    /// Opens the line and has all messages registered.
    virtual void connect() {
        auto& line = the<GnetMgr>();
        line.dealloc();
        line.setIPAndPort("127.0.0.1", server->gamePort());
        line.init();
        the<ProtocolMgr>().init();
    }

    virtual void enterAs(std::int64_t id) {
        // Before the answer, behind which the greeting follows at once.
        the<DTRole>().mPlayerID = playerId = id;
        // The list of roles tells it, and his record may come late.
        the<DTRole>().profession = whole(truth("basic")["profession"]);
        ask(protocolno::ACCOUNT_ROLES_USE, Value::table({{"playerid", id}}));
        the<DTGuild>().sendGetGuildInfo();
        settle();
    }

    /// What the next server goes by.
    std::shared_ptr<const Tables> mServerTables = packagedTables();

private:
    void openAccount(const std::string& account) {
        connect();
        ask(protocolno::AUTH_REGISTER, Value::table({{"plat", 0}, {"token", account}}));
        ask(protocolno::AUTH_LOGIN, Value::list({protocolno::PROTOCOL_VERSIONS_NO}));
    }
    void onAnswer(const Value& message) { mAnswer = message; }
    Value mAnswer;
};

}  // namespace game

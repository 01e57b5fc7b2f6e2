#include "engine/base/Log.h"
#include "engine/base/Parsing.h"
#include "practice/role/Heroes.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// A typed account is its own name; an operator's account is known by the operator and its user id.
/// The operator's token proves who somebody is, which nobody can check here, and is not kept.
std::string accountName(const World& world, const Value& payload) {
    if (!payload["uid"].isNothing()) return payload["plat"].text() + "/" + payload["uid"].text();
    // Nobody sees the blanks around a name, but somebody's heroes may stand under one with them.
    const std::string typed = payload["token"].text();
    return world.accounts().has(typed) ? typed : std::string(engine::trimmed(typed));
}

/// A line has one account for good: it may be in the queue, or playing one of its roles.
void enroll(Session& session, const Request& request) {
    constexpr std::size_t LongestAccount = 200;
    const std::string account = accountName(session.server().world(), request.payload);
    if (!session.account.empty() || account.empty() || account.size() > LongestAccount) {
        return request.reply(msgno::FAILED);
    }
    session.account = account;
    request.reply(msgno::SUCCESS);
}

void moveUp(Session& session, int seat) {
    if (seat == 0) {
        session.isAdmitted = true;
        session.push(protocolno::AUTH_ALLOW);
        return;
    }
    session.push(protocolno::ACCOUNT_LIST_SEAT, Value::table({{"seat", seat}}));
    session.later(session.server().settings().queueSeconds,
                  [&session, seat] { moveUp(session, seat - 1); });
}

/// Whoever logs in again, after its line was lost, takes the place of its former self.
void sendFormerSelfAway(Session& session) {
    // A client that is there sends a heartbeat every ten seconds.
    constexpr double SecondsInSilence = 15;
    for (const auto& other : session.server().sessions()) {
        if (other.get() == &session || other->account != session.account) continue;
        if (!other->line().isOver() && session.heardAt - other->heardAt < SecondsInSilence)
            session.hasThrownOut = true;
        other->line().end();
    }
}

void login(Session& session, const Request& request) {
    if (session.account.empty()) {
        request.reply(msgno::AUTH_NOT_LOGIN);
    } else if (request.payload[1].whole() != protocolno::PROTOCOL_VERSIONS_NO) {
        request.reply(msgno::AUTH_LOGIN_VERSIONS_ERROR);
    } else if (session.isAdmitted) {
        request.reply(msgno::AUTH_LOGIN_ACCOUNT_FAILURE);
    } else {
        sendFormerSelfAway(session);
        provideReadyMade(session.server(), session.account);
        request.reply(msgno::SUCCESS);
        moveUp(session, session.server().settings().queue);
    }
}

void logError(Session&, const Request& request) {
    engine::log::line("a client reports: " + request.payload["words"].text());
}

}  // namespace

void addAccounts(Features& features) {
    features.on(protocolno::AUTH_REGISTER, enroll);
    features.on(protocolno::AUTH_LOGIN, login);
    features.on(protocolno::CLIENT_ERROR_PRINT, logError);
}

}  // namespace practice

#include "practice/social/Herald.h"

#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

void tellAsSystem(Session& session, const std::string& words) {
    session.push(protocolno::CHAT_SYSTEM_PUBLISH, Value::table({{"message", words}}));
}

/// Once the first scene has had time to load.
void welcomeAloud(Session& session) {
    constexpr double Seconds = 6;
    session.later(Seconds, [&session] {
        tellAsSystem(session, session.kept("basic")["name"].text() + "，欢迎来到墨崖。");
    });
}

void announceRoundLevel(Session& session) {
    const int level = session.level();
    if (level % 10 != 0) return;
    announce(session.server(), session.kept("basic")["name"].text() + "升到了" +
                                   std::to_string(level) + "级，崖上的名字又深了一分。");
}

}  // namespace

void announce(Server& server, const std::string& words) {
    for (const auto& session : server.sessions()) {
        if (session->playerId != 0) tellAsSystem(*session, words);
    }
}

void addHerald(Features& features) {
    features.atLogin(welcomeAloud);
    features.atRising(announceRoundLevel);
}

}  // namespace practice

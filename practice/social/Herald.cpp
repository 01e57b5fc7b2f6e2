/*
 * Sends system chat lines to one role or to all roles in play. The features' hooks bring in two of
 * them: a login leads to a delayed greeting for that role alone, a rise to a round level to a line
 * for everybody.
 */
#include "practice/social/Herald.h"

#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// Once the first scene has had time to load.
void welcomeAloud(Role& role) {
    constexpr double Seconds = 6;
    // The callback holds the role by reference and runs six seconds later, so it is tied to the
    // role's life.
    role.server().later(Seconds, engine::whileAlive(&role, [&role] {
                            tellAsSystem(role,
                                         role.kept("basic")["name"].text() + "，欢迎来到墨崖。");
                        }));
}

void announceRoundLevel(Role& role) {
    const int level = role.level();
    // Level 20 is announced, level 21 ends here.
    if (level % 10 != 0) return;
    announce(role.server(), role.kept("basic")["name"].text() + "升到了" + std::to_string(level) +
                                "级，崖上的名字又深了一分。");
}

}  // namespace

void announce(Server& server, const std::string& words) {
    for (Role* const role : server.rolesInPlay()) tellAsSystem(*role, words);
}

void tellAsSystem(Role& role, const std::string& words) {
    role.push(protocolno::CHAT_SYSTEM_PUBLISH, Value::table({{"message", words}}));
}

void addHerald(Features& features) {
    features.atLogin(welcomeAloud);
    features.atRising(announceRoundLevel);
}

}  // namespace practice

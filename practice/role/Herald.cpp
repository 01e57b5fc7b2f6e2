/*
 * Sends lines of the system to one player or to everybody in play. They all end in `tellAsSystem`,
 * some at once and some only after a wait for the town. A welcome at login takes the patient way,
 * while a new level is told right away.
 */
#include "practice/role/Herald.h"

#include <utility>

#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

void welcomeAloud(Role& role) {
    // Reads the mark and clears it in one step, so the notice comes once and the next login is
    // greeted as usual.
    if (std::exchange(role.player()->hasThrownOut, false)) {
        return tellInTown(role,
                          "账号只能在一处用，一处登录，另一处就掉线。各用各的账号，就能一起玩。");
    }
    tellInTown(role, role.kept("basic")["name"].text() +
                         (role.level() == 1 ? "，欢迎来到墨崖。" : "，回来就好。"));
}

}  // namespace

void announce(Server& server, const std::string& words) {
    for (Role* const role : server.rolesInPlay()) tellAsSystem(*role, words);
}

void tellInTown(Role& role, const std::string& words) {
    constexpr double Seconds = 6;
    // The role may be gone before the time is up; `whileAlive` ties the call to it, since the
    // lambda holds a mere reference. Outside a town it waits another six seconds, as often as it
    // takes.
    role.server().later(Seconds, engine::whileAlive(&role, [&role, words] {
                            role.seesTown() ? tellAsSystem(role, words) : tellInTown(role, words);
                        }));
}

void tellAsSystem(Role& role, const std::string& words) {
    role.push(protocolno::CHAT_SYSTEM_PUBLISH, Value::table({{"message", words}}));
}

void announceRise(Role& role, int levelBefore) {
    const int level = role.level();
    const std::string rise = "升到了" + std::to_string(level) + "级";
    // Whole tens are compared: 19 to 20 goes to everybody, 20 to 21 to the player alone. A leap
    // from 18 to 31 is announced once.
    if (level / 10 == levelBefore / 10) return tellAsSystem(role, "你" + rise + "。");
    announce(role.server(), role.kept("basic")["name"].text() + rise + "，崖上的名字又深了一分。");
}

void addHerald(Features& features) {
    features.atLogin(welcomeAloud);
}

}  // namespace practice

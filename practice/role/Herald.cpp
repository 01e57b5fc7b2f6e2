#include "practice/role/Herald.h"

#include "practice/scenes/Place.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

/// Once the town has had time to load; a newcomer is still far from it.
void welcomeAloud(Role& role) {
    constexpr double Seconds = 6;
    const bool isNew = role.level() == 1;
    role.server().later(Seconds, engine::whileAlive(&role, [&role, isNew] {
                            const Value town = role.kept("place")["map"];
                            const auto& place = role.where.place;
                            if (!place || town != Value(place->map())) return welcomeAloud(role);
                            tellAsSystem(role, role.kept("basic")["name"].text() +
                                                   (isNew ? "，欢迎来到墨崖。" : "，回来就好。"));
                        }));
}

}  // namespace

void announce(Server& server, const std::string& words) {
    for (Role* const role : server.rolesInPlay()) tellAsSystem(*role, words);
}

void tellAsSystem(Role& role, const std::string& words) {
    role.push(protocolno::CHAT_SYSTEM_PUBLISH, Value::table({{"message", words}}));
}

void announceRise(Role& role, int levelBefore) {
    const int level = role.level();
    const std::string rise = "升到了" + std::to_string(level) + "级";
    if (level / 10 == levelBefore / 10) return tellAsSystem(role, "你" + rise + "。");
    announce(role.server(), role.kept("basic")["name"].text() + rise + "，崖上的名字又深了一分。");
}

void addHerald(Features& features) {
    features.atLogin(welcomeAloud);
}

}  // namespace practice

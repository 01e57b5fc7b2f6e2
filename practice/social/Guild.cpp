/*
 * Answers a request about the guild's power with the id, power and name in the session's saved
 * `guild` value, which it reads and leaves as it was.
 */
#include "practice/server/Features.h"

namespace practice {

namespace {

void showPower(Session& session, const Request& request) {
    const Value guild = session.kept("guild");
    session.reply(request, msgno::GUILD_SHOW_POWER_SUCCESS,
                  Value::table({{"guild_id", guild["id"].whole()},
                                {"power", guild["power"].whole()},
                                {"guild_name", guild["name"].text()}}));
}

}  // namespace

void addGuild(Features& features) {
    features.inGame(protocolno::GUILD_SHOW_POWER, showPower);
}

}  // namespace practice

#include "src/state/social/DTGuild.h"

#include "src/base/NumberHelpers.h"
#include "src/base/Screens.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/state/role/DTRole.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

void store(const Value& guild) {
    auto& role = the<DTRole>();
    role.setGuildID(guild["guild_id"].whole());
    role.setGuildPower(whole(guild["power"]));
    role.setGuildName(guild["guild_name"].text());
}

}  // namespace

void DTGuild::registerMsg() {
    auto& line = the<GnetMgr>();
    line.reg(protocolno::GUILD_SHOW_POWER, callback<&DTGuild::recvGetGuildInfo>(this));
    line.reg(protocolno::GUILD_SEND_POWER_CHANGE, callback<&DTGuild::recvUpdateGuildInfo>(this));
}

void DTGuild::sendGetGuildInfo() {
    the<GnetMgr>().send(protocolno::GUILD_SHOW_POWER, Value::list({}),
                        callback<&DTGuild::recvGetGuildInfo>(this));
}

void DTGuild::recvGetGuildInfo(const Value& message) {
    if (message["r"].whole() == msgno::GUILD_SHOW_POWER_SUCCESS) store(message["p"]);
}

void DTGuild::recvUpdateGuildInfo(const Value& message) {
    const Value& guild = message["p"];
    if (guild["power"].isNothing() || guild["guild_id"].isNothing()) return;
    store(guild);
    if (auto* screen = openScreen<GuildScreen>("UISociatyAlreadyJoin")) {
        screen->beModifyPower(the<DTRole>().mGuildPower);
    }
}

}  // namespace game

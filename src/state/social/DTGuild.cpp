/*
 * Keeps guild, rank and guild name in DTRole in step with the server. News comes in three ways:
 * the answer to `sendGetGuildInfo`, pushes of a changed rank, and answers to the player's own
 * requests. Nearly all of it is written through `setStanding`, which also tells whether guild or
 * rank differ from before. When a request of the player stays unanswered, its outcome is unknown
 * and the standing is asked for anew.
 */
#include "src/state/social/DTGuild.h"

#include "src/base/NotifyMgr.h"
#include "src/base/NumberHelpers.h"
#include "src/base/Tips.h"
#include "src/net/GnetMgr.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"
#include "src/rules/growth/GuildRules.h"
#include "src/state/role/DTRole.h"
#include "src/state/social/ChatText.h"

namespace game {

using engine::callback;
using engine::the;
using engine::Value;

namespace {

/// Whether that is another guild or another rank.
bool setStanding(std::int64_t guild, int power, const std::string& name) {
    auto& role = the<DTRole>();
    // Must be compared before the setters overwrite the record. A different name alone does not
    // count as new.
    const bool isNew = role.guildID != guild || role.mGuildPower != power;
    role.setGuildID(guild);
    role.setGuildPower(power);
    role.setGuildName(tamed(name, LongestGuildName));
    return isNew;
}

bool store(const Value& guild) {
    const int power = whole(guild["power"]);
    // Whoever was sent away may be told from where.
    if (power == NoGuild) return setStanding(0, NoGuild, "");
    return setStanding(guild["guild_id"].whole(), power, guild["guild_name"].text());
}

}  // namespace

void DTGuild::registerMsg() {
    // Requests from before this login are dropped first.
    mRequests.clear();
    auto& line = the<GnetMgr>();
    line.reg(protocolno::GUILD_SHOW_POWER, callback<&DTGuild::recvGetGuildInfo>(this));
    line.reg(protocolno::GUILD_SEND_POWER_CHANGE, callback<&DTGuild::recvUpdateGuildInfo>(this));
    the<NotifyMgr>().unregWithObj(this);
    // The first asking waits until the role has entered.
    the<NotifyMgr>().reg(DTRole::ENTERED, callback<&DTGuild::sendGetGuildInfo>(this));
}

void DTGuild::sendGetGuildInfo() {
    the<GnetMgr>().send(protocolno::GUILD_SHOW_POWER, Value::list({}),
                        callback<&DTGuild::recvGetGuildInfo>(this));
}

void DTGuild::sendCreate(const std::string& name, Requests::Answer answered) {
    const Value wish = Value::table({{"guild_name", name}});
    // The name is captured by copy, since the answer may come when the caller's string is gone. It
    // is also what the record gets, as only the id is read from the answer.
    mRequests.send(protocolno::GUILD_CREATE, wish, [this, name, answered](const Value& answer) {
        if (isUnanswered(answer)) sendGetGuildInfo();
        // `setStanding` runs only after a success, and RANKED is pushed only if it changed
        // something.
        if (whole(answer["r"]) == msgno::GUILD_CREATE_SUCCESS &&
            setStanding(answer["p"]["guild_id"].whole(), President, name)) {
            the<NotifyMgr>().push(RANKED);
        }
        answered(answer);
    });
}

void DTGuild::sendAppoint(std::int64_t member, int power, Requests::Answer answered) {
    const Value wish = Value::table({{"guild_member_id", member}, {"power", power}});
    mRequests.send(protocolno::GUILD_UP_POWER, wish, [this, answered](const Value& answer) {
        if (isUnanswered(answer)) sendGetGuildInfo();
        const bool isGood = whole(answer["r"]) == msgno::GUILD_UP_POWER_SUCCESS;
        // Only handing over the presidency touches the player's own rank; other appointments
        // concern the member alone.
        if (isGood && whole(answer["p"]["power"]) == President) {
            the<DTRole>().setGuildPower(PlainMember);
        }
        answered(answer);
    });
}

void DTGuild::sendDeparture(int message, int success, Requests::Answer answered) {
    mRequests.send(message, Value::table(), [this, success, answered](const Value& answer) {
        if (isUnanswered(answer)) sendGetGuildInfo();
        // Pushes no RANKED; the asker learns of the departure through `answered`, which runs after
        // the record is emptied.
        if (whole(answer["r"]) == success) setStanding(0, NoGuild, "");
        answered(answer);
    });
}

void DTGuild::recvGetGuildInfo(const Value& message) {
    // Asks again for as long as no answer comes.
    if (isUnanswered(message)) return sendGetGuildInfo();
    if (whole(message["r"]) != msgno::GUILD_SHOW_POWER_SUCCESS) return;
    store(message["p"]);
    // Pushed after each successful answer, even if the standing is the same as before.
    the<NotifyMgr>().push(TOLD);
}

void DTGuild::recvUpdateGuildInfo(const Value& message) {
    const Value& guild = message["p"];
    if (guild["power"].isNothing() || guild["guild_id"].isNothing()) return;
    // Whoever leaves by himself is answered, and nobody has sent him away.
    const bool isLeaving = mRequests.isWaiting(protocolno::GUILD_EXIT_MEMBER) ||
                           mRequests.isWaiting(protocolno::GUILD_DISSOLVE);
    // `role` is a reference and shows the new standing once `store` has run, so the old one,
    // including the name, is copied beforehand.
    const DTRole& role = the<DTRole>();
    const bool wasAlone = role.guildID == 0;
    const bool hadRank = role.mGuildPower != NoGuild;
    const std::string former = role.mGuildName;
    // `store` comes first in the condition, so the record is updated even when the player is
    // leaving and no tip is due.
    if (!store(guild) || isLeaving) return;
    // The president has founded it himself.
    if (wasAlone && role.mGuildPower > President) {
        the<Tips>().showRoleTips({{"你已加入公会 "}, {role.mGuildName, colors::Yellow}}, LongTip);
    } else if (!wasAlone && role.guildID == 0) {
        the<Tips>().showRoleTips({{"你已不在公会 "}, {former, colors::Yellow}}, LongTip);
    } else if (const std::string title = titleOfPower(role.mGuildPower);
               hadRank && !title.empty()) {
        the<Tips>().showRoleTips({{"你被任命为"}, {title, colors::Yellow}}, LongTip);
    }
    the<NotifyMgr>().push(RANKED);
}

}  // namespace game

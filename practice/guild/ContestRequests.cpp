// What clients ask about the contest of the guilds.

#include "practice/guild/Contest.h"
#include "practice/guild/GuildFight.h"
#include "practice/role/Reward.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// A role without a guild is not refused here: it gets the status and the time as well, with
// can_get_tax false. The null check has to come first, because isTaxDue needs a guild.
void showContest(Role& role, const Request& request) {
    Server& server = role.server();
    const Contest& contest = Contest::of(server);
    const Guild* guild = server.shared<Guilds>().of(role.id);
    request.reply(msgno::SUCCESS,
                  Value::table({{"status", contest.status()},
                                {"time", server.calendar().now()},
                                {"can_get_tax", guild != nullptr && contest.isTaxDue(*guild)}}));
}

void showBracket(Role& role, const Request& request) {
    request.reply(msgno::SUCCESS, Contest::of(role.server()).bracket());
}

void showEntrants(Role& role, const Request& request) {
    const Contest& contest = Contest::of(role.server());
    Value list = Value::list({});
    for (const Guild* guild : contest.entrants()) {
        list.append(Value::table({{"status", 1}, {"guild_name", guild->name}}));
    }
    // Null for a role without a guild, whose own status is then 0, the same as for a guild that
    // has not signed up.
    const Guild* own = role.server().shared<Guilds>().of(role.id);
    const Value self = Value::table({{"status", own && contest.hasSignedUp(*own) ? 1 : 0}});
    request.reply(msgno::SUCCESS, Value::table({{"list", list}, {"self_info", self}}));
}

/// That is the president's to do, but a resident does it for any member who asks.
void signUpGuild(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    // guildOfAsker has already sent the refusal when it gives null, so a reply here would be a
    // second answer.
    if (guild == nullptr) return;
    if (!guild->isRunByResidents() && guild->president() != role.id) {
        return request.reply(msgno::GUILD_NO_RIGHT);
    }
    request.reply(Contest::of(role.server()).signUp(*guild));
}

/// Gets no answer: whoever may enter is taken there.
void enterContest(Role& role, const Request&) {
    const Guild* guild = role.server().shared<Guilds>().of(role.id);
    const auto fight = guild != nullptr ? Contest::of(role.server()).fightOf(*guild) : nullptr;
    // Without a guild, or when the guild has no part in the stage being prepared, there is no
    // fight and the request ends silently, as it does when refusalOf gives anything but SUCCESS.
    if (fight && fight->refusalOf(role) == msgno::SUCCESS) fight->admit(role);
}

void claimTax(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    Contest& contest = Contest::of(role.server());
    if (!contest.isTaxDue(*guild)) return request.reply(msgno::GUILD_NO_TAX);
    // The mark is set before anything is given, and it lies on the contest's record, not on the
    // role. A plain member may ask as well as the president; the whole tax_award goes to the role
    // that asked.
    contest.noteTaxPaid();
    const std::vector<game::ItemCount> tax = itemsOf(contestRules(role.tables()).tax_award);
    give(role, tax, {});
    request.reply(msgno::SUCCESS);
    tellGained(role, tax);
}

}  // namespace

void addGuildContest(Features& features) {
    features.inGame(protocolno::GUILD_BLOOD_GET_INFO, showContest);
    features.inGame(protocolno::GUILD_BLOOD_FIGHT_TEAM, showBracket);
    features.inGame(protocolno::GUILD_BLOOD_SHOW_LIST, showEntrants);
    features.inGame(protocolno::GUILD_BLOOD_SIGN_UP, signUpGuild);
    features.inGame(protocolno::GUILD_BLOOD_READY_BATTLE, enterContest);
    features.inGame(protocolno::GUILD_GET_TAX, claimTax);
}

}  // namespace practice

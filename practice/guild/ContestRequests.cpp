// What clients ask about the contest of the guilds.

#include "practice/guild/Contest.h"
#include "practice/guild/GuildFight.h"
#include "practice/role/Reward.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

void showContest(Session& session, const Request& request) {
    Server& server = session.server();
    const Contest& contest = Contest::of(server);
    const Guild* guild = server.shared<Guilds>().of(session.playerId);
    session.reply(request, msgno::SUCCESS,
                  Value::table({{"status", contest.status()},
                                {"time", server.calendar().now()},
                                {"can_get_tax", guild != nullptr && contest.isTaxDue(*guild)}}));
}

void showBracket(Session& session, const Request& request) {
    session.reply(request, msgno::SUCCESS, Contest::of(session.server()).bracket());
}

void showEntrants(Session& session, const Request& request) {
    const Contest& contest = Contest::of(session.server());
    Value list = Value::list({});
    for (const Guild* guild : contest.entrants()) {
        list.append(Value::table({{"status", 1}, {"guild_name", guild->name}}));
    }
    const Guild* own = session.server().shared<Guilds>().of(session.playerId);
    const Value self = Value::table({{"status", own && contest.hasSignedUp(*own) ? 1 : 0}});
    session.reply(request, msgno::SUCCESS, Value::table({{"list", list}, {"self_info", self}}));
}

/// That is the president's to do, but a resident does it for any member who asks.
void signUpGuild(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request);
    if (guild == nullptr) return;
    if (!guild->isRunByResidents() && guild->president() != session.playerId) {
        return session.reply(request, msgno::GUILD_NO_RIGHT);
    }
    session.reply(request, Contest::of(session.server()).signUp(*guild));
}

void enterContest(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request);
    if (guild == nullptr) return;
    const auto fight = Contest::of(session.server()).fightOf(*guild);
    if (!fight) return session.reply(request, msgno::GUILD_BLOOD_CLOSED);
    fight->enter(session, request);
}

void claimTax(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request);
    if (guild == nullptr) return;
    Contest& contest = Contest::of(session.server());
    if (!contest.isTaxDue(*guild)) return session.reply(request, msgno::GUILD_NO_TAX);
    contest.noteTaxPaid();
    give(session, itemsOf(contestRules(session.tables()).tax_award), {});
    session.reply(request, msgno::SUCCESS);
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

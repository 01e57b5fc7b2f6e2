// Finding, founding, joining and leaving a guild, and who has which rank in it.

#include <algorithm>

#include "engine/text/Utf8.h"
#include "practice/bag/Belongings.h"
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/role/Herald.h"
#include "practice/role/Purse.h"
#include "practice/server/Server.h"
#include "src/base/StringHelpers.h"

namespace practice {

namespace {

// All handlers reach the guilds through this one register shared on the server, so what one role
// changes is what the next one finds.
Guilds& registerOf(Role& role) {
    return role.server().shared<Guilds>();
}

void showStanding(Role& role, const Request& request) {
    request.reply(msgno::GUILD_SHOW_POWER_SUCCESS, registerOf(role).standingOf(role.id));
}

// Without a guild

Value listEntryOf(Role& role, const Guild& guild) {
    Server& server = role.server();
    // "common" tells whether the asking role has already applied here. An applicant stands in the
    // map once at the most, so the count is 0 or 1.
    return Value::table({{"guild_name", guild.name},
                         {"guild_lv", guild.level(server.tables())},
                         {"guild_num_n", guild.members.size()},
                         {"guild_num", guild.capacity(server.tables())},
                         {"president_name", nameOf(server, guild.president())},
                         {"common", guild.applicants.count(role.id)}});
}

void countGuilds(Role& role, const Request& request) {
    request.reply(msgno::GUILD_SHOW_NUM_SUCCESS,
                  Value::table({{"num", registerOf(role).all().size()}}));
}

void listGuilds(Role& role, const Request& request) {
    // The places count from 1 and both ends belong to the page: "begin" 11 and "tail" 20 give the
    // eleventh to the twentieth guild. A "tail" before "begin" gives an empty page.
    const int first = whole(request.payload["begin"]);
    const int last = whole(request.payload["tail"]);
    Value page = Value::table();
    int place = 0;
    for (const auto& [id, guild] : registerOf(role).all()) {
        // The place must grow for each guild, whether shown or not, so it is counted in the first
        // half of the condition, which is evaluated in each round.
        if (++place >= first && place <= last) page.set(id, listEntryOf(role, guild));
    }
    request.reply(msgno::GUILD_SHOW_SUCCESS, Value::table({{"guild", page}}));
}

void searchGuild(Role& role, const Request& request) {
    const Guild* guild = registerOf(role).named(request.payload["guild_name"].text());
    if (guild == nullptr) return request.reply(msgno::GUILD_NOT_FOUND);
    // The answer has the form of listGuilds(), a table under the guild's id, here with a single
    // entry.
    const Value found = Value::table({{guild->id, listEntryOf(role, *guild)}});
    request.reply(msgno::GUILD_GET_GUILD_FROM_ID_SUCCESS, Value::table({{"guild", found}}));
}

/// Why the role can't enter a guild that asks for this level; SUCCESS when it can.
int hindranceOf(Role& role, int level) {
    // Membership is asked before level, so a member of too low a level hears that it is in a
    // guild. The result is itself the message number that foundGuild() sends back.
    if (registerOf(role).of(role.id) != nullptr) return msgno::GUILD_ALREADY_IN;
    return role.level() < level ? msgno::SCENE_NOT_LEV : msgno::SUCCESS;
}

/// Gets no answer: whoever is admitted hears of that.
void applyToGuild(Role& role, const Request& request) {
    const Guild* guild = registerOf(role).find(request.payload["guild_id"].whole());
    const bool isOpen = guild != nullptr && !guild->isFull(role.tables());
    if (!isOpen || hindranceOf(role, game::GuildJoiningLevel) != msgno::SUCCESS) return;
    // The register hands out guilds as const, and change() lends one that can be altered.
    // try_emplace keeps the time of a first application, so asking again does not restart the wait
    // after which a residents' guild admits.
    registerOf(role).change(
        *guild, [&](Guild& changed) { changed.applicants.try_emplace(role.id, role.now()); });
}

bool isGuildName(const std::string& name) {
    const std::u32string characters = engine::decodeUtf8(name);
    // Characters beyond "~" count twice, as they are drawn about twice as wide. "青竹帮" has three
    // characters, all of them wide, and so takes 3 + 3 = 6 of the permitted length.
    const auto wide = std::ranges::count_if(characters, [](char32_t one) { return one > U'~'; });
    return game::isLegible(name) && std::ssize(characters) + wide <= game::LongestGuildName;
}

void foundGuild(Role& role, const Request& request) {
    const std::string name = request.payload["guild_name"].text();
    const int hindrance = hindranceOf(role, game::GuildFoundingLevel);
    if (hindrance != msgno::SUCCESS) return request.reply(hindrance);
    // All that can be refused without touching the role's belongings is refused before this point,
    // so a bad or taken name costs neither token nor money.
    if (!isGuildName(name) || registerOf(role).named(name) != nullptr) {
        return request.reply(msgno::GUILD_GUILD_NAME_ERROR);
    }
    Belongings items(role);
    // Token and money must both be there. The token is spent in items first, but settle() follows
    // only when pay() has succeeded, so a role short of money leaves before that spending is
    // settled.
    if (!items.spend({game::GuildToken}, 1)) return request.reply(msgno::SKILL_NOT_ITEM);
    if (!pay(role, "money", game::GuildFoundingPrice)) {
        return request.reply(msgno::SCENE_NOT_MONEY);
    }
    items.settle();
    const Guild& guild = registerOf(role).found(name, role.id);
    request.reply(msgno::GUILD_CREATE_SUCCESS, Value::table({{"guild_id", guild.id}}));
    announce(role.server(), "公会“" + name + "”今日开张，广邀各路侠士！");
}

// Members

void listMembers(Role& role, const Request& request) {
    // A null guild means that the asker has no right to ask this, and the handler ends without an
    // answer of its own. The other handlers for members use the same gate, some of them with the
    // lowest rank that may pass.
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    Value members = Value::list({});
    for (const auto& [id, member] : guild->members) {
        Value card = cardOf(role.server(), id);
        card.set("guild_con", member.contribution).set("guild_con_day", member.contribution);
        members.append(card.set("power", member.power));
    }
    request.reply(msgno::GUILD_SHOW_MENBER_POWER_SUCCESS,
                  Value::table({{"guild_member", members}}));
}

void appointMember(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request, game::President);
    if (guild == nullptr) return;
    const std::int64_t id = request.payload["guild_member_id"].whole();
    // Ranks are numbers that fall as the rank rises: President is the smallest and PlainMember the
    // largest. A power outside of these leaves the optional empty.
    const auto power = game::wholeIn(request.payload["power"], game::President, game::PlainMember);
    // Whoever holds the president's rank can't be given another one here, so presidents can't
    // demote themselves and leave the guild without a head.
    if (!power || guild->powerOf(id) <= game::President) return request.reply(msgno::FAILED);
    registerOf(role).appoint(*guild, id, *power);
    request.reply(msgno::GUILD_UP_POWER_SUCCESS,
                  Value::table({{"player_id", id}, {"power", *power}}));
}

void expelMember(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request, game::President);
    if (guild == nullptr) return;
    const std::int64_t id = request.payload["targe_id"].whole();
    // This keeps presidents from expelling themselves, which would leave the others without one.
    if (guild->powerOf(id) <= game::President) return request.reply(msgno::FAILED);
    registerOf(role).release(id);
    // The standing is told after the release, so the expelled one hears of the state without a
    // guild and not of the old one.
    registerOf(role).tellStanding(id);
    request.reply(msgno::GUILD_DELETE_MENBER_SUCCESS);
}

void leaveGuild(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request);
    if (guild == nullptr) return;
    // A president can't walk out on the others. What remains is dissolveGuild(), which wants
    // everybody else gone first.
    if (guild->president() == role.id) return request.reply(msgno::FAILED);
    registerOf(role).release(role.id);
    request.reply(msgno::GUILD_EXIT_GUILD_SUCCESS);
}

void dissolveGuild(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request, game::President);
    if (guild == nullptr) return;
    // The asker is the president and a member, so a size of 1 means that nobody else is left. With
    // that, dissolving is the same release() as leaving.
    if (guild->members.size() > 1) return request.reply(msgno::FAILED);
    registerOf(role).release(role.id);
    request.reply(msgno::SUCCESS);
}

// Applications

void listApplicants(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request, game::Elder);
    if (guild == nullptr) return;
    Value cards = Value::list({});
    for (const auto& [id, since] : guild->applicants) cards.append(cardOf(role.server(), id));
    request.reply(msgno::GUILD_SHOW_APPLY_SUCCESS, Value::table({{"apply", cards}}));
}

void approveApplicant(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request, game::Elder);
    if (guild == nullptr) return;
    const std::int64_t id = request.payload["targe_id"].whole();
    // A role may apply to several guilds, since applyToGuild() asks only that it is in none yet.
    // Another guild may therefore have admitted it while its application still stands here.
    if (registerOf(role).of(id) != nullptr) return request.reply(msgno::GUILD_ALREADY_IN);
    if (!guild->applicants.contains(id)) return request.reply(msgno::FAILED);
    // There was room when the role applied, but others may have been admitted since, so it is
    // asked again right before admit().
    if (guild->isFull(role.tables())) return request.reply(msgno::GUILD_FULL);
    registerOf(role).admit(*guild, id);
    request.reply(msgno::GUILD_APPLY_TO_GUILD_SUCCESS);
}

void clearApplicants(Role& role, const Request& request) {
    const Guild* guild = guildOfAsker(role, request, game::Elder);
    if (guild == nullptr) return;
    // Nobody is barred by this: applyToGuild() looks only at level, room and membership, so those
    // who are cleared away may apply again.
    registerOf(role).change(*guild, [](Guild& changed) { changed.applicants.clear(); });
    request.reply(msgno::GUILD_EMPTY_APPLY_SUCCESS);
}

}  // namespace

void addGuildMembership(Features& features) {
    features.inGame(protocolno::GUILD_SHOW_POWER, showStanding);
    features.inGame(protocolno::GUILD_SHOW_NUM, countGuilds);
    features.inGame(protocolno::GUILD_SHOW_GUILD_LIST, listGuilds);
    features.inGame(protocolno::GUILD_SHOW_FORM_ID, searchGuild);
    features.inGame(protocolno::GUILD_APPLY_GUILD, applyToGuild);
    features.inGame(protocolno::GUILD_CREATE, foundGuild);
    features.inGame(protocolno::GUILD_SHOW_MEMBER_POWER, listMembers);
    features.inGame(protocolno::GUILD_UP_POWER, appointMember);
    features.inGame(protocolno::GUILD_DELETE_MEMBER, expelMember);
    features.inGame(protocolno::GUILD_EXIT_MEMBER, leaveGuild);
    features.inGame(protocolno::GUILD_DISSOLVE, dissolveGuild);
    features.inGame(protocolno::GUILD_SHOW_APPLY_LIST, listApplicants);
    // Two numbers look alike: GUILD_APPLY_GUILD is a role that asks to enter, GUILD_APPLY_TO_GUILD
    // is an elder who lets one in.
    features.inGame(protocolno::GUILD_APPLY_TO_GUILD, approveApplicant);
    features.inGame(protocolno::GUILD_EMPTY_APPLY_LIST, clearApplicants);
}

}  // namespace practice

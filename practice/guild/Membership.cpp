// Finding, founding, joining and leaving a guild, and who has which rank in it.

#include <algorithm>

#include "engine/text/Utf8.h"
#include "practice/bag/Belongings.h"
#include "practice/guild/Guilds.h"
#include "practice/residents/Residents.h"
#include "practice/role/Purse.h"
#include "practice/server/Server.h"
#include "practice/social/Herald.h"
#include "src/base/StringHelpers.h"

namespace practice {

namespace {

Guilds& registerOf(Session& session) {
    return session.server().shared<Guilds>();
}

void showStanding(Session& session, const Request& request) {
    session.reply(request, msgno::GUILD_SHOW_POWER_SUCCESS,
                  registerOf(session).standingOf(session.playerId));
}

// Without a guild

Value listEntryOf(Session& session, const Guild& guild) {
    Server& server = session.server();
    return Value::table({{"guild_name", guild.name},
                         {"guild_lv", guild.level(server.tables())},
                         {"guild_num_n", guild.members.size()},
                         {"guild_num", guild.capacity(server.tables())},
                         {"president_name", nameOf(server, guild.president())},
                         {"common", guild.applicants.count(session.playerId)}});
}

void countGuilds(Session& session, const Request& request) {
    session.reply(request, msgno::GUILD_SHOW_NUM_SUCCESS,
                  Value::table({{"num", registerOf(session).all().size()}}));
}

void listGuilds(Session& session, const Request& request) {
    const int first = whole(request.payload["begin"]);
    const int last = whole(request.payload["tail"]);
    Value page = Value::table();
    int place = 0;
    for (const auto& [id, guild] : registerOf(session).all()) {
        if (++place >= first && place <= last) page.set(id, listEntryOf(session, guild));
    }
    session.reply(request, msgno::GUILD_SHOW_SUCCESS, Value::table({{"guild", page}}));
}

void searchGuild(Session& session, const Request& request) {
    const Guild* guild = registerOf(session).named(request.payload["guild_name"].text());
    if (guild == nullptr) return session.reply(request, msgno::GUILD_NOT_FOUND);
    const Value found = Value::table({{guild->id, listEntryOf(session, *guild)}});
    session.reply(request, msgno::GUILD_GET_GUILD_FROM_ID_SUCCESS,
                  Value::table({{"guild", found}}));
}

/// Why the role can't enter a guild that asks for this level; SUCCESS when it can.
int hindranceOf(Session& session, int level) {
    if (registerOf(session).of(session.playerId) != nullptr) return msgno::GUILD_ALREADY_IN;
    return session.level() < level ? msgno::SCENE_NOT_LEV : msgno::SUCCESS;
}

void applyToGuild(Session& session, const Request& request) {
    const Guild* guild = registerOf(session).find(request.payload["guild_id"].whole());
    if (guild == nullptr) return session.reply(request, msgno::GUILD_NOT_FOUND);
    const int hindrance = hindranceOf(session, game::GuildJoiningLevel);
    if (hindrance != msgno::SUCCESS) return session.reply(request, hindrance);
    if (guild->isFull(session.tables())) return session.reply(request, msgno::GUILD_FULL);
    registerOf(session).change(*guild, [&](Guild& changed) {
        changed.applicants.try_emplace(session.playerId, session.now());
    });
    session.reply(request, msgno::SUCCESS);
}

bool isGuildName(const std::string& name) {
    const std::u32string characters = engine::decodeUtf8(name);
    const auto wide = std::ranges::count_if(characters, [](char32_t one) { return one > U'~'; });
    return game::isLegible(name) && std::ssize(characters) + wide <= game::LongestGuildName;
}

void foundGuild(Session& session, const Request& request) {
    const std::string name = request.payload["guild_name"].text();
    const int hindrance = hindranceOf(session, game::GuildFoundingLevel);
    if (hindrance != msgno::SUCCESS) return session.reply(request, hindrance);
    if (!isGuildName(name) || registerOf(session).named(name) != nullptr) {
        return session.reply(request, msgno::GUILD_GUILD_NAME_ERROR);
    }
    Belongings items(session);
    if (!items.spend({game::GuildToken}, 1)) return session.reply(request, msgno::SKILL_NOT_ITEM);
    if (!pay(session, "money", game::GuildFoundingPrice)) {
        return session.reply(request, msgno::SCENE_NOT_MONEY);
    }
    items.settle();
    const Guild& guild = registerOf(session).found(name, session.playerId);
    session.reply(request, msgno::GUILD_CREATE_SUCCESS, Value::table({{"guild_id", guild.id}}));
    announce(session.server(), "公会「" + name + "」今日开张，广邀各路侠士！");
}

// Members

void listMembers(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request);
    if (guild == nullptr) return;
    Value members = Value::list({});
    for (const auto& [id, member] : guild->members) {
        Value card = cardOf(session.server(), id);
        card.set("guild_con", member.contribution).set("guild_con_day", member.contribution);
        members.append(card.set("power", member.power));
    }
    session.reply(request, msgno::GUILD_SHOW_MENBER_POWER_SUCCESS,
                  Value::table({{"guild_member", members}}));
}

void appointMember(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request, game::President);
    if (guild == nullptr) return;
    const std::int64_t id = request.payload["guild_member_id"].whole();
    const auto power = game::wholeIn(request.payload["power"], game::President, game::PlainMember);
    if (!power || guild->powerOf(id) <= game::President)
        return session.reply(request, msgno::FAILED);
    registerOf(session).appoint(*guild, id, *power);
    session.reply(request, msgno::GUILD_UP_POWER_SUCCESS,
                  Value::table({{"player_id", id}, {"power", *power}}));
}

void expelMember(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request, game::President);
    if (guild == nullptr) return;
    const std::int64_t id = request.payload["targe_id"].whole();
    if (guild->powerOf(id) <= game::President) return session.reply(request, msgno::FAILED);
    registerOf(session).release(id);
    registerOf(session).tellStanding(id);
    session.reply(request, msgno::GUILD_DELETE_MENBER_SUCCESS);
}

void leaveGuild(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request);
    if (guild == nullptr) return;
    if (guild->president() == session.playerId) return session.reply(request, msgno::FAILED);
    registerOf(session).release(session.playerId);
    session.reply(request, msgno::GUILD_EXIT_GUILD_SUCCESS);
}

void dissolveGuild(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request, game::President);
    if (guild == nullptr) return;
    if (guild->members.size() > 1) return session.reply(request, msgno::FAILED);
    registerOf(session).release(session.playerId);
    session.reply(request, msgno::SUCCESS);
}

// Applications

void listApplicants(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request, game::Elder);
    if (guild == nullptr) return;
    Value cards = Value::list({});
    for (const auto& [id, since] : guild->applicants) cards.append(cardOf(session.server(), id));
    session.reply(request, msgno::GUILD_SHOW_APPLY_SUCCESS, Value::table({{"apply", cards}}));
}

void approveApplicant(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request, game::Elder);
    if (guild == nullptr) return;
    const std::int64_t id = request.payload["targe_id"].whole();
    if (registerOf(session).of(id) != nullptr)
        return session.reply(request, msgno::GUILD_ALREADY_IN);
    if (!guild->applicants.contains(id)) return session.reply(request, msgno::FAILED);
    if (guild->isFull(session.tables())) return session.reply(request, msgno::GUILD_FULL);
    registerOf(session).admit(*guild, id);
    session.reply(request, msgno::GUILD_APPLY_TO_GUILD_SUCCESS);
}

void clearApplicants(Session& session, const Request& request) {
    const Guild* guild = guildOfAsker(session, request, game::Elder);
    if (guild == nullptr) return;
    registerOf(session).change(*guild, [](Guild& changed) { changed.applicants.clear(); });
    session.reply(request, msgno::GUILD_EMPTY_APPLY_SUCCESS);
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
    features.inGame(protocolno::GUILD_APPLY_TO_GUILD, approveApplicant);
    features.inGame(protocolno::GUILD_EMPTY_APPLY_LIST, clearApplicants);
}

}  // namespace practice

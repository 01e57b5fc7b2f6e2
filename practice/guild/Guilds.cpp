#include "practice/guild/Guilds.h"

#include <algorithm>

#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Chat.h"
#include "practice/social/Letters.h"

namespace practice {

namespace {

constexpr int AdmissionLetter = 4;

void noteGuild(Session& session, std::int64_t id) {
    session.keep("guild", id != 0 ? Value::table({{"id", id}}) : Value());
    session.keep("basic", session.kept("basic").set("guildID", id));
}

}  // namespace

Guilds::Guilds(Server& server) : mServer(server) {
    Value& saved = server.world().common("guilds");
    if (!saved.isTable()) {
        for (const Guild& guild : residentGuilds(server.tables()))
            saved.set(guild.id, guild.saved());
    }
    for (const auto& [id, record] : saved.entries()) {
        mGuilds[id.whole()] = Guild::read(id.whole(), record);
    }
}

const Guild* Guilds::find(std::int64_t id) const {
    return mGuilds.contains(id) ? &mGuilds.at(id) : nullptr;
}

const Guild* Guilds::named(const std::string& name) const {
    for (const auto& [id, guild] : mGuilds) {
        if (guild.name == name) return &guild;
    }
    return nullptr;
}

const Guild* Guilds::of(std::int64_t role) const {
    for (const auto& [id, guild] : mGuilds) {
        if (guild.members.contains(role)) return &guild;
    }
    return nullptr;
}

void Guilds::change(const Guild& guild, const std::function<void(Guild&)>& how) {
    how(mGuilds.at(guild.id));
    mServer.world().common("guilds").set(guild.id, guild.saved());
}

const Guild& Guilds::found(const std::string& name, std::int64_t founder) {
    const std::int64_t id = mServer.world().newId();
    const Guild& guild = mGuilds[id] = {.id = id, .name = name};
    enrol(guild, founder, game::President);
    return guild;
}

void Guilds::admit(const Guild& guild, std::int64_t role) {
    enrol(guild, role, game::PlainMember);
    tellStanding(role);
    workOn(role, [&](Session& session) { sendNote(session, AdmissionLetter, guild.name); });
    proclaim(guild, role, "加入了公会");
}

void Guilds::enrol(const Guild& guild, std::int64_t role, int power) {
    withdrawApplications(role);
    change(guild, [&](Guild& changed) { changed.members[role] = {.power = power}; });
    workOn(role, [&](Session& session) {
        noteGuild(session, guild.id);
        beginGuildQuests(session);
    });
}

void Guilds::appoint(const Guild& guild, std::int64_t role, int power) {
    change(guild, [&](Guild& changed) {
        const std::int64_t former = changed.president();
        if (power == game::President && former != 0) {
            changed.members.at(former).power = game::PlainMember;
        }
        changed.members.at(role).power = power;
    });
    tellStanding(role);
}

void Guilds::release(std::int64_t role) {
    withdrawApplications(role);
    const Guild* guild = of(role);
    if (guild == nullptr) return;
    change(*guild, [&](Guild& changed) { changed.members.erase(role); });
    workOn(role, [](Session& session) {
        endGuildQuests(session);
        noteGuild(session, 0);
    });
    if (guild->members.empty()) {
        const std::int64_t id = guild->id;
        mServer.world().common("guilds").set(id, {});
        mGuilds.erase(id);
        return;
    }
    proclaim(*guild, role, "离开了公会");
    if (guild->president() != 0) return;
    const auto heir = std::ranges::min_element(guild->members, {},
                                               [](const auto& one) { return one.second.power; });
    appoint(*guild, heir->first, game::President);
}

void Guilds::withdrawApplications(std::int64_t role) {
    for (const auto& [id, guild] : mGuilds) {
        if (!guild.applicants.contains(role)) continue;
        change(guild, [role](Guild& changed) { changed.applicants.erase(role); });
    }
}

Value Guilds::standingOf(std::int64_t role) const {
    const Guild none;
    const Guild* const own = of(role);
    const Guild& guild = own != nullptr ? *own : none;
    return Value::table(
        {{"guild_id", guild.id}, {"power", guild.powerOf(role)}, {"guild_name", guild.name}});
}

void Guilds::tellStanding(std::int64_t role) const {
    if (Session* const session = mServer.playing(role)) {
        session->push(protocolno::GUILD_SEND_POWER_CHANGE, standingOf(role));
    }
}

void Guilds::proclaim(const Guild& guild, std::int64_t role, const std::string& whatHeDid) const {
    sayInGuild(mServer, guild.id, 0, nameOf(mServer, role) + whatHeDid);
}

void Guilds::workOn(std::int64_t role, const std::function<void(Session&)>& work) {
    if (Residents::has(role)) return;
    if (Session* const session = mServer.playing(role)) return work(*session);
    Session absent(mServer, role, Session::Absent{});
    work(absent);
}

const Guild* guildOfAsker(Session& session, const Request& request, int power) {
    const Guild* guild = session.server().shared<Guilds>().of(session.playerId);
    if (guild != nullptr && guild->powerOf(session.playerId) <= power) return guild;
    session.reply(request, guild != nullptr ? msgno::GUILD_NO_RIGHT : msgno::GUILD_NOT_FOUND);
    return nullptr;
}

}  // namespace practice

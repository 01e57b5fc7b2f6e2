/*
 * Keeps every guild in memory and writes each change through to the world's saved "guilds" record.
 * All changes to an existing guild pass through change, which alters the entry and then saves it.
 * Joining and leaving also update the role's own record and its guild quests, after the register
 * has changed. Clients and the guild's chat are told last, because what they are told is read from
 * the register.
 */
#include "practice/guild/Guilds.h"

#include <algorithm>

#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/social/Chat.h"
#include "practice/social/Mail.h"

namespace practice {

namespace {

constexpr int AdmissionLetter = 4;

void noteGuild(Role& role, std::int64_t id) {
    // The guild is noted in two places, and both must change together. Without a guild, "guild"
    // holds an empty value and "basic" holds guildID 0.
    role.keep("guild", id != 0 ? Value::table({{"id", id}}) : Value());
    role.keep("basic", role.kept("basic").set("guildID", id));
}

}  // namespace

Guilds::Guilds(Server& server) : mServer(server) {
    Value& saved = server.world().common("guilds");
    // Only a world that has no such record yet gets the residents' guilds. They are saved first
    // and then read back by the same loop as in any later start.
    if (!saved.isTable()) {
        for (const Guild& guild : residentGuilds(server.tables()))
            saved.set(guild.id, guild.saved());
    }
    for (const auto& [id, record] : saved.entries()) {
        mGuilds[id.whole()] = Guild::read(id.whole(), record);
    }
}

const Guild* Guilds::find(std::int64_t id) const {
    // A map's entries stay where they are when others come or go, so the pointer holds until this
    // guild itself is erased.
    return mGuilds.contains(id) ? &mGuilds.at(id) : nullptr;
}

const Guild* Guilds::named(const std::string& name) const {
    for (const auto& [id, guild] : mGuilds) {
        if (guild.name == name) return &guild;
    }
    return nullptr;
}

const Guild* Guilds::of(std::int64_t roleId) const {
    for (const auto& [id, guild] : mGuilds) {
        if (guild.members.contains(roleId)) return &guild;
    }
    return nullptr;
}

void Guilds::change(const Guild& guild, const std::function<void(Guild&)>& how) {
    // `guild` must be the register's own entry, as find, named and of give it. The change is made
    // to the entry with that id, but `guild` is what gets saved, so a copy would save the old
    // state.
    how(mGuilds.at(guild.id));
    mServer.world().common("guilds").set(guild.id, guild.saved());
}

const Guild& Guilds::found(const std::string& name, std::int64_t founder) {
    const std::int64_t id = mServer.world().newId();
    const Guild& guild = mGuilds[id] = {.id = id, .name = name};
    // The entry must be in the register before this, since enrol changes it by its id. That also
    // saves the new guild for the first time.
    enrol(guild, founder, game::President);
    return guild;
}

void Guilds::admit(const Guild& guild, std::int64_t roleId) {
    enrol(guild, roleId, game::PlainMember);
    tellStanding(roleId);
    workOn(mServer, roleId,
           [&](Role& role) { sendMail(role, AdmissionLetter, {}, {}, {guild.name}); });
    proclaim(guild, roleId, "加入了公会");
}

void Guilds::enrol(const Guild& guild, std::int64_t roleId, int power) {
    // Ends the applications everywhere, the one to this guild included. The role must not belong
    // to another guild: nothing here takes it out of one, and `of` would give only the first that
    // has it.
    withdrawApplications(roleId);
    change(guild, [&](Guild& changed) { changed.members[roleId] = {.power = power}; });
    workOn(mServer, roleId, [&](Role& role) {
        noteGuild(role, guild.id);
        beginGuildQuests(role);
    });
}

void Guilds::appoint(const Guild& guild, std::int64_t roleId, int power) {
    change(guild, [&](Guild& changed) {
        const std::int64_t former = changed.president();
        if (power == game::President && former != 0) {
            // The demotion comes before the promotion, so appointing the one who is already
            // president leaves him president. Both ranks change in one step, and the guild is not
            // saved with two presidents.
            changed.members.at(former).power = game::PlainMember;
        }
        // Throws for who is no member, so the role has to be enrolled first.
        changed.members.at(roleId).power = power;
    });
    tellStanding(roleId);
}

void Guilds::release(std::int64_t roleId) {
    withdrawApplications(roleId);
    const Guild* guild = of(roleId);
    if (guild == nullptr) return;
    change(*guild, [&](Guild& changed) { changed.members.erase(roleId); });
    workOn(mServer, roleId, [](Role& role) {
        noteGuild(role, 0);
        endGuildQuests(role);
    });
    if (guild->members.empty()) {
        // The id is copied because `guild` points into the entry that is erased next.
        const std::int64_t id = guild->id;
        mServer.world().common("guilds").set(id, {});
        mGuilds.erase(id);
        return;
    }
    proclaim(*guild, roleId, "离开了公会");
    if (guild->president() != 0) return;
    const auto heir = std::ranges::min_element(guild->members, {}, [](const auto& one) {
        // The smallest pair wins: players (false) before residents (true), then the lowest power
        // number, which is the highest rank. A plain player thus goes before a resident of higher
        // rank. Among equals the lowest role id is taken, as the map is in that order.
        return std::pair(Residents::has(one.first), one.second.power);
    });
    appoint(*guild, heir->first, game::President);
}

void Guilds::withdrawApplications(std::int64_t roleId) {
    for (const auto& [id, guild] : mGuilds) {
        if (!guild.applicants.contains(roleId)) continue;
        // This changes an entry's contents but neither adds nor removes a guild, so the loop over
        // the map may go on.
        change(guild, [roleId](Guild& changed) { changed.applicants.erase(roleId); });
    }
}

Value Guilds::standingOf(std::int64_t roleId) const {
    // An empty guild stands in when there is none: its id is 0, its name is empty, and powerOf
    // gives NoGuild.
    const Guild none;
    const Guild* const own = of(roleId);
    const Guild& guild = own != nullptr ? *own : none;
    return Value::table(
        {{"guild_id", guild.id}, {"power", guild.powerOf(roleId)}, {"guild_name", guild.name}});
}

void Guilds::tellStanding(std::int64_t roleId) const {
    if (Role* const role = mServer.playing(roleId)) {
        role->push(protocolno::GUILD_SEND_POWER_CHANGE, standingOf(roleId));
    }
}

void Guilds::proclaim(const Guild& guild, std::int64_t roleId, const std::string& whatHeDid) const {
    sayInGuild(mServer, guild.id, 0, nameOf(mServer, roleId) + whatHeDid);
}

const Guild* guildOfAsker(Role& role, const Request& request, int power) {
    const Guild* guild = role.server().shared<Guilds>().of(role.id);
    // A lower number is a higher rank, so `power` is the largest number still allowed. When this
    // gives null the answer has been sent, and the caller only has to return.
    if (guild != nullptr && guild->powerOf(role.id) <= power) return guild;
    request.reply(guild != nullptr ? msgno::GUILD_NO_RIGHT : msgno::GUILD_NOT_FOUND);
    return nullptr;
}

}  // namespace practice

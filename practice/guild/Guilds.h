#pragma once

#include <functional>
#include <vector>

#include "practice/guild/Guild.h"
#include "practice/role/Role.h"

namespace practice {

/// The register of all guilds; a new world has eight that residents run. Whoever comes, goes or
/// changes rank does so here, so that the guild, the role's own record ("guild": {id}) and its
/// quests never disagree. There is one: `server.shared<Guilds>()`.
class Guilds {
public:
    explicit Guilds(Server& server);

    const std::map<std::int64_t, Guild>& all() const { return mGuilds; }
    /// These give none when there is none. What they give lasts until that guild is dissolved.
    const Guild* find(std::int64_t id) const;
    const Guild* named(const std::string& name) const;
    const Guild* of(std::int64_t roleId) const;

    /// For all but who belongs to it and with what rank.
    void change(const Guild& guild, const std::function<void(Guild&)>& how);

    const Guild& found(const std::string& name, std::int64_t founder);
    /// As a plain member. His other applications end.
    void admit(const Guild& guild, std::int64_t roleId);
    /// A new president makes the former one a plain member.
    void appoint(const Guild& guild, std::int64_t roleId, int power);
    /// The highest in rank follows a president who goes, a resident only where no player is left.
    /// The last one takes the guild with him.
    void release(std::int64_t roleId);

    /// {guild_id, power, guild_name}, with zeros for a role without a guild.
    Value standingOf(std::int64_t roleId) const;
    /// For changes that the role has not asked for itself.
    void tellStanding(std::int64_t roleId) const;
    /// A notice in the guild's chat.
    void proclaim(const Guild& guild, std::int64_t roleId, const std::string& whatHeDid) const;

private:
    void enrol(const Guild& guild, std::int64_t roleId, int power);
    void withdrawApplications(std::int64_t roleId);

    Server& mServer;
    std::map<std::int64_t, Guild> mGuilds;
};

/// The eight of a new world, the strongest first.
std::vector<Guild> residentGuilds(const game::Tables& tables);

/// The guild in which the asking role has at least that rank. Else the request is refused.
const Guild* guildOfAsker(Role& role, const Request& request, int power = game::PlainMember);

}  // namespace practice

/*
 * Works out what follows from a guild's experience and members, and turns a guild into a saved
 * record and back. Level, capacity and president are not stored but derived on each call, so a
 * change of exp or members takes effect at once. saved and read must agree on the keys and on the
 * order within a member's list, or guilds come back altered.
 */
#include "practice/guild/Guild.h"

#include "practice/residents/Residents.h"
#include "src/base/NumberHelpers.h"

namespace practice {

using engine::Value;

int Guild::level(const game::Tables& tables) const {
    int reached = 1;
    // guildExpToRise is asked first: where it gives 0 the climb stops, and guildExpAt is not asked
    // for a level beyond.
    while (game::guildExpToRise(tables, reached) && exp >= game::guildExpAt(tables, reached + 1)) {
        ++reached;
    }
    return reached;
}

int Guild::capacity(const game::Tables& tables) const {
    constexpr int FirstPlaces = 20;
    constexpr int PlacesALevel = 5;
    // 20 places at level 1, 25 at level 2 and 30 at level 3.
    return FirstPlaces + PlacesALevel * (level(tables) - 1);
}

bool Guild::isFull(const game::Tables& tables) const {
    return std::ssize(members) >= capacity(tables);
}

std::int64_t Guild::president() const {
    for (const auto& [roleId, member] : members) {
        if (member.power == game::President) return roleId;
    }
    // 0 stands for no president, so no role may have that id. Guilds::appoint and Guilds::release
    // rely on it.
    return 0;
}

int Guild::powerOf(std::int64_t roleId) const {
    return members.contains(roleId) ? members.at(roleId).power : game::NoGuild;
}

bool Guild::isRunByResidents() const {
    return Residents::has(president());
}

Value Guild::saved() const {
    Value record = Value::table({{"name", name},
                                 {"exp", exp},
                                 {"bank", bank},
                                 {"announcement", announcement},
                                 {"announcedOn", announcedOn}});
    for (const auto& [roleId, member] : members) {
        record.at("members").set(roleId, Value::list({member.power, member.contribution}));
    }
    for (const auto& [roleId, since] : applicants) record.at("applicants").set(roleId, since);
    return record;
}

Guild Guild::read(std::int64_t id, const Value& saved) {
    Guild guild{.id = id,
                .name = saved["name"].text(),
                .exp = saved["exp"].whole(),
                .bank = saved["bank"].whole(),
                .announcement = saved["announcement"].text(),
                .announcedOn = saved["announcedOn"].text()};
    for (const auto& [roleId, member] : saved["members"].entries()) {
        // Lists count from 1: saved writes power first and contribution second.
        guild.members[roleId.whole()] = {game::whole(member[1]), member[2].whole()};
    }
    for (const auto& [roleId, since] : saved["applicants"].entries()) {
        guild.applicants[roleId.whole()] = since.whole();
    }
    return guild;
}

}  // namespace practice

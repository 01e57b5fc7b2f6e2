/*
 * Works out which conditions of the retort table hold between a resident and a role, and which
 * room the role could be pointed to. rapportOf starts with the condition that holds for everyone,
 * then lets friendship, duels, guilds and teams add theirs to the same set. Several of them may
 * add `known`, which the set keeps once.
 */
#include "practice/social/Rapport.h"

#include <algorithm>

#include "practice/guild/Guilds.h"
#include "practice/server/Server.h"
#include "practice/social/Friends.h"
#include "practice/teams/Hall.h"

namespace practice {

namespace {

using When = game::RetortRow::WhenIs;

void addFriendship(Role& role, std::int64_t resident, Rapport& rapport) {
    // Friendship goes first: a friend is not counted as an applicant as well.
    if (std::ranges::count(friendsOf(role), resident) > 0) {
        rapport.holds.insert({When::friend_, When::known});
    } else if (std::ranges::count(applicantsOf(role), resident) > 0) {
        rapport.holds.insert({When::applicant, When::known});
    }
}

void addDuels(Role& role, std::int64_t resident, Rapport& rapport) {
    for (const auto& [number, duel] : role.kept("arena")["record"].entries()) {
        if (duel["player_id"].whole() == resident) rapport.holds.insert(When::known);
    }
}

void addGuilds(Role& role, std::int64_t resident, Rapport& rapport) {
    const Guilds& guilds = role.server().shared<Guilds>();
    const Guild* const his = guilds.of(resident);
    const Guild* const own = guilds.of(role.id);
    // A resident without a guild is dealt with first, so in the last branch, where both guilds are
    // the same, neither is null. There the two know each other, and one more word tells whether he
    // leads, the role leads, or neither does.
    if (his == nullptr) {
        rapport.holds.insert(When::alone);
    } else if (his != own) {
        rapport.holds.insert(own == nullptr ? When::member : When::foreign);
    } else {
        rapport.holds.insert({When::known, his->president() == resident  ? When::president
                                           : his->president() == role.id ? When::follower
                                                                         : When::mate});
    }
}

void addTeams(Role& role, std::int64_t resident, Rapport& rapport) {
    Hall& hall = role.server().shared<Hall>();
    const Room* const his = hall.roomOf(resident);
    // The order matters, as at most one of these holds. A role that has a seat, with him or
    // elsewhere, is not offered another, and one to which the hall isn't open comes before any
    // offer. Then his own room is preferred if it has a seat and doesn't refuse the role.
    if (his != nullptr && his->seatOf(role.id) != 0) {
        rapport.holds.insert(When::beside);
    } else if (hall.roomOf(role.id) != nullptr) {
        rapport.holds.insert(When::seated);
    } else if (!Hall::isOpenTo(role)) {
        rapport.holds.insert(When::young);
    } else if (his != nullptr && !his->isFull() && his->refusalOf(role) == msgno::SUCCESS) {
        rapport.holds.insert(When::host);
        // `room` is set just for `host` and `guide`. In the next condition it is assigned while
        // tested, and stays null if the hall finds nothing.
        rapport.room = his;
    } else if ((rapport.room = hall.bestFor(role)) != nullptr) {
        rapport.holds.insert(When::guide);
    }
}

}  // namespace

Rapport rapportOf(Role& role, std::int64_t resident) {
    Rapport rapport{.holds = {When::always}};
    addFriendship(role, resident, rapport);
    addDuels(role, resident, rapport);
    addGuilds(role, resident, rapport);
    addTeams(role, resident, rapport);
    return rapport;
}

}  // namespace practice

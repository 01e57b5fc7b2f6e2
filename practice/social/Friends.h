#pragma once

#include <cstdint>
#include <vector>

#include "practice/role/Role.h"

namespace practice {

// Friendships, as far as other features have a hand in them.

/// The residents whom a role meets wherever it goes: those who have come about as far, and are there.
std::vector<std::int64_t> neighboursOf(Role& role);

std::vector<std::int64_t> friendsOf(Role& role);
/// Those who have asked the role for friendship and wait for its answer.
std::vector<std::int64_t> applicantsOf(Role& role);

// What somebody else, a saved role or a resident, does to a role. It hears of it if it plays.

void askForFriendship(Server& server, std::int64_t applicant, std::int64_t roleId);
/// Counts once a day.
void payVisit(Server& server, std::int64_t visitor, std::int64_t roleId);

}  // namespace practice

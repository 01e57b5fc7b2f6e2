#pragma once

#include <cstdint>
#include <vector>

#include "practice/server/Session.h"

namespace practice {

// Friendships, as far as other features have a hand in them.

std::vector<std::int64_t> friendsOf(Session& session);
/// Those who have asked the role for friendship and wait for its answer.
std::vector<std::int64_t> applicantsOf(Session& session);

// What somebody else, a saved role or a resident, does to a role. It hears of it if it plays.

void askForFriendship(Server& server, std::int64_t applicant, std::int64_t role);
/// Counts once a day.
void payVisit(Server& server, std::int64_t visitor, std::int64_t role);

}  // namespace practice

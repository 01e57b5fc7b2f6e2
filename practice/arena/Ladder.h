#pragma once

#include <cstdint>

#include "practice/residents/Rankings.h"

namespace practice {

/// Who stands where in the arena. At first these are the residents; a role steps in at the bottom
/// with its first visit, and those behind a deleted one move up.
Ranking ladderOf(Server& server);

/// What the role keeps as "arena": its points, its best place, its last fights and its shop. Puts
/// it on the ladder when it has none yet.
Value standingOf(Role& role);

/// The challenger takes the place of the one he has beaten, if that is a better one, and both find
/// the fight in their records. Residents keep none.
void noteDuel(Role& challenger, std::int64_t rival, bool isWon);

}  // namespace practice

#pragma once

#include "practice/server/Session.h"

namespace practice {

/// The fights that a role may enter only so often a day; a VIP more often.
enum class Tries : int { Elite = 1, Team, Arena };

int triesLeft(Session& session, Tries kind);

/// Counts one and tells the client what is left.
void useTry(Session& session, Tries kind);

}  // namespace practice

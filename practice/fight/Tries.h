#pragma once

#include "practice/role/Role.h"

namespace practice {

/// The fights that a role may enter only so often a day; a VIP more often.
enum class Tries : int { Elite = 1, Team, Arena };

int triesLeft(Role& role, Tries kind);

/// Counts one and tells the client what is left.
void useTry(Role& role, Tries kind);
/// Takes one of today's back.
void returnTry(Role& role, Tries kind);

}  // namespace practice

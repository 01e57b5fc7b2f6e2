#pragma once

#include "practice/role/Role.h"

namespace practice {

/// Whether the role's level allows it a skill, or a level of one, that it does not have yet.
bool canLearn(Role& role);

}  // namespace practice

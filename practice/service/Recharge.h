#pragma once

#include <cstdint>

#include "practice/role/Role.h"

namespace practice {

/// Books ingots as if they had been paid for: the role gets them, its total of recharges grows, and
/// with that its VIP level and the stamina that it can hold. The client is told.
void bookRecharge(Role& role, std::int64_t ingots);

}  // namespace practice

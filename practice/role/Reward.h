#pragma once

#include <vector>

#include "practice/role/Role.h"
#include "src/tables/Tables.h"

namespace practice {

/// Gives the role things and currencies and tells the client. Whoever never tidies up keeps room
/// for it: better gear is put on in exchange for the former, purses and books are emptied at once,
/// and a material that outgrows its cell is fused. What the bag has no room for comes by mail.
void give(Role& role, const std::vector<game::ItemCount>& items, const Value& amounts);
}  // namespace practice

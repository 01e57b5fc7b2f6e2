#pragma once

#include <vector>

#include "practice/server/Session.h"
#include "src/tables/Tables.h"

namespace practice {

/// Gives the role things and currencies and tells the client. What the bag has no room for comes by
/// mail. A piece for a bare place is put on, and a material that outgrows its cell is fused.
void give(Session& session, const std::vector<game::ItemCount>& items, const Value& amounts);
}  // namespace practice

#pragma once

#include <vector>

#include "practice/role/Role.h"
#include "src/tables/Tables.h"

namespace practice {

// The souls that a role has collected. The client is told the new totals.

void giveSouls(Role& role, const std::vector<game::ItemCount>& souls);
/// A notice for each, where no drop and no list of rewards shows them.
void announceSouls(Role& role, const std::vector<game::ItemCount>& souls);
/// Whether it has all of these, so many times over.
bool ownsSouls(Role& role, const std::vector<game::ItemCount>& souls, int times = 1);
/// For a role that `ownsSouls`.
void spendSouls(Role& role, const std::vector<game::ItemCount>& souls, int times = 1);

}  // namespace practice

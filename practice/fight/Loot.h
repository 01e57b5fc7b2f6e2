#pragma once

#include "practice/role/Prize.h"

namespace practice {

/// What a monster or a barrier leaves to one role.
struct Loot {
    Prize prize{};
    /// Potions, in percent of what the picker can hold; 0 for none. The client drinks them itself.
    int healing = 0;
    int energy = 0;

    /// Kind of drop to how much of it, as the client is told; empty when nothing fell.
    Value drops(const game::Tables& tables) const;
};

/// Drawn by the tables, for the role's level and with what its VIP level adds.
Loot drawLoot(Role& role, const game::MonsterRow& monster);
Loot drawLoot(Role& role, const game::BarrierRow& barrier);

}  // namespace practice

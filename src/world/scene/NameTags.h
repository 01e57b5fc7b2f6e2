#pragma once

#include <vector>

namespace game {

class Entity;

/// In a crowd names would lie over each other. Those that find no room are not shown: the hero's
/// own comes first, then those of bosses, elites and townspeople, then all others, then those of
/// loot, and the dead are last. Equals take turns: each `turn` begins with the next of them. A
/// boss so tall that his name would lie under the bars is named there alone.
void settleNames(const std::vector<Entity*>& entities, int turn = 0);

}  // namespace game

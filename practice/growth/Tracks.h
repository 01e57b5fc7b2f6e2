#pragma once

#include "practice/role/Role.h"

namespace game {
class Tables;
}

namespace practice {

// Halo, mounts and hero books as the world keeps them under "halo", "mount" and "books", for roles
// that have not been played: as far as somebody of that level has usually come. He shows the finest
// halo he has, and rides.

/// These tracks take days, and the later levels come faster than days do: beyond 60, four levels
/// bring as much training as one did before.
constexpr int levelsOfTraining(int level) {
    constexpr int FastFrom = 60;
    return level <= FastFrom ? level : FastFrom + (level - FastFrom) / 4;
}

Value usualHalo(const game::Tables& tables, int level);
Value usualMounts(const game::Tables& tables, int profession, int level);
Value usualBooks(const game::Tables& tables, int level);

}  // namespace practice

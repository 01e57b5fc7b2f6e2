#pragma once

#include "src/tables/Encodings.h"

namespace game {

/// A tile of the walk grid, as the tables write it: column and row, counted from 1 at the lower
/// left.
using Tile = GridCell;

/// The points of a tile that can be asked for.
enum class POINTTYPE { RIGHTUP, RIGHTDOWN, LEFTDOWN, LEFTUP, CENTER };

}  // namespace game

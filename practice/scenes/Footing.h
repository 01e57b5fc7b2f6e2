#pragma once

#include "engine/base/Geometry.h"
#include "src/tables/Tables.h"

namespace practice {

// Where one can stand on a map. The server finds no paths; it only keeps roles within the border,
// and arrivals out of walls and doors.

/// The middle of that tile.
engine::Point middleOf(const game::Tables& tables, int map, game::GridCell tile);

/// The point itself, or the nearest one within the border of that map.
engine::Point withinMap(const game::Tables& tables, int map, engine::Point point);

/// Where somebody who arrives on that map is put down: at `wish` if he can stand there without
/// setting off a door, else on the nearest tile where he can.
engine::Point footingOn(const game::Tables& tables, int map, engine::Point wish);

}  // namespace practice

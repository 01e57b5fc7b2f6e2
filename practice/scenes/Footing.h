#pragma once

#include "engine/base/Geometry.h"
#include "src/tables/Tables.h"

namespace practice {

/// The point itself, or the nearest one within the border of that map.
engine::Point withinMap(const game::Tables& tables, int map, engine::Point point);

/// Where somebody who arrives on that map is put down: at `wish` if he can stand there without
/// setting off a door, else on the nearest tile where he can.
engine::Point footingOn(const game::Tables& tables, int map, engine::Point wish);

}  // namespace practice

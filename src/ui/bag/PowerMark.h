#pragma once

#include "engine/widget/Widget.h"

namespace game {

/// Puts the bouncing arrow on a cell that says whether this piece is better or worse than what the
/// role wears in its place.
void addPowerMark(engine::Widget& cell, int equipmentId);

}  // namespace game

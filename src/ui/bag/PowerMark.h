#pragma once

#include "engine/widget/Widget.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

/// Puts the bouncing arrow on a cell that says whether this piece is better or worse than what the
/// role wears in its place.
void addPowerMark(engine::Widget& cell, const ItemRecord& piece);

}  // namespace game

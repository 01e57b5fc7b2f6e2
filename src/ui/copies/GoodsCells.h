#pragma once

#include <vector>

#include "engine/widget/ScrollView.h"
#include "src/tables/Tables.h"

namespace game {

/// Lays the items and souls that a copy has brought into `list`, side by side, in stacks of at most
/// 999.
void showGoods(engine::ScrollView& list, const std::vector<ItemCount>& goods);

}  // namespace game

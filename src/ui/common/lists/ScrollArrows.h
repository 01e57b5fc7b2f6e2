#pragma once

#include "engine/widget/ScrollView.h"

namespace game {

/// Shows each arrow while there is more beyond its end of `view`, which stands at its top. To be
/// called again when what it holds has changed.
void showScrollArrows(engine::ScrollView& view, engine::Node& up, engine::Node& down);

}  // namespace game

#pragma once

#include <functional>

#include "engine/widget/Widget.h"

namespace game {

/// A widget without a pressed picture answers a finger by turning grey; `tapped` hears of a touch
/// that ends on it.
void tintWhilePressed(engine::Widget& widget, std::function<void()> tapped);

}  // namespace game

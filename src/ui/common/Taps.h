#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/Node.h"

namespace game {

/// What a tap on the part of that name does, in a row, a cell or a page. For a screen's own layout
/// there is `UIBase::whenTapped`.
void whenTappedIn(const engine::Node* holder, std::string_view name, std::function<void()> tapped);

}  // namespace game

#pragma once

#include <functional>
#include <string_view>

#include "engine/scene/Node.h"

namespace game {

/// What a tap on the part of that name does, in a row, a cell or a page. For a screen's own layout
/// there is `UIBase::whenTapped`.
/// When it has sent something, the second tap of a double one is not heard: it would pay once more,
/// at a price that nobody has seen. Where each tap is meant, use `addCallBackToGUIButton`.
void whenTappedIn(const engine::Node* holder, std::string_view name, std::function<void()> tapped);

}  // namespace game

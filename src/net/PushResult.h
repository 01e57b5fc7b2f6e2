#pragma once

#include <string_view>

#include "engine/data/Value.h"

namespace game {

/// Whether the server's message carries good news. If not, the player reads why, and the debug
/// output says `complaint` and the code.
bool isPushGood(const engine::Value& message, std::string_view complaint);

}  // namespace game

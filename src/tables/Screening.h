#pragma once

#include <string>

#include "src/base/StringHelpers.h"

namespace game {

/// Masks the words that nobody may write, as the designers list them.
ScreenedText getScreeningMsg(const std::string& text);

}  // namespace game

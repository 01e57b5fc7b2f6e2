#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Geometry.h"

namespace engine {

/// Small readers for what people write into files.

/// Without the blanks and line ends around it; a part of the same text.
std::string_view trimmed(std::string_view text);
/// "ffd400"; none for anything but six hexadecimal digits.
std::optional<Color> colorOf(std::string_view digits);

}  // namespace engine

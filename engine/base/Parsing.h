#pragma once

#include <charconv>
#include <optional>
#include <string_view>

#include "engine/base/Geometry.h"

namespace engine {

/// Small readers for what people write into files.

/// Without the blanks and line ends around it; a part of the same text.
std::string_view trimmed(std::string_view text);
/// The number that the whole of `text` is; none for anything else.
template <class N>
std::optional<N> numberIn(std::string_view text) {
    N number{};
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}
/// "ffd400"; none for anything but six hexadecimal digits.
std::optional<Color> colorOf(std::string_view digits);

}  // namespace engine

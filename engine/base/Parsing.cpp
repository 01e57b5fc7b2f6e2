/*
 * Cuts blanks off text and reads colours, without throwing on bad input.
 */
#include "engine/base/Parsing.h"

#include <charconv>

namespace engine {

std::string_view trimmed(std::string_view text) {
    constexpr char Blanks[] = " \t\r\n";
    const auto first = text.find_first_not_of(Blanks);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(Blanks) - first + 1);
}

std::optional<Color> colorOf(std::string_view digits) {
    const char* const end = digits.data() + digits.size();
    unsigned bits = 0;
    // "fff" fails by its length, "12345g" because reading stops before the end.
    if (digits.size() != 6 || std::from_chars(digits.data(), end, bits, 16).ptr != end)
        return std::nullopt;
    // The cast keeps the low byte: of 0xffd400, the shift by 8 leaves 0xffd4 and so 0xd4.
    return Color{static_cast<std::uint8_t>(bits >> 16), static_cast<std::uint8_t>(bits >> 8),
                 static_cast<std::uint8_t>(bits)};
}

}  // namespace engine

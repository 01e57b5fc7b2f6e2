/*
 * Converts between UTF-8 and single code points. Decoding goes through one helper that takes a
 * character at a time and moves on by at least one byte even when it finds a fault, so the loop
 * comes to an end on any input.
 */
#include "engine/text/Utf8.h"

namespace engine {
namespace {

constexpr char32_t Broken = 0xFFFD;

// Reads the character that begins at `at` and moves behind it; behind one byte when it is broken.
char32_t next(std::string_view text, std::size_t& at) {
    const auto first = static_cast<unsigned char>(text[at++]);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    // 0xC0 and 0xC1 could only begin needlessly long forms, and above 0xF4 nothing lies within
    // Unicode. A character cut off by the end of the text is refused as well.
    if (first < 0xC2 || first > 0xF4 || at + more > text.size()) return Broken;
    // Leaves the bits of the first byte that carry the value: mask 0x1F, 0x0F or 0x07 for one, two
    // or three further bytes.
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const auto byte = static_cast<unsigned char>(text[at + i]);
        if ((byte & 0xC0) != 0x80) return Broken;
        character = character << 6 | (byte & 0x3F);
    }
    // E0 81 81 would spell 0x41 in three bytes; below 0x800 that is refused.
    const bool tooLong = character < (more == 3 ? 0x10000u : more == 2 ? 0x800u : 0x80u);
    const bool surrogate = character >= 0xD800 && character < 0xE000;
    if (tooLong || surrogate || character > 0x10FFFF) return Broken;
    // Moved only after every check, so that after a fault the following bytes are read on their
    // own.
    at += more;
    return character;
}

}  // namespace

void decodeUtf8(std::string_view text, std::u32string& characters) {
    characters.clear();
    for (std::size_t at = 0; at < text.size();) characters += next(text, at);
}

std::u32string decodeUtf8(std::string_view text) {
    std::u32string characters;
    decodeUtf8(text, characters);
    return characters;
}

std::string encodeUtf8(std::u32string_view characters) {
    std::string text;
    for (const char32_t c : characters) {
        if (c < 0x80) {
            text += static_cast<char>(c);
            continue;
        }
        const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        // The shift gives the marks 0xC0, 0xE0 and 0xF0. U+00E9 becomes C3 A9.
        text += static_cast<char>((0xFF00 >> (more + 1) & 0xFF) | c >> 6 * more);
        for (int i = more - 1; i >= 0; --i) text += static_cast<char>(0x80 | (c >> 6 * i & 0x3F));
    }
    return text;
}

// Goes back while the first byte left out continues a character: 61 C3 A9 cut at two bytes leaves
// just 61.
std::string_view cutUtf8(std::string_view text, std::size_t bytes) {
    if (text.size() <= bytes) return text;
    while (bytes > 0 && (static_cast<unsigned char>(text[bytes]) & 0xC0) == 0x80) --bytes;
    return text.substr(0, bytes);
}

}  // namespace engine

/*
 * Breaks lines greedily in one pass, adding up advances from the glyph cache. Callers alternate
 * the two functions: the first gives the end of a line, the second steps from there over blanks
 * and at most one line feed.
 */
#include "engine/text/LineBreaks.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/text/Glyphs.h"

namespace engine {
namespace {

bool isOneOf(char32_t character, std::u32string_view set) {
    return set.find(character) != std::u32string_view::npos;
}

bool mayPart(char32_t left, char32_t right) {
    // Blanks stay with the word before them: "a b" may part before "b" but not before the blank.
    if (left == ' ') return true;
    if (right == ' ') return false;
    if (isOneOf(right, U"，。、；：？！）】》」』”’…·～％,.;:?!)]}%")) return false;
    if (isOneOf(left, U"（【《「『“‘([{")) return false;
    return left >= 0x2E80 || right >= 0x2E80;
}

}  // namespace

std::size_t findLineEnd(std::u32string_view characters, std::size_t from, Face face, float size,
                        float width, bool alone) {
    Glyphs& glyphs = the<Glyphs>();
    float used = 0;
    std::size_t good = from;
    for (std::size_t i = from; i < characters.size(); ++i) {
        const char32_t c = characters[i];
        if (c == '\n') return i;
        if (i > from && mayPart(characters[i - 1], c)) good = i;
        used += glyphs.advance(face, size, c);
        // A blank may stand beyond the edge, where nobody sees it.
        if (width > 0 && used > width && c != ' ') {
            if (good > from || !alone) return good;
            // A word wider than the line is cut before the character that overflows. At least one
            // character is taken, so that a tiny width cannot stall the caller's loop.
            return std::max(i, from + 1);
        }
    }
    return characters.size();
}

std::size_t skipBreak(std::u32string_view characters, std::size_t end) {
    while (end < characters.size() && characters[end] == ' ') ++end;
    if (end < characters.size() && characters[end] == '\n') ++end;
    return end;
}

}  // namespace engine

/*
 * Measures and checks lines of text by asking the shared Glyphs service character by character.
 * Widths are sums of advances that are rounded one by one, without kerning.
 */
#include "engine/text/Font.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Services.h"
#include "engine/text/Glyphs.h"
#include "engine/text/Utf8.h"

namespace engine {

Face faceNamed(std::string_view name) {
    return name.ends_with("title") ? Face::Title : Face::Text;
}

float textWidth(std::string_view text, float size, Face face) {
    Glyphs& glyphs = the<Glyphs>();
    float width = 0;
    for (const char32_t c : decodeUtf8(text)) width += glyphs.advance(face, size, c);
    return width;
}

bool canBeDrawn(std::string_view text) {
    return std::ranges::all_of(decodeUtf8(text), [](char32_t c) { return the<Glyphs>().has(c); });
}

float lineHeight(float size) {
    // A size of 18 gives 22.5 and so a line of 23.
    return std::round(size * 1.25f);
}

void setTextDensity(float pixelsPerUnit) {
    the<Glyphs>().setDensity(pixelsPerUnit);
}

}  // namespace engine

#pragma once

#include <string>
#include <string_view>

#include "engine/base/Geometry.h"

namespace engine {

/// The two bundled fonts. Every name that game code or a layout gives maps to one of them.
enum class Face { Text, Title };

/// "title" and names that end in it give the brush-like face, everything else the text face.
Face faceNamed(std::string_view name);

/// The width that a single line of `text` takes when drawn. Cheap: widths are remembered.
float textWidth(std::string_view text, float size, Face face = Face::Text);

/// Whether the fonts have a picture for every character. The others are drawn as empty boxes.
bool canBeDrawn(std::string_view text);

/// The height of one line, the same for every text of this size.
float lineHeight(float size);

/// How many pixels of the screen a design unit takes. Texts are drawn that fine; what they measure
/// does not depend on it. Set by the window whenever its size changes.
void setTextDensity(float pixelsPerUnit);

}  // namespace engine

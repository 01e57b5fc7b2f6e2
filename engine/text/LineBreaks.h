#pragma once

#include <cstddef>
#include <string_view>

#include "engine/text/Font.h"

namespace engine {

/// Where the line that begins at `from` ends: at the end, at a "\n", or at the last good place
/// before it gets wider than `width`. Chinese characters part anywhere except before closing and
/// behind opening punctuation; words only when they fill a line by themselves. Gives `from` when
/// nothing fits and `alone` is false: the line holds something else already.
std::size_t findLineEnd(std::u32string_view characters, std::size_t from, Face face, float size,
                        float width, bool alone);
/// Where the next line begins: blanks and the "\n" at the break are not shown.
std::size_t skipBreak(std::u32string_view characters, std::size_t end);

}  // namespace engine

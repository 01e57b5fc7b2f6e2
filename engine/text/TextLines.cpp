/*
 * Keeps the index at which every line begins and answers a caret's questions from that, adding up
 * advances when asked. The breaks come from the same two functions that `TextBlock` uses, so both
 * agree as long as face, size and width do.
 */
#include "engine/text/TextLines.h"

#include <algorithm>

#include "engine/base/Services.h"
#include "engine/text/Glyphs.h"
#include "engine/text/LineBreaks.h"

namespace engine {

TextLines::TextLines(std::u32string characters, float fontSize, float width)
    : mCharacters(std::move(characters)), mFontSize(fontSize), mBeginnings{0} {
    for (;;) {
        const std::size_t end =
            findLineEnd(mCharacters, mBeginnings.back(), Face::Text, fontSize, width, true);
        if (end >= mCharacters.size()) return;
        mBeginnings.push_back(skipBreak(mCharacters, end));
    }
}

int TextLines::lineOf(std::size_t index) const {
    return static_cast<int>(std::ranges::upper_bound(mBeginnings, index) - mBeginnings.begin()) - 1;
}

float TextLines::xOf(std::size_t index) const {
    float x = 0;
    for (std::size_t before = mBeginnings[lineOf(index)]; before < index; ++before) {
        x += advance(before);
    }
    return x;
}

std::size_t TextLines::indexAt(int line, float x) const {
    line = std::clamp(line, 0, count() - 1);
    // The next beginning itself would count as the following line, so the last index of a line is
    // one less.
    const std::size_t last = line + 1 < count() ? mBeginnings[line + 1] - 1 : mCharacters.size();
    // Passing the middle of a character steps behind it: with advances of 10, x = 14 moves on by
    // one and x = 16 by two.
    std::size_t index = mBeginnings[line];
    while (index < last && x > advance(index) / 2) x -= advance(index++);
    return index;
}

float TextLines::advance(std::size_t index) const {
    return the<Glyphs>().advance(Face::Text, mFontSize, mCharacters[index]);
}

}  // namespace engine

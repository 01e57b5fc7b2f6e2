#pragma once

#include <string>
#include <vector>

namespace engine {

/// Where the characters of a text in the usual face come to stand, in the lines that `TextBlock`
/// breaks it into: what a caret has to know. An index is a place between two characters, from 0
/// before the first.
class TextLines {
public:
    /// With `width` 0 only "\n" breaks a line.
    TextLines(std::u32string characters, float fontSize, float width);

    int count() const { return static_cast<int>(mBeginnings.size()); }
    int lineOf(std::size_t index) const;
    /// From the left edge of its line.
    float xOf(std::size_t index) const;
    /// The nearest index; a line above the first or below the last counts as that.
    std::size_t indexAt(int line, float x) const;

private:
    float advance(std::size_t index) const;

    std::u32string mCharacters;
    float mFontSize;
    std::vector<std::size_t> mBeginnings;
};

}  // namespace engine

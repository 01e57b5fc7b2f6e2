#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/input/Keys.h"
#include "engine/text/TextLines.h"

namespace engine {

/// A text in the hands of somebody who writes: with his caret, what he has marked and the way back.
/// A place is one between two characters, from 0 before the first; one behind the text counts as its
/// end. What is marked lies between the caret and where the marking began.
class EditedText {
public:
    /// The parts of a text that a key takes as one, in their order.
    using Units = std::function<std::vector<std::string_view>(std::string_view)>;
    /// Characters if none is set.
    void setUnits(Units units) { mUnits = std::move(units); }

    const std::string& text() const { return mText; }
    const std::u32string& characters() const { return mNow.characters; }
    std::size_t size() const { return mNow.characters.size(); }
    /// Another text, with the caret at its end and no way back.
    void set(const std::string& text);

    std::size_t caret() const { return mNow.caret; }
    /// Where what is marked begins and ends; both are at the caret when nothing is.
    std::size_t from() const { return std::min(mNow.caret, mNow.anchor); }
    std::size_t to() const { return std::max(mNow.caret, mNow.anchor); }
    std::size_t markedSize() const { return to() - from(); }
    std::string marked() const;

    /// To the nearest edge of a unit. Either marks what lies on the way, together with what is
    /// marked already, or nothing is.
    void moveCaret(std::size_t place, bool isMarking = false);
    void markAll() { mark(0, size()); }
    /// Chinese has no blanks between its words: one goes on up to the next sign.
    void markWord(std::size_t place);

    /// In the place of what is marked, with the caret behind it.
    void write(std::u32string_view written) { replace(from(), to(), written); }
    /// What a key does to a text that is shown in these lines; true when it is another one now.
    bool edit(EditKey key, Held held, const TextLines& lines);

private:
    struct State {
        std::u32string characters;
        std::size_t caret = 0;
        std::size_t anchor = 0;
    };
    enum class Doing { Other, Typing, Erasing };

    std::size_t edgeNear(std::size_t place) const;
    bool isInWord(std::size_t index) const;
    /// Where the unit or the word before the caret begins, and where the one behind it ends.
    std::size_t before(bool isWord) const;
    std::size_t behind(bool isWord) const;
    void mark(std::size_t from, std::size_t to);
    void replace(std::size_t from, std::size_t to, std::u32string_view written);
    /// One step; false at the end of the way.
    bool goBack(std::vector<State>& way, std::vector<State>& wayBack);

    Units mUnits;
    State mNow;
    /// The same characters.
    std::string mText;
    std::vector<State> mBefore;
    std::vector<State> mAfter;
    Doing mDoing = Doing::Other;
};

}  // namespace engine

/*
 * Changes a text as keys and writing ask for, and keeps the states to go back to. The characters
 * in mNow are what is edited; mText is made from them again after each change, since edgeNear cuts
 * that one into units. Moves go through moveCaret, which also ends a run of typing; changes go
 * through replace, which stores the state before them, and goBack carries states between mBefore
 * and mAfter.
 */
#include "engine/text/EditedText.h"

#include <cctype>
#include <limits>

#include "engine/text/Utf8.h"

namespace engine {

void EditedText::set(const std::string& text) {
    mText = text;
    mNow.characters = decodeUtf8(text);
    mBefore.clear();
    mAfter.clear();
    moveCaret(size());
}

std::string EditedText::marked() const {
    return encodeUtf8(mNow.characters.substr(from(), markedSize()));
}

void EditedText::moveCaret(std::size_t place, bool isMarking) {
    mNow.caret = edgeNear(std::min(place, size()));
    if (!isMarking) mNow.anchor = mNow.caret;
    mDoing = Doing::Other;
}

// Units are counted in characters, not bytes. With units of 2 and 3 characters, place 3 goes back
// to 2 and place 4 on to 5; a place just halfway goes to the far edge.
std::size_t EditedText::edgeNear(std::size_t place) const {
    if (!mUnits) return place;
    std::size_t from = 0;
    for (const std::string_view unit : mUnits(mText)) {
        const std::size_t to = from + decodeUtf8(unit).size();
        if (place < to) return place - from < to - place ? from : to;
        from = to;
    }
    return place;
}

void EditedText::mark(std::size_t from, std::size_t to) {
    // The first call sets the anchor, the second leaves it and moves only the caret.
    moveCaret(from);
    moveCaret(to, true);
}

void EditedText::markWord(std::size_t place) {
    moveCaret(place);
    std::size_t from = place, to = place;
    while (from > 0 && isInWord(from - 1)) --from;
    while (to < size() && isInWord(to)) ++to;
    // No word touches the place, so one unit is marked: the one before it, or at the very start
    // the one behind. Both are measured from the caret, which is why it was moved first.
    if (from == to) from > 0 ? from = before(false) : to = behind(false);
    mark(from, to);
}

// For a word it passes what is no word first, then the word: in "ab, cd" it leads from 4 over the
// blank and the comma to 0.
std::size_t EditedText::before(bool isWord) const {
    std::size_t place = mNow.caret;
    if (isWord) {
        while (place > 0 && !isInWord(place - 1)) --place;
        while (place > 0 && isInWord(place - 1)) --place;
        return place;
    }
    if (place == 0 || !mUnits) return place - (place > 0);
    const std::string left = encodeUtf8(mNow.characters.substr(0, place));
    // The units must hold at least one part for a text that isn't empty, as the last is taken
    // unasked.
    return place - decodeUtf8(mUnits(left).back()).size();
}

std::size_t EditedText::behind(bool isWord) const {
    std::size_t place = mNow.caret;
    if (isWord) {
        while (place < size() && !isInWord(place)) ++place;
        while (place < size() && isInWord(place)) ++place;
        return place;
    }
    if (place == size() || !mUnits) return place + (place < size());
    const std::string right = encodeUtf8(mNow.characters.substr(place));
    return place + decodeUtf8(mUnits(right).front()).size();
}

bool EditedText::isInWord(std::size_t index) const {
    const char32_t c = mNow.characters[index];
    if (c < 0x80) return std::isalnum(static_cast<int>(c)) != 0;
    // Between and behind these lie signs, wide ones too, and pictures.
    return (c >= 0xC0 && c < 0x2000) || (c >= 0x3040 && c < 0xFF00);
}

bool EditedText::edit(EditKey key, Held held, const TextLines& lines) {
    constexpr float Endless = std::numeric_limits<float>::max();
    const std::size_t length = size(), start = from(), end = to();
    const int line = lines.lineOf(mNow.caret);
    const auto go = [&](std::size_t place) { moveCaret(place, held.shift); };
    const auto goTo = [&](int there, float x) { go(lines.indexAt(there, x)); };
    // An arrow leads to that end of what is marked.
    const bool leaves = start < end && !held.shift;
    switch (key) {
        case EditKey::Left: go(leaves ? start : before(held.ctrl)); break;
        case EditKey::Right: go(leaves ? end : behind(held.ctrl)); break;
        case EditKey::Up: goTo(line - 1, lines.xOf(mNow.caret)); break;
        case EditKey::Down: goTo(line + 1, lines.xOf(mNow.caret)); break;
        case EditKey::Home: goTo(held.ctrl ? 0 : line, 0); break;
        case EditKey::End: goTo(held.ctrl ? lines.count() : line, Endless); break;
        case EditKey::MarkAll: markAll(); break;
        case EditKey::Backspace: replace(start < end ? start : before(held.ctrl), end, {}); break;
        case EditKey::Delete: replace(start, start < end ? end : behind(held.ctrl), {}); break;
        case EditKey::Undo: return goBack(mBefore, mAfter);
        case EditKey::Redo: return goBack(mAfter, mBefore);
        default: break;
    }
    // The keys that get here can only move or erase, so an equal size means an equal text.
    return size() != length;
}

void EditedText::replace(std::size_t from, std::size_t to, std::u32string_view written) {
    if (from == to && written.empty()) return;
    // Letter by letter is one step, until the caret goes elsewhere.
    const Doing doing = written.size() > 1 ? Doing::Other
                        : written.empty()  ? Doing::Erasing
                                           : Doing::Typing;
    // Typing three letters stores one state and two strokes of Backspace after them one more, so
    // two steps back undo it all.
    if (doing == Doing::Other || doing != mDoing) mBefore.push_back(mNow);
    mAfter.clear();
    mNow.characters.replace(from, to - from, written);
    mText = encodeUtf8(mNow.characters);
    // Also amid a unit that has come about just now.
    mNow.caret = mNow.anchor = from + written.size();
    // The caret is set without moveCaret, which would end the run after each letter.
    mDoing = doing;
}

bool EditedText::goBack(std::vector<State>& way, std::vector<State>& wayBack) {
    if (way.empty()) return false;
    // The state that is left goes on the other list, so undo and redo are the same walk with the
    // lists swapped.
    wayBack.push_back(std::exchange(mNow, std::move(way.back())));
    way.pop_back();
    mText = encodeUtf8(mNow.characters);
    mDoing = Doing::Other;
    return true;
}

}  // namespace engine

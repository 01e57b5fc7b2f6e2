/*
 * Lets a player write, mark and compose text in a box, and draws it with its caret. Keys knows one
 * writer at a time, and a box counts as writing just while it is that one. Settled text lives in
 * mText, while what an input method is composing waits in mComposed and is merged in only for
 * showing, until settle() or write() ends it. Drawing, tapping and the caret's box all reckon from
 * lines() and followCaret(), so they agree about where a character stands.
 */
#include "engine/widget/EditBox.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "engine/text/Utf8.h"

namespace engine {
namespace {

constexpr float Padding = 10;
constexpr float CaretWidth = 2;
constexpr float CountSize = 16;
/// Far beyond any limit, so that a paste cannot stop the game.
constexpr std::ptrdiff_t MostHeld = 5000;
/// They come along when a name or a code is copied.
constexpr auto Blanks = U" \u00A0\u2005\u200B\u200E\u200F\u202A\u202C\u2060\u3000\uFEFF";

}  // namespace

EditBox::EditBox(Size size, const std::string& background) {
    setTouchEnabled(true);
    if (!background.empty()) mBackground.setPicture(background);
    if (size != Size{}) setContentSize(size);
}

EditBox::~EditBox() {
    // isWriting() asks Keys, so it must be known first that Keys is still there.
    if (Services::has<Keys>() && isWriting()) the<Keys>().setWriter(nullptr);
}

void EditBox::setText(const std::string& text) {
    // Setting the same text again leaves caret and mark alone. An empty one goes through even when
    // the box is empty, to forget what could come back.
    if (text.empty() || text != mText.text()) mText.set(text);
}

std::string EditBox::shownText() const {
    return isEmpty() ? mPlaceholder : encodeUtf8(shownCharacters());
}

void EditBox::setPlaceholder(const std::string& text, Color color) {
    mPlaceholder = text;
    mPlaceholderColor = color;
}

void EditBox::setBackground(const std::string& path, const Rect& middle) {
    mBackground.setPicture(path);
    if (middle != Rect{}) mBackground.setNineSlice(middle);
}

void EditBox::setContentSize(Size size) {
    mBackground.setContentSize(size);
    Widget::setContentSize(size);
}

bool EditBox::isWriting() const {
    return the<Keys>().writer() == this;
}

void EditBox::beginWriting() {
    if (isWriting()) return;
    // The other box must end while it is still the writer: after setWriter(this) its endWriting()
    // would return at once, neither settling its text nor telling its listener.
    if (auto* other = dynamic_cast<EditBox*>(the<Keys>().writer())) other->endWriting();
    the<Keys>().setWriter(this);
    // Lives as long as the writing does; giveKeysBack() removes it. It answers false to every
    // touch, whether it ends the writing or not.
    mElsewhere = the<Touches>().add(
        this,
        [this](const Touch& touch) {
            if (touch.phase != TouchPhase::Began) return false;
            // A phone's keyboard would go and come back.
            const bool isFinger = touch.finger > MouseFinger;
            const bool isOnHelper = !isFinger && mIsOnHelper && mIsOnHelper(touch.place);
            if (!isHit(touch.place) && !isOnHelper) {
                endWriting();
            } else if (!isFinger) {
                // A mouse press on the box or its helper ends the composing first, so that the
                // caret is then placed in settled text.
                settle();
            }
            return false;
        },
        std::numeric_limits<int>::min(), false);
    // Told before marking, so a text that the listener sets on Began is marked too.
    tell(mEdited, *this, EditEvent::Began);
    if (mSelecting) selectAll();
}

// The order matters: settling needs the box to be the writer still, and the blanks go before
// anybody reads the text. The listener is told last, when isWriting() is already false, so it may
// set the text or begin writing in another box.
void EditBox::endWriting() {
    if (!isWriting()) return;
    settle();
    if (!mMultiline) dropOuterBlanks();
    giveKeysBack();
    tell(mEdited, *this, EditEvent::Ended);
    tell(mEdited, *this, EditEvent::Return);
}

void EditBox::dropOuterBlanks() {
    std::u32string characters = mText.characters();
    // In a text of nothing but blanks the search gives npos, and npos + 1 wraps to 0, so
    // everything is erased. If there was nothing to drop, setText() sees the same text and keeps
    // it.
    characters.erase(characters.find_last_not_of(Blanks) + 1);
    characters.erase(0, characters.find_first_not_of(Blanks));
    setText(encodeUtf8(characters));
}

// Ends the writing without settling or telling anybody. onExit() comes straight here, so what was
// being composed is dropped then.
void EditBox::giveKeysBack() {
    the<Keys>().setWriter(nullptr);
    the<Touches>().remove(mElsewhere);
    mElsewhere.reset();
    mComposed.clear();
    mCaret = {};
    // The next tap goes on where the text ends.
    mText.moveCaret(mText.size());
}

int EditBox::length() const {
    return mMeasure ? mMeasure(mText.text()) : static_cast<int>(mText.size());
}

// Control characters such as a tab are refused, and a line break too unless the box has several
// lines.
bool EditBox::accepts(char32_t character) const {
    if (mNumbersOnly) return character >= '0' && character <= '9';
    return character == '\n' ? mMultiline : character >= 0x20 && character != 0x7F;
}

std::u32string EditBox::accepted(const std::string& text) const {
    std::u32string characters = decodeUtf8(text);
    // An input method may write them wide.
    for (char32_t& c : characters) {
        // Must come before the erasing below, which would drop a wide digit: '３' becomes '3' and
        // stays.
        if (mNumbersOnly && c >= U'０' && c <= U'９') c -= U'０' - U'0';
    }
    std::erase_if(characters, [this](char32_t character) { return !accepts(character); });
    return characters;
}

void EditBox::write(const std::string& text) {
    // What is written takes the place of what was being composed. settle() passes an encoded copy,
    // so clearing mComposed here loses nothing.
    compose("", 0);
    std::u32string written = accepted(text);
    // Only a box for numbers is held to its limit here; others may run over it and are cut at
    // MostHeld.
    const std::size_t most = mNumbersOnly && mMaxLength > 0 ? mMaxLength : MostHeld;
    // Marked characters are about to be replaced and do not count. With a limit of 6 and 5 digits
    // of which 2 are marked, 3 are kept and 3 more fit.
    const std::size_t kept = mText.size() - mText.markedSize();
    // The inner min keeps the unsigned difference from wrapping when the text is already longer
    // than allowed.
    written.resize(std::min(written.size(), most - std::min(most, kept)));
    // When nothing is left to write, what is marked stays and no event is sent.
    if (written.empty()) return;
    mText.write(written);
    tellChange(EditEvent::Inserted);
}

// Leaves mText as it is. The caret is held within what accepted() let through, which may be
// shorter than the text that came.
void EditBox::compose(const std::string& text, int caret) {
    mComposed = accepted(text);
    mComposedCaret = std::min<std::size_t>(std::max(caret, 0), mComposed.size());
}

void EditBox::settle() {
    if (mComposed.empty()) return;
    // Some input methods show blanks between the syllables.
    std::erase(mComposed, U' ');
    // If only blanks were composed, write() gets an empty text and changes nothing, yet the input
    // method still begins anew.
    write(encodeUtf8(mComposed));
    the<Keys>().beginAnew();
}

void EditBox::tellChange(EditEvent event) {
    tell(mEdited, *this, event);
    tell(mEdited, *this, EditEvent::Changed);
}

void EditBox::edit(EditKey key, Held held) {
    if (key == EditKey::Done) return endWriting();
    if (key == EditKey::Ctrl) return settle();
    // The next box ends the writing here from within its own beginWriting().
    if (key == EditKey::Tab && mNext && mNext->isShown()) return mNext->beginWriting();
    // Done, Ctrl and Tab work while something is composed; other keys must not touch the settled
    // text beneath it.
    if (!mComposed.empty()) return;
    if (key == EditKey::Enter) return mMultiline ? write("\n") : endWriting();
    // What comes back is judged as little as what is left of a text.
    if (mText.edit(key, held, lines())) tellChange(EditEvent::Deleted);
}

std::size_t EditBox::placeAt(Point inScene) const {
    const TextLines shown = lines();
    const Point inText = toNode(inScene) - followCaret(shown);
    return shown.indexAt(static_cast<int>(-inText.y / lineHeight(mShown.fontSize())), inText.x);
}

void EditBox::onTouch(const Touch& touch, bool inside) {
    if (touch.phase == TouchPhase::Began) mIsDragged = false;
    // A finger that strokes over the box means to move the list or the page.
    if (touch.phase == TouchPhase::Moved && touch.finger == MouseFinger) takeDrag(touch);
    // A press that became a drag has marked its text already; taking it as a tap would move the
    // caret and lose the mark.
    if (touch.phase == TouchPhase::Ended && inside && !mIsDragged) takeTap(touch);
    Widget::onTouch(touch, inside);
}

// The first tap goes on where the text ends, or marks it; a further one points into it. Two clicks
// at once mark a word, and a third all. A finger that taps again has missed its place.
void EditBox::takeTap(const Touch& touch) {
    // Stores this place and measures from the one before, so that two quick clicks far apart are
    // not taken for a double click.
    const Point way = touch.place - std::exchange(mTapped, touch.place);
    const bool isDouble = touch.finger <= MouseFinger && std::hypot(way.x, way.y) <= TapReach;
    // Asked before beginWriting(), after which it would be false for every tap.
    const bool isFirst = !isWriting();
    const bool comesBack = std::exchange(mIsLeft, false);
    beginWriting();
    if (mNumbersOnly) return selectAll();
    // Whoever taps to bring this window back means to write over what is marked.
    if (isFirst || !mComposed.empty() || (comesBack && mText.markedSize() > 0)) return;
    const bool isInRow = the<Touches>().isInRow();
    // The second click has marked a word, so a mark that is there on a further click in the row
    // means the third.
    if (isInRow && mText.markedSize() > 0) return selectAll();
    const std::size_t place = placeAt(touch.place);
    if (isInRow && isDouble) return mText.markWord(place);
    mText.moveCaret(place);
}

void EditBox::takeDrag(const Touch& touch) {
    // Less is a hand that clicks. The first click comes from afar and slips further.
    const float reach = isWriting() && !mIsLeft ? 4 : TapReach;
    const Point way = touch.place - touch.start;
    if (!mIsDragged && std::hypot(way.x, way.y) < reach) return;
    mIsLeft = false;
    beginWriting();
    // Only the first step of a drag sets the caret where the press began; later ones keep that end
    // and move the other.
    if (!std::exchange(mIsDragged, true)) mText.moveCaret(placeAt(touch.start));
    if (mNumbersOnly) return selectAll();
    mText.moveCaret(placeAt(touch.place), true);
}

void EditBox::onExit() {
    // Nobody hears of it: the screen is closing.
    if (isWriting()) giveKeysBack();
    Widget::onExit();
}

// What is composed stands in for what is marked, in a copy: "abcd" with "bc" marked and "x"
// composed shows "axd", while mText still holds "abcd".
std::u32string EditBox::shownCharacters() const {
    std::u32string characters = mText.characters();
    if (mComposed.empty()) return characters;
    return characters.replace(mText.from(), mText.markedSize(), mComposed);
}

std::size_t EditBox::shownCaret() const {
    return mComposed.empty() ? mText.caret() : mText.from() + mComposedCaret;
}

// A box for numbers never counts, since write() does not let it run over. Others count while
// written in, and afterwards only if too long.
bool EditBox::isCounting() const {
    return mMaxLength > 0 && !mNumbersOnly && (isWriting() || isTooLong());
}

std::string EditBox::countText() const {
    return std::to_string(length()) + "/" + std::to_string(mMaxLength);
}

// Several lines give up a strip at the bottom, a single line gives up room at its right; the other
// side stays 0.
Size EditBox::countRoom() const {
    if (!isCounting()) return {};
    return mMultiline ? Size{0, lineHeight(CountSize)}
                      : Size{textWidth(countText(), CountSize) + Padding, 0};
}

// 0 stands for a line that does not wrap.
float EditBox::wrapWidth() const {
    return mMultiline ? contentSize().width - 2 * Padding : 0;
}

TextLines EditBox::lines() const {
    return {shownCharacters(), mShown.fontSize(), wrapWidth()};
}

// Const, yet it moves mScrolled, which each call carries on from the last one. A box of several
// lines that nobody writes in goes back to its top.
Point EditBox::followCaret(const TextLines& lines) const {
    const Size size = contentSize();
    const float line = lineHeight(mShown.fontSize());
    const std::size_t caret = mMultiline && !isWriting() ? 0 : shownCaret();
    const auto follow = [this](float from, float to, float whole, float view) {
        // Scrolls just far enough. With a view of 100 and the caret's line from 120 to 140, 0
        // becomes 40; a caret before the view pulls it back to `from`.
        mScrolled = std::max(std::min(mScrolled, from), to - view);
        // Closes the gap when the text has become shorter: a whole of 110 in a view of 100 allows
        // at most 10. The max keeps the upper bound from falling below 0, which clamp needs.
        mScrolled = std::clamp(mScrolled, 0.0f, std::max(whole - view, 0.0f));
    };
    if (mMultiline) {
        const float above = static_cast<float>(lines.lineOf(caret)) * line;
        follow(above, above + line, static_cast<float>(lines.count()) * line,
               size.height - 2 * Padding - countRoom().height);
        return {Padding, std::round(size.height - Padding + mScrolled)};
    }
    const bool showsHint = mText.text().empty() && !isWriting();
    const float width =
        textWidth(showsHint ? mPlaceholder : encodeUtf8(shownCharacters()), mShown.fontSize());
    const float view = size.width - 2 * Padding - countRoom().width;
    follow(lines.xOf(caret), lines.xOf(caret), width, view);
    const float part = shareBefore(mAlign);
    // Alignment shares out spare room only. A width of 80 in a view of 200 with a share of 0.5
    // starts at 10 + 60 = 70; a text wider than the view has no spare room and just scrolls.
    return {std::round(Padding + std::max(view - width, 0.0f) * part - mScrolled),
            std::round((size.height + line) / 2)};
}

Rect EditBox::caretIn(const TextLines& lines) const {
    const std::size_t index = shownCaret();
    const float line = lineHeight(mShown.fontSize());
    const Point corner = followCaret(lines);
    // The rectangle begins at its lower edge, so the caret's own line is counted too, hence the +
    // 1.
    return {corner.x + lines.xOf(index),
            corner.y - static_cast<float>(lines.lineOf(index) + 1) * line, CaretWidth, line};
}

Rect EditBox::caretBox() const {
    const Rect box = caretIn(lines());
    // Both corners are converted, so that a scaled box gives a scaled size.
    const Point from = toWorld({box.x, box.y});
    const Point to = toWorld({box.x + box.width, box.y + box.height});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

void EditBox::draw(Renderer& renderer) {
    drawPart(renderer, mBackground, {});
    const bool showsHint = mText.text().empty() && !isWriting();
    mShown.setMaxWidth(wrapWidth());
    mShown.setText(showsHint ? mPlaceholder : encodeUtf8(shownCharacters()));
    mShown.setTextColor(showsHint ? mPlaceholderColor : mTextColor);

    const TextLines shown = lines();
    const Size size = contentSize();
    const Size taken = countRoom();
    const float rim = mMultiline ? Padding / 2 : 0;
    // The count's room is cut out, so scrolled text cannot run beneath the count, which is drawn
    // after popClip().
    renderer.pushClip({Padding / 2, rim + taken.height, size.width - Padding - taken.width,
                       size.height - 2 * rim - taken.height});
    const Size text = mShown.contentSize();
    // followCaret() gives the upper left corner, while the part is placed by its lower left one.
    const Point corner = followCaret(shown) - Point{0, text.height};
    // Before the text, so that the mark lies behind the letters.
    if (isWriting()) drawWriting(renderer, shown);
    drawPart(renderer, mShown, corner);
    renderer.popClip();
    if (isCounting()) drawCount(renderer);
}

void EditBox::drawCount(Renderer& renderer) {
    constexpr Color Quiet{170, 170, 160}, TooMany{240, 84, 64};
    mCount.setFontSize(CountSize);
    mCount.setText(countText());
    mCount.setTextColor(isTooLong() ? TooMany : Quiet);
    const Size size = contentSize();
    const Size count = mCount.contentSize();
    drawPart(renderer, mCount,
             {size.width - Padding - count.width,
              mMultiline ? Padding / 2 : std::round((size.height - count.height) / 2)});
}

void EditBox::drawWriting(Renderer& renderer, const TextLines& lines) {
    const bool isComposing = !mComposed.empty();
    const std::size_t from = mText.from();
    const std::size_t to = isComposing ? from + mComposed.size() : mText.to();
    const Point corner = followCaret(lines);
    const float height = lineHeight(mShown.fontSize());
    const int first = lines.lineOf(from), last = lines.lineOf(to);
    for (int line = first; line <= last; ++line) {
        const float left = line > first ? 0 : lines.xOf(from);
        // What goes on below reaches to the edge.
        const float right = line < last ? wrapWidth() : lines.xOf(to);
        const float below = static_cast<float>(line + 1) * height;
        renderer.rectangle(
            {corner.x + left, corner.y - below, right - left, isComposing ? 1 : height}, mTextColor,
            isComposing ? 1 : 0.35f);
    }
    const Rect caret = caretIn(lines);
    const double now = the<Clock>().processClock();
    // A caret that moved starts its blinking anew and so is seen at once. giveKeysBack() clears
    // mCaret, so the next writing starts that way too.
    if (std::exchange(mCaret, caret) != caret) mMovedAt = now;
    if (std::fmod(now - mMovedAt, 1.0) < 0.5) renderer.rectangle(caret, mTextColor, 1);
}

// Takes the text and how the box behaves, but not its listener, its next box or its helper; those
// have to be set on the new box.
void EditBox::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& box = static_cast<const EditBox&>(other);
    mBackground.takeLook(box.mBackground);
    mShown.takeLook(box.mShown);
    mText = box.mText;
    mPlaceholder = box.mPlaceholder;
    mPlaceholderColor = box.mPlaceholderColor;
    mTextColor = box.mTextColor;
    mAlign = box.mAlign;
    mMaxLength = box.mMaxLength;
    mMeasure = box.mMeasure;
    mNumbersOnly = box.mNumbersOnly;
    mMultiline = box.mMultiline;
    mSelecting = box.mSelecting;
}

}  // namespace engine

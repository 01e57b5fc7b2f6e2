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
constexpr auto Blanks = U" \u00A0\u3000";

}  // namespace

EditBox::EditBox(Size size, const std::string& background) {
    setTouchEnabled(true);
    if (!background.empty()) mBackground.setPicture(background);
    if (size != Size{}) setContentSize(size);
}

EditBox::~EditBox() {
    if (Services::has<Keys>() && isWriting()) the<Keys>().setWriter(nullptr);
}

void EditBox::setText(const std::string& text) {
    if (text == mText) return;
    mText = text;
    moveCaret(decodeUtf8(mText).size());
}

std::string EditBox::shownText() const {
    return mText.empty() && mComposed.empty() ? mPlaceholder : encodeUtf8(shownCharacters());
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
    if (auto* other = dynamic_cast<EditBox*>(the<Keys>().writer())) other->endWriting();
    the<Keys>().setWriter(this);
    if (!mIsSelected) moveCaret(mText.size());
    mElsewhere = the<Touches>().add(
        this,
        [this](const Touch& touch) {
            if (touch.phase == TouchPhase::Began && !isHit(touch.place)) endWriting();
            return false;
        },
        std::numeric_limits<int>::min(), false);
    tell(mEdited, *this, EditEvent::Began);
}

void EditBox::endWriting() {
    if (!isWriting()) return;
    if (!mComposed.empty()) write(encodeUtf8(mComposed));
    if (!mMultiline) dropOuterBlanks();
    giveKeysBack();
    tell(mEdited, *this, EditEvent::Ended);
    tell(mEdited, *this, EditEvent::Return);
}

void EditBox::dropOuterBlanks() {
    std::u32string characters = decodeUtf8(mText);
    characters.erase(characters.find_last_not_of(Blanks) + 1);
    characters.erase(0, characters.find_first_not_of(Blanks));
    setText(encodeUtf8(characters));
}

void EditBox::giveKeysBack() {
    the<Keys>().setWriter(nullptr);
    the<Touches>().remove(mElsewhere);
    mElsewhere.reset();
    mComposed.clear();
    mComposedCaret = 0;
}

int EditBox::length() const {
    return mMeasure ? mMeasure(mText) : static_cast<int>(decodeUtf8(mText).size());
}

bool EditBox::accepts(char32_t character) const {
    if (mNumbersOnly) return character >= '0' && character <= '9';
    return character == '\n' ? mMultiline : character >= 0x20 && character != 0x7F;
}

std::u32string EditBox::accepted(const std::string& text) const {
    std::u32string characters = decodeUtf8(text);
    std::erase_if(characters, [this](char32_t character) { return !accepts(character); });
    return characters;
}

void EditBox::write(const std::string& text) {
    compose("", 0);
    const std::u32string written = accepted(text);
    if (written.empty()) return;
    eraseSelected();
    std::u32string characters = decodeUtf8(mText);
    std::size_t caret = mCaret;
    const std::ptrdiff_t most = mNumbersOnly && mMaxLength > 0 ? mMaxLength : MostHeld;
    for (const char32_t c : written) {
        if (std::ssize(characters) < most) characters.insert(caret++, 1, c);
    }
    if (caret == mCaret) return;
    mText = encodeUtf8(characters);
    moveCaret(caret);
    tell(mEdited, *this, EditEvent::Inserted);
    tell(mEdited, *this, EditEvent::Changed);
}

void EditBox::compose(const std::string& text, int caret) {
    mComposed = accepted(text);
    if (!mComposed.empty()) eraseSelected();
    mComposedCaret = std::min<std::size_t>(std::max(caret, 0), mComposed.size());
}

void EditBox::edit(EditKey key) {
    if (!mComposed.empty() && key != EditKey::Done) return;
    const TextLines shown = lines();
    const int line = shown.lineOf(mCaret);
    switch (key) {
        case EditKey::Backspace:
            if (mIsSelected) return eraseSelected();
            if (mCaret > 0) eraseAt(mCaret - 1);
            return;
        case EditKey::Delete: return mIsSelected ? eraseSelected() : eraseAt(mCaret);
        case EditKey::Left: return moveCaret(mCaret > 0 ? mCaret - 1 : 0);
        case EditKey::Right: return moveCaret(mCaret + 1);
        case EditKey::Up: return moveCaret(shown.indexAt(line - 1, shown.xOf(mCaret)));
        case EditKey::Down: return moveCaret(shown.indexAt(line + 1, shown.xOf(mCaret)));
        case EditKey::Home: return moveCaret(shown.indexAt(line, 0));
        case EditKey::End: return moveCaret(shown.indexAt(line, std::numeric_limits<float>::max()));
        case EditKey::Enter: return mMultiline ? write("\n") : endWriting();
        case EditKey::Done: return endWriting();
    }
}

void EditBox::eraseAt(std::size_t index) {
    std::u32string characters = decodeUtf8(mText);
    if (index >= characters.size()) return;
    mText = encodeUtf8(characters.erase(index, 1));
    moveCaret(index);
    tell(mEdited, *this, EditEvent::Deleted);
    tell(mEdited, *this, EditEvent::Changed);
}

void EditBox::eraseSelected() {
    if (!mIsSelected) return;
    mText.clear();
    moveCaret(0);
    tell(mEdited, *this, EditEvent::Deleted);
    tell(mEdited, *this, EditEvent::Changed);
}

void EditBox::moveCaret(std::size_t index) {
    mIsSelected = false;
    mCaret = std::min(index, decodeUtf8(mText).size());
    mMovedAt = the<Clock>().processClock();
}

void EditBox::moveCaretTo(Point inScene) {
    if (!mComposed.empty()) return;
    const TextLines shown = lines();
    const Point inText = toNode(inScene) - followCaret(shown);
    moveCaret(shown.indexAt(static_cast<int>(-inText.y / lineHeight(mShown.fontSize())), inText.x));
}

void EditBox::onTouch(const Touch& touch, bool inside) {
    if (touch.phase == TouchPhase::Ended && inside) takeTap(touch.place);
    Widget::onTouch(touch, inside);
}

// The first tap goes on where the text ends, or selects it; a further one points into it.
void EditBox::takeTap(Point place) {
    const bool isFirst = !isWriting();
    const bool comesBack = std::exchange(mIsLeft, false);
    beginWriting();
    if (mNumbersOnly || (isFirst && mSelecting)) return selectAll();
    // Whoever taps twice out of habit, or to bring this window back, means to write over what is
    // selected.
    const bool isAimed = !mIsSelected || !(comesBack || the<Touches>().isInRow());
    if (!isFirst && isAimed) moveCaretTo(place);
}

void EditBox::onExit() {
    // Nobody hears of it: the screen is closing.
    if (isWriting()) giveKeysBack();
    Widget::onExit();
}

std::u32string EditBox::shownCharacters() const {
    return decodeUtf8(mText).insert(mCaret, mComposed);
}

bool EditBox::isCounting() const {
    return mMaxLength > 0 && !mNumbersOnly && (isWriting() || isTooLong());
}

std::string EditBox::countText() const {
    return std::to_string(length()) + "/" + std::to_string(mMaxLength);
}

Size EditBox::countRoom() const {
    if (!isCounting()) return {};
    return mMultiline ? Size{0, lineHeight(CountSize)}
                      : Size{textWidth(countText(), CountSize) + Padding, 0};
}

float EditBox::wrapWidth() const {
    return mMultiline ? contentSize().width - 2 * Padding : 0;
}

TextLines EditBox::lines() const {
    return {shownCharacters(), mShown.fontSize(), wrapWidth()};
}

Point EditBox::followCaret(const TextLines& lines) const {
    const Size size = contentSize();
    const float line = lineHeight(mShown.fontSize());
    const std::size_t caret = mMultiline && !isWriting() ? 0 : mCaret + mComposedCaret;
    const auto follow = [this](float from, float to, float whole, float view) {
        mScrolled = std::max(std::min(mScrolled, from), to - view);
        mScrolled = std::clamp(mScrolled, 0.0f, std::max(whole - view, 0.0f));
    };
    if (mMultiline) {
        const float above = static_cast<float>(lines.lineOf(caret)) * line;
        follow(above, above + line, static_cast<float>(lines.count()) * line,
               size.height - 2 * Padding - countRoom().height);
        return {Padding, std::round(size.height - Padding + mScrolled)};
    }
    const bool showsHint = mText.empty() && !isWriting();
    const float width =
        textWidth(showsHint ? mPlaceholder : encodeUtf8(shownCharacters()), mShown.fontSize());
    const float view = size.width - 2 * Padding - countRoom().width;
    follow(lines.xOf(caret), lines.xOf(caret), width, view);
    const float part = shareBefore(mAlign);
    return {std::round(Padding + std::max(view - width, 0.0f) * part - mScrolled),
            std::round((size.height + line) / 2)};
}

Rect EditBox::caretIn(const TextLines& lines) const {
    const std::size_t index = mCaret + mComposedCaret;
    const float line = lineHeight(mShown.fontSize());
    const Point corner = followCaret(lines);
    return {corner.x + lines.xOf(index),
            corner.y - static_cast<float>(lines.lineOf(index) + 1) * line, CaretWidth, line};
}

Rect EditBox::caretBox() const {
    const Rect box = caretIn(lines());
    const Point from = toWorld({box.x, box.y});
    const Point to = toWorld({box.x + box.width, box.y + box.height});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

void EditBox::draw(Renderer& renderer) {
    drawPart(renderer, mBackground, {});
    const bool showsHint = mText.empty() && !isWriting();
    mShown.setMaxWidth(wrapWidth());
    mShown.setText(showsHint ? mPlaceholder : encodeUtf8(shownCharacters()));
    mShown.setTextColor(showsHint ? mPlaceholderColor : mTextColor);

    const TextLines shown = lines();
    const Size size = contentSize();
    const Size taken = countRoom();
    const float rim = mMultiline ? Padding / 2 : 0;
    renderer.pushClip({Padding / 2, rim + taken.height, size.width - Padding - taken.width,
                       size.height - 2 * rim - taken.height});
    const Size text = mShown.contentSize();
    const Point corner = followCaret(shown) - Point{0, text.height};
    if (isWriting() && mIsSelected)
        renderer.rectangle({corner.x, corner.y, text.width, text.height}, mTextColor, 0.35f);
    drawPart(renderer, mShown, corner);
    if (isWriting()) drawWriting(renderer, shown);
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

void EditBox::drawWriting(Renderer& renderer, const TextLines& lines) const {
    const Point corner = followCaret(lines);
    const float size = mShown.fontSize();
    for (std::size_t i = 0; i < mComposed.size(); ++i) {
        const float below = static_cast<float>(lines.lineOf(mCaret + i) + 1) * lineHeight(size);
        const float width = the<Glyphs>().advance(Face::Text, size, mComposed[i]);
        renderer.rectangle({corner.x + lines.xOf(mCaret + i), corner.y - below, width, 1},
                           mTextColor, 1);
    }
    if (std::fmod(the<Clock>().processClock() - mMovedAt, 1.0) < 0.5)
        renderer.rectangle(caretIn(lines), mTextColor, 1);
}

void EditBox::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& box = static_cast<const EditBox&>(other);
    mBackground.takeLook(box.mBackground);
    mShown.takeLook(box.mShown);
    setText(box.mText);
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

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
    mText = text;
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
    giveKeysBack();
    tell(mEdited, *this, EditEvent::Ended);
    tell(mEdited, *this, EditEvent::Return);
}

void EditBox::giveKeysBack() {
    the<Keys>().setWriter(nullptr);
    the<Touches>().remove(mElsewhere);
    mElsewhere.reset();
}

void EditBox::write(const std::string& text) {
    std::u32string characters = decodeUtf8(mText);
    const std::size_t before = characters.size();
    for (const char32_t c : decodeUtf8(text)) {
        const bool wanted = mNumbersOnly ? c >= '0' && c <= '9' : c >= 0x20 && c != 0x7F;
        const bool fits =
            mMaxLength <= 0 || characters.size() < static_cast<std::size_t>(mMaxLength);
        if (wanted && fits) characters += c;
    }
    if (characters.size() == before) return;
    mText = encodeUtf8(characters);
    tell(mEdited, *this, EditEvent::Inserted);
    tell(mEdited, *this, EditEvent::Changed);
}

void EditBox::erase() {
    std::u32string characters = decodeUtf8(mText);
    if (characters.empty()) return;
    characters.pop_back();
    mText = encodeUtf8(characters);
    tell(mEdited, *this, EditEvent::Deleted);
    tell(mEdited, *this, EditEvent::Changed);
}

void EditBox::confirm() {
    endWriting();
}

void EditBox::onTouch(const Touch& touch, bool inside) {
    if (touch.phase == TouchPhase::Ended && inside) beginWriting();
    Widget::onTouch(touch, inside);
}

void EditBox::onExit() {
    // Nobody hears of it: the screen is closing.
    if (isWriting()) giveKeysBack();
    Widget::onExit();
}

void EditBox::draw(Renderer& renderer) {
    drawPart(renderer, mBackground, {});
    const bool writing = isWriting();
    const bool empty = mText.empty();
    mShown.setText(empty && !writing ? mPlaceholder : mText);
    mShown.setTextColor(empty ? mPlaceholderColor : mTextColor);

    const Size size = contentSize(), text = mShown.contentSize();
    const float room = size.width - 2 * Padding - text.width;
    float x = mAlign == HorizontalAlign::Left     ? 0
              : mAlign == HorizontalAlign::Center ? room / 2
                                                  : room;
    // What does not fit shows its end while it is written, else its beginning.
    if (room < 0) x = writing ? room : 0;
    x = std::round(x + Padding);
    const float y = std::round((size.height - text.height) / 2);
    renderer.pushClip({Padding / 2, 0, size.width - Padding, size.height});
    drawPart(renderer, mShown, {x, y});
    if (writing && std::fmod(the<Clock>().processClock(), 1.0) < 0.5)
        renderer.rectangle({x + text.width + 1, y + 2, 2, text.height - 4}, mTextColor, 1);
    renderer.popClip();
}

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
    mNumbersOnly = box.mNumbersOnly;
}

}  // namespace engine

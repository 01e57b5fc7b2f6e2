/*
 * Implements a bar filled by percentage, a slider and a check box. The slider and the check box
 * draw their pictures as parts, so their size, touches and copying go through the widget around
 * them. A touch first changes the value, then calls the change listener, and last goes on to
 * Widget::onTouch for the general touch listener. Setting a value from code calls neither.
 */
#include "engine/widget/ValueWidgets.h"

#include <algorithm>

#include "engine/base/Services.h"

namespace engine {

LoadingBar::LoadingBar(const std::string& picture) {
    setPicture(picture);
}

void LoadingBar::setPicture(const std::string& path) {
    mTexture = path.empty() ? nullptr : the<TextureCache>().get(path);
    // Until a size is set from outside, the bar follows its picture, and shrinks to nothing
    // without one. The call names Widget because the bar's own setContentSize would mark the size
    // as fixed.
    if (!mFixedSize) Widget::setContentSize(mTexture ? mTexture->size() : Size{});
}

void LoadingBar::setPercent(float percent) {
    mPercent = std::clamp(percent, 0.0f, 100.0f);
}

void LoadingBar::setContentSize(Size size) {
    mFixedSize = true;
    Widget::setContentSize(size);
}

void LoadingBar::draw(Renderer& renderer) {
    if (!mTexture || mPercent <= 0) return;
    const float filled = mPercent / 100;
    const Size whole = mTexture->size(), shown = contentSize();
    // Source and target are cut by the same share, so the picture is uncovered and not squeezed.
    // At 25 percent, a texture 200 wide on a bar 400 wide gives its left 50 to the left 100.
    renderer.picture(mTexture, {0, 0, whole.width * filled, whole.height},
                     {0, 0, shown.width * filled, shown.height});
}

void LoadingBar::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& bar = static_cast<const LoadingBar&>(other);
    mTexture = bar.mTexture;
    mFixedSize = bar.mFixedSize;
    mPercent = bar.mPercent;
}

Slider::Slider(const std::string& bar, const std::string& fill, const std::string& knob) {
    setTouchEnabled(true);
    setPictures(bar, fill, knob);
}

void Slider::setPictures(const std::string& bar, const std::string& fill, const std::string& knob) {
    mBar.setPicture(bar);
    mFill.setPicture(fill);
    mKnob.setPicture(knob);
    // Only a slider that has no size yet takes that of its bar; later pictures leave the size
    // alone.
    if (contentSize() == Size{}) Widget::setContentSize(mBar.contentSize());
}

void Slider::setPercent(float percent) {
    mPercent = std::clamp(percent, 0.0f, 100.0f);
    mFill.setPercent(mPercent);
}

void Slider::setContentSize(Size size) {
    mBar.setContentSize(size);
    Widget::setContentSize(size);
}

void Slider::draw(Renderer& renderer) {
    const Size size = contentSize(), knob = mKnob.contentSize();
    drawPart(renderer, mBar, {});
    drawInMiddle(renderer, mFill);
    // The middle of the knob marks the value. With a width of 200 and a knob of 20, 25 percent
    // puts its left edge at 40, and 0 percent at -10, so half of it hangs over the end.
    drawPart(renderer, mKnob,
             {size.width * mPercent / 100 - knob.width / 2, (size.height - knob.height) / 2});
}

void Slider::onTouch(const Touch& touch, bool inside) {
    if (touch.phase != TouchPhase::Cancelled && contentSize().width > 0) {
        const float before = mPercent;
        // A touch at 50 on a width of 200 gives 25 percent. A finger beyond either end is clamped
        // by setPercent, and the width check above keeps the division from meeting zero.
        setPercent(toNode(touch.place).x / contentSize().width * 100);
        // Called through a copy, since the listener may set another one while it runs.
        if (const auto changed = mChanged; changed && mPercent != before) changed(mPercent);
    }
    Widget::onTouch(touch, inside);
}

void Slider::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& slider = static_cast<const Slider&>(other);
    mBar.takeLook(slider.mBar);
    mFill.takeLook(slider.mFill);
    mKnob.takeLook(slider.mKnob);
    // The fill has brought its own percentage along, so only the knob's value is left to copy.
    mPercent = slider.mPercent;
}

CheckBox::CheckBox(const std::string& box, const std::string& tick) {
    setTouchEnabled(true);
    setPictures(box, tick);
}

void CheckBox::setPictures(const std::string& box, const std::string& tick) {
    mBox.setPicture(box);
    mTick.setPicture(tick);
    if (contentSize() == Size{}) Widget::setContentSize(mBox.contentSize());
}

void CheckBox::draw(Renderer& renderer) {
    drawInMiddle(renderer, mBox);
    if (mSelected) drawInMiddle(renderer, mTick);
}

void CheckBox::onTouch(const Touch& touch, bool inside) {
    // Only lifting the finger inside flips the tick; sliding off or a cancelled touch leaves it.
    if (touch.phase == TouchPhase::Ended && inside) {
        mSelected = !mSelected;
        if (const auto changed = mChanged) changed(mSelected);
    }
    Widget::onTouch(touch, inside);
}

void CheckBox::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& box = static_cast<const CheckBox&>(other);
    mBox.takeLook(box.mBox);
    mTick.takeLook(box.mTick);
    mSelected = box.mSelected;
}

}  // namespace engine

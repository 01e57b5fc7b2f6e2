/*
 * Draws a bar, a fill and a knob as parts of one widget and turns touches into a percentage.
 * `setPercent` keeps the fill in step with the value, while the knob's place is worked out anew in
 * each `draw`. Only a touch tells the listener, not a call of `setPercent`.
 */
#include "engine/widget/Slider.h"

#include <algorithm>

namespace engine {

Slider::Slider(const std::string& bar, const std::string& fill, const std::string& knob) {
    setTouchEnabled(true);
    setPictures(bar, fill, knob);
}

void Slider::setPictures(const std::string& bar, const std::string& fill, const std::string& knob) {
    mBar.setPicture(bar);
    mFill.setPicture(fill);
    mKnob.setPicture(knob);
    // Only a slider without a size takes that of the bar, so changing pictures later keeps the
    // size.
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
    drawPart(renderer, mKnob,
             {size.width * mPercent / 100 - knob.width / 2, (size.height - knob.height) / 2});
}

void Slider::onTouch(const Touch& touch, bool inside) {
    if (touch.phase != TouchPhase::Cancelled && contentSize().width > 0) {
        const float before = mPercent;
        setPercent(toNode(touch.place).x / contentSize().width * 100);
        // A finger beyond either end is clamped to the same value and so stays silent.
        if (mPercent != before) tell(mChanged, mPercent);
    }
    Widget::onTouch(touch, inside);
}

void Slider::takeLook(const Widget& other) {
    Widget::takeLook(other);
    const auto& slider = static_cast<const Slider&>(other);
    mBar.takeLook(slider.mBar);
    mFill.takeLook(slider.mFill);
    mKnob.takeLook(slider.mKnob);
    mPercent = slider.mPercent;
}

}  // namespace engine

/*
 * Draws a box and, while it is selected, a tick over it, and flips that state when a touch ends
 * inside.
 */
#include "engine/widget/CheckBox.h"

namespace engine {

CheckBox::CheckBox(const std::string& box, const std::string& tick) {
    setTouchEnabled(true);
    setPictures(box, tick);
}

void CheckBox::setPictures(const std::string& box, const std::string& tick) {
    mBox.setPicture(box);
    mTick.setPicture(tick);
    // A size set before stays, and later pictures do not change it.
    if (contentSize() == Size{}) Widget::setContentSize(mBox.contentSize());
}

void CheckBox::draw(Renderer& renderer) {
    drawInMiddle(renderer, mBox);
    if (mSelected) drawInMiddle(renderer, mTick);
}

void CheckBox::onTouch(const Touch& touch, bool inside) {
    if (touch.phase == TouchPhase::Ended && inside) {
        // Flipped before the listener is told, so isSelected() already agrees with what it hears.
        mSelected = !mSelected;
        tell(mChanged, mSelected);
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

/*
 * A button that changes its picture with its state and grows a little while it is held. Changes of
 * pictures, brightness and highlight all end in `showState`, which works out picture, shader and
 * size anew from the current flags. A touch sets the highlight before the base class gets it, and
 * the zoom follows that highlight from visit to visit.
 */
#include "engine/widget/Button.h"

#include <cmath>

namespace engine {
namespace {

constexpr float PressedZoom = 1.06f;
// The part of the way that the zoom goes in one frame.
constexpr float ZoomPace = 0.4f;

}  // namespace

Button::Button(const std::string& normal, const std::string& pressed, const std::string& disabled) {
    setTouchEnabled(true);
    setPictures(normal, pressed, disabled);
}

void Button::setPictures(const std::string& normal, const std::string& pressed,
                         const std::string& disabled) {
    mNormal = normal;
    mPressed = pressed;
    mDisabled = disabled;
    showState();
}

void Button::setNormalPicture(const std::string& path) {
    setPictures(path, mPressed, mDisabled);
}
void Button::setNineSlice(const Rect& middle) {
    mFace.setNineSlice(middle);
}

void Button::setContentSize(Size size) {
    // From now on `showState` leaves the size alone, whatever picture comes.
    mFixedSize = true;
    mFace.setContentSize(size);
    Widget::setContentSize(size);
}

void Button::setBright(bool bright) {
    Widget::setBright(bright);
    showState();
}

void Button::setHighlighted(bool highlighted) {
    Widget::setHighlighted(highlighted);
    showState();
}

void Button::showState() {
    const bool dimmed = !isBright() && !mDisabled.empty();
    const bool pressed = isBright() && isHighlighted() && !mPressed.empty();
    // Dimmed and pressed exclude each other through `isBright`. A state without a picture of its
    // own falls back to the normal one, and a button that is not bright then gets the dimming
    // shader instead.
    const std::string& path = dimmed ? mDisabled : pressed ? mPressed : mNormal;
    if (path != mFace.picture()) mFace.setPicture(path);
    setShader(isBright() || dimmed ? "" : DimShader);
    // The size is that of the normal picture, so that a press moves nothing.
    if (!mFixedSize && path == mNormal) Widget::setContentSize(mFace.contentSize());
}

void Button::onTouch(const Touch& touch, bool inside) {
    const bool down = touch.phase == TouchPhase::Began || touch.phase == TouchPhase::Moved;
    // Sliding off the button lets go of it and sliding back presses it again; any phase other than
    // the two above lets go too. Comparing first spares `showState` on moves that change nothing.
    if (isHighlighted() != (down && inside)) setHighlighted(down && inside);
    Widget::onTouch(touch, inside);
}

void Button::draw(Renderer& renderer) {
    drawInMiddle(renderer, mFace);
    drawInMiddle(renderer, mTitle);
}

void Button::visit(Renderer& renderer, const Transform& parent, float opacity, Color tint) {
    const float wanted = mZooms && isHighlighted() ? PressedZoom : 1;
    // Covers 0.4 of what is left at each visit: 1, 1.024, 1.0384 and so on towards 1.06.
    mZoom += (wanted - mZoom) * ZoomPace;
    // The steps shrink without quite arriving. Snapping to the goal lets the comparison with
    // exactly 1 below succeed.
    if (std::abs(wanted - mZoom) < 0.002f) mZoom = wanted;
    if (mZoom == 1) return Widget::visit(renderer, parent, opacity, tint);
    // Only what is seen grows: game code reads and sets the scale for its own ends.
    const Size size = contentSize();
    // The zoom is applied outside the button's own transform, so its middle is needed in the
    // parent's coordinates.
    const Point middle = localTransform().apply({size.width / 2, size.height / 2});
    // The offset holds the middle still: at x = 100 and zoom 1.06 it is -6, and 106 - 6 is 100
    // again.
    const Transform zoomed{mZoom, 0, 0, mZoom, middle.x * (1 - mZoom), middle.y * (1 - mZoom)};
    Widget::visit(renderer, parent * zoomed, opacity, tint);
}

void Button::takeLook(const Widget& other) {
    Widget::takeLook(other);
    // `other` has to be a Button, which the cast takes for granted. The zoom under way is not
    // taken over.
    const auto& button = static_cast<const Button&>(other);
    mFace.takeLook(button.mFace);
    mTitle.takeLook(button.mTitle);
    mNormal = button.mNormal;
    mPressed = button.mPressed;
    mDisabled = button.mDisabled;
    mZooms = button.mZooms;
    mFixedSize = button.mFixedSize;
}

}  // namespace engine

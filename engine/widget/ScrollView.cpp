/*
 * Moves an inner panel behind a clipping window. Each `step` does one of three things: it follows
 * a timed motion, measures the speed of a dragging finger, or lets the content roll out. Touches
 * and the wheel end up in `letGo`, which subclasses may override to choose where the content goes.
 * Moves by drag and roll pass through `moveByPlayer`, which tells the listener; `scrollTo`
 * bypasses it. Places are those of the inner panel's lower left corner, so they are 0 or negative
 * while within bounds.
 */
#include "engine/widget/ScrollView.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Touching a view that rolls faster than this stops it and taps nothing.
constexpr float CatchSpeed = 80;
// The speed falls by a factor and would never reach 0 by itself; below this it counts as rest.
constexpr float RestSpeed = 8;
// Rolls out over about seventy design units.
constexpr float NotchSpeed = 260;

float length(Point p) {
    return std::hypot(p.x, p.y);
}

}  // namespace

ScrollView::ScrollView(Size size, Direction direction)
    : Panel(size), mInner(make<Panel>(size)), mDirection(direction) {
    setClipping(true);
    setTouchEnabled(true);
    addChild(mInner);
}

void ScrollView::onEnter() {
    Panel::onEnter();
    mInner->setUpdate([this](float seconds) { step(seconds); });
}

void ScrollView::setTouchEnabled(bool enabled) {
    // Nobody would tell that the finger has gone.
    if (!enabled) {
        mHolder.reset();
        mDragging = false;
    }
    Panel::setTouchEnabled(enabled);
}

void ScrollView::setContentSize(Size size) {
    Panel::setContentSize(size);
    // Passes the old inner size through the minimum again, as the view may now be larger than its
    // content.
    setInnerSize(mInner->contentSize());
}

void ScrollView::setInnerSize(Size size) {
    const Size view = contentSize();
    const Size now{std::max(size.width, view.width), std::max(size.height, view.height)};
    // Height grows upwards from the corner, so the corner moves down by as much to keep the top in
    // place: from 300 to 500 high, y goes from 0 to -200.
    const float grown = now.height - mInner->contentSize().height;
    mInner->setContentSize(now);
    const Point place = innerPlace() - Point{0, grown};
    // Under a finger the content may stand beyond an end, and clamping would tear it away.
    mInner->setPosition(mHolder ? place : nearest(place));
    // Otherwise the next step would take this shift for movement of the finger.
    mLastPlace = innerPlace();
}

// The closest place without a gap at an end. For a view of 300 and an inner length of 500 that is
// -200 to 0; the inner `min` keeps the limits in order if the content is shorter.
Point ScrollView::nearest(Point place) const {
    const Size view = contentSize(), inner = mInner->contentSize();
    return {std::clamp(place.x, std::min(0.0f, view.width - inner.width), 0.0f),
            std::clamp(place.y, std::min(0.0f, view.height - inner.height), 0.0f)};
}

Point ScrollView::placeAt(float percent) const {
    const Size view = contentSize(), inner = mInner->contentSize();
    const float part = std::clamp(percent, 0.0f, 100.0f) / 100;
    if (mDirection == Direction::Horizontal)
        return {(view.width - inner.width) * part, innerPlace().y};
    // Upwards is positive, so the top is the most negative place: 25 percent of a 200 range gives
    // -150, and `percent` turns that back into 25. `Both` is treated as vertical.
    return {innerPlace().x, (view.height - inner.height) * (1 - part)};
}

void ScrollView::jumpToPercent(float percent) {
    prepare();
    scrollTo(placeAt(percent), 0);
}

void ScrollView::scrollToPercent(float percent, double seconds) {
    prepare();
    scrollTo(placeAt(percent), seconds);
}

float ScrollView::percent() const {
    const Size view = contentSize(), inner = mInner->contentSize();
    const bool across = mDirection == Direction::Horizontal;
    const float range = across ? inner.width - view.width : inner.height - view.height;
    if (range <= 0) return 0;
    const float gone = across ? -innerPlace().x : innerPlace().y + range;
    return std::clamp(gone / range * 100, 0.0f, 100.0f);
}

// Replaces any roll or earlier motion. A duration of 0 moves at once and leaves no motion for
// `step`. The place is not clamped, so callers must pass one within bounds.
void ScrollView::scrollTo(Point place, double seconds) {
    mSpeed = {};
    mMotion = {innerPlace(), place, 0, seconds};
    if (seconds <= 0) mInner->setPosition(place);
}

void ScrollView::step(float seconds) {
    if (seconds <= 0) return;
    if (mMotion.duration > 0) {
        mMotion.elapsed += seconds;
        // The cube of the remaining time makes the end slow: at half time only an eighth of the
        // way is left. Cutting off at 0 makes the last step land exactly on the target.
        const auto rest = static_cast<float>(std::max(0.0, 1 - mMotion.elapsed / mMotion.duration));
        mInner->setPosition(mMotion.to + (mMotion.from - mMotion.to) * (rest * rest * rest));
        if (rest == 0) mMotion.duration = 0;
    } else if (mDragging) {
        const Point speed = (innerPlace() - mLastPlace) * (1 / seconds);
        // Smooths uneven finger moves, yet forgets quickly: a finger that rests before lifting
        // brings 1000 down to 400, then 160.
        mSpeed = mSpeed * 0.4f + speed * 0.6f;
    } else if (!mHolder) {
        roll(seconds);
    }
    mLastPlace = innerPlace();
}

// One step of rolling out. The factors are exponentials of the time, so the braking hardly depends
// on the step rate. Beyond an end the speed is braked harder while the content is drawn home.
void ScrollView::roll(float seconds) {
    Point place = innerPlace();
    if (mSpeed == Point{} && place == nearest(place)) return;
    place += mSpeed * seconds;
    mSpeed = mSpeed * std::exp(-3.5f * seconds);
    const Point home = nearest(place);
    if (place != home) {
        const Point way = home - place;
        mSpeed = mSpeed * std::exp(-14 * seconds);
        place += way * (1 - std::exp(-11 * seconds));
        // Without bounce the end is a hard stop. With it, the last half unit is skipped, since the
        // pull alone would only come ever closer.
        if (!mBounces || length(home - place) < 0.5f) {
            place = home;
            mSpeed = {};
        }
    }
    if (length(mSpeed) < RestSpeed) mSpeed = {};
    moveByPlayer(place);
}

bool ScrollView::canDrag() const {
    return mBounces || innerSize() != contentSize();
}

void ScrollView::letGo(Point speed) {
    mSpeed = speed;
}

// Sees touches on the view and on its items; true means that the view takes the touch for itself.
// Only the first finger counts until it is lifted.
bool ScrollView::onTouchWithin(const Touch& touch) {
    // Once the view moves, it keeps the other fingers from its items.
    if (mHolder && mHolder != touch.finger) return mDragging;
    const Point finger = toNode(touch.place);
    switch (touch.phase) {
        case TouchPhase::Began:
            mHolder = touch.finger;
            mDragging = length(mSpeed) > CatchSpeed;
            mSpeed = {};
            mFinger = finger;
            tellListener(touch.phase);
            return mDragging;
        case TouchPhase::Moved: {
            tellListener(touch.phase);
            // The listener just told may have switched touch off, which clears the holder.
            if (!mHolder) return false;
            const Point way = finger - mFinger;
            // Until the drag begins, `mFinger` stays at the starting point, so slow moves add up
            // to the reach. The move that crosses it only starts the drag, which keeps the content
            // from jumping by that distance.
            if (!mDragging) {
                const float across = std::abs(way.x), up = std::abs(way.y);
                const bool mine = mDirection == Direction::Both         ? true
                                  : mDirection == Direction::Horizontal ? across > up
                                                                        : up > across;
                if (!mine || length(way) < TapReach || !canDrag()) return false;
                mDragging = true;
                mMotion.duration = 0;
            } else {
                drag(way);
            }
            mFinger = finger;
            return true;
        }
        case TouchPhase::Ended:
        case TouchPhase::Cancelled: {
            if (!mHolder) return false;
            // The finger's state is cleared before `letGo` and the listener run, so both find the
            // view released and may start a motion.
            const bool dragged = std::exchange(mDragging, false);
            mHolder.reset();
            const Point speed = mSpeed;
            mSpeed = {};
            if (dragged) letGo(speed);
            tellListener(touch.phase);
            return dragged;
        }
    }
    return false;
}

bool ScrollView::onWheelWithin(float notches) {
    prepare();
    // With bounce on, `canDrag` holds even if the content just fits, so the sizes are compared as
    // well.
    if (mHolder || !canDrag() || innerSize() == contentSize()) return false;
    const float speed = notches * NotchSpeed;
    mMotion.duration = 0;
    // Added to the present speed, so quick notches build up. From rest a single notch gives 260,
    // enough to pass the flick speed of `PageView` and turn a page.
    letGo(mSpeed + (mDirection == Direction::Horizontal ? Point{-speed, 0} : Point{0, speed}));
    return true;
}

void ScrollView::drag(Point by) {
    if (mDirection == Direction::Vertical) by.x = 0;
    if (mDirection == Direction::Horizontal) by.y = 0;
    const Point place = innerPlace();
    const Point wanted = place + by;
    if (!mBounces) return moveByPlayer(nearest(wanted));
    // Beyond the ends the content follows the finger half as far.
    const Point beyond = wanted - nearest(wanted);
    const bool held = beyond != Point{};
    moveByPlayer(held ? place + by * 0.5f : wanted);
}

void ScrollView::moveByPlayer(Point place) {
    if (place == innerPlace()) return;
    mInner->setPosition(place);

    // -2 beyond the top, -1 at the top, 0 between, 1 at the bottom, 2 beyond it.
    const bool across = mDirection == Direction::Horizontal;
    const Size view = contentSize(), inner = innerSize();
    const float fromTop = across ? -place.x : place.y + inner.height - view.height;
    const float range = across ? inner.width - view.width : inner.height - view.height;
    // The order of the tests matters when the content just fits: top and bottom coincide, and it
    // counts as top.
    const int zone = fromTop < 0 ? -2 : fromTop > range ? 2 : fromTop == 0 ? -1 : fromTop == range;
    const int before = std::exchange(mZone, zone);

    tell(mScrolled, ScrollEvent::Scrolling);
    if (zone == before) return;
    if (zone == -2) tell(mScrolled, ScrollEvent::BounceTop);
    if (zone == 2) tell(mScrolled, ScrollEvent::BounceBottom);
    // Coming back from beyond an end is not reported as reaching it, because the bounce was
    // already told.
    if (zone == -1 && before != -2) tell(mScrolled, ScrollEvent::Top);
    if (zone == 1 && before != 2) tell(mScrolled, ScrollEvent::Bottom);
}

void ScrollView::takeLook(const Widget& other) {
    Panel::takeLook(other);
    const auto& view = static_cast<const ScrollView&>(other);
    mDirection = view.mDirection;
    mBounces = view.mBounces;
    // Set directly, as `setInnerSize` would shift and clamp the place that is copied next.
    mInner->setContentSize(view.innerSize());
    mInner->setPosition(view.innerPlace());
    mLastPlace = innerPlace();
}

void ScrollView::takeContents(const Widget& other) {
    // The constructor has already made the inner panel, so only what stands in it is copied.
    mInner->takeContents(static_cast<const ScrollView&>(other).inner());
}

void ScrollView::addContent(std::shared_ptr<Widget> content, int z) {
    mInner->addChild(std::move(content), z);
}

}  // namespace engine

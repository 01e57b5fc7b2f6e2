/*
 * Gives nodes touches, copying and the drawing of parts. While a widget is in the running scene,
 * its handler passes touches to handle(), which asks the touch-enabled widgets from this one
 * outwards whether they take the touch, and otherwise gives it to onTouch() and so to the
 * listener. Once a touch is taken, its later phases go to the taker alone. Leaving the scene or
 * being switched off ends a touch under way through dropTouch().
 */
#include "engine/widget/Widget.h"

#include <cmath>

#include "engine/base/Services.h"

namespace engine {

Widget::Widget() {
    setCascading(true);
    setAnchor({0.5f, 0.5f});
}

void Widget::listen() {
    // Called both on entering the scene and on enabling touches, in either order; it registers
    // once, when both hold. After that, switching touches off and on only flips the handler's
    // flag.
    if (mHandler || !mTouchEnabled || !isRunning()) return;
    mHandler = the<Touches>().add(this, [this](const Touch& touch) { return handle(touch); });
    mHandler->onWheel = [this](Point place, float notches) {
        if (!isHit(place)) return false;
        // The innermost container that has a use for the wheel ends the search. The wheel counts
        // as handled even when none has, so it does not reach what lies below.
        for (const auto& container : containers()) {
            if (container->onWheelWithin(notches)) break;
        }
        return true;
    };
}

void Widget::onEnter() {
    listen();
}

void Widget::onExit() {
    dropTouch();
    if (mHandler) the<Touches>().remove(mHandler);
    mHandler.reset();
}

void Widget::setTouchEnabled(bool enabled) {
    if (enabled == mTouchEnabled) return;
    mTouchEnabled = enabled;
    if (!enabled) dropTouch();
    if (mHandler) mHandler->enabled = enabled;
    listen();
}

void Widget::setBright(bool bright) {
    mBright = bright;
    setShader(bright ? "" : DimShader);
}

bool Widget::isHit(Point inScene) const {
    const auto holds = [inScene](const Widget& widget) {
        const Transform world = widget.worldTransform();
        const Size size = widget.contentSize();
        // What is scaled to nothing can't be touched.
        return world.a * world.d != world.b * world.c &&
               Rect{0, 0, size.width, size.height}.contains(world.inverse().apply(inScene));
    };
    if (!holds(*this)) return false;
    // Every clipping widget above must hold the point too, or a row scrolled out of its list could
    // still be tapped.
    for (const Node* above = parent(); above != nullptr; above = above->parent()) {
        const auto* widget = dynamic_cast<const Widget*>(above);
        if (widget && widget->isClipping() && !holds(*widget)) return false;
    }
    return true;
}

std::vector<std::shared_ptr<Widget>> Widget::containers() {
    // Shared pointers keep these widgets alive while listeners run that may take them out of the
    // tree.
    std::vector<std::shared_ptr<Widget>> found;
    for (Node* above = this; above != nullptr; above = above->parent()) {
        auto widget = std::dynamic_pointer_cast<Widget>(above->shared_from_this());
        if (widget && widget->mTouchEnabled) found.push_back(std::move(widget));
    }
    return found;
}

bool Widget::handle(const Touch& touch) {
    const bool inside = isHit(touch.place);
    if (touch.phase == TouchPhase::Began) {
        if (!inside) return false;
        mTaken = false;
        mTakenBy.reset();
    }
    const bool over = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    mFinger = over ? std::nullopt : std::optional(touch.finger);
    // The taker is held weakly: if it is gone, the rest of the touch is swallowed and goes to
    // nobody else.
    if (mTaken) {
        if (mTakenBy) mTakenBy->onTouchWithin(touch);
        return true;
    }

    const auto around = containers();
    for (const auto& taker : around) {
        if (!taker->onTouchWithin(touch)) continue;
        mTaken = true;
        mTakenBy = taker.get();
        Touch cancelled = touch;
        cancelled.phase = TouchPhase::Cancelled;
        for (const auto& other : around) {
            if (other != taker) other->onTouchWithin(cancelled);
        }
        // On the first phase this widget's onTouch has heard nothing yet, so there is nothing to
        // cancel.
        if (touch.phase != TouchPhase::Began && taker.get() != this) onTouch(cancelled, false);
        return true;
    }
    // One of the containers' listeners may have switched this widget off or taken it away.
    if (mTouchEnabled && isRunning()) onTouch(touch, inside);
    return true;
}

void Widget::dropTouch() {
    if (!mFinger) return;
    // The finger is cleared before anyone is told, so a call back into dropTouch() from here
    // returns at once.
    const Touch cancelled{*std::exchange(mFinger, std::nullopt), TouchPhase::Cancelled, {}, {}};
    setHighlighted(false);
    for (const auto& container : containers()) container->onTouchWithin(cancelled);
}

void Widget::onTouch(const Touch& touch, bool inside) {
    const Point way = touch.place - touch.start;
    // Once the finger has gone farther than TapReach from its start, it counts as moved until the
    // next touch begins, even if it comes back. A way of 3 across and 4 up is a distance of 5.
    mMoved = touch.phase != TouchPhase::Began && (mMoved || std::hypot(way.x, way.y) > TapReach);
    if (touch.phase == TouchPhase::Moved && !mMoved) return;
    const bool outside = touch.phase == TouchPhase::Ended && !inside;
    tellListener(outside ? TouchPhase::Cancelled : touch.phase);
}

void Widget::tellListener(TouchPhase phase) {
    tell(mListener, *this, phase);
}

// The copy must be of the same class, because takeLook() overrides cast their argument without a
// check. A subclass therefore needs its own makeSame().
std::shared_ptr<Widget> Widget::clone() const {
    auto copy = makeSame();
    copy->takeLook(*this);
    copy->takeContents(*this);
    return copy;
}

void Widget::takeLook(const Widget& other) {
    setName(other.name());
    setTag(other.tag());
    setPosition(other.position());
    setAnchor(other.anchor());
    setScaleX(other.scaleX());
    setScaleY(other.scaleY());
    setRotation(other.rotation());
    setGlobalZ(other.globalZ());
    setVisible(other.isVisible());
    setOpacity(other.opacity());
    setColor(other.color());
    setCascading(other.isCascading());
    setTouchEnabled(other.mTouchEnabled);
    // Naming Node passes by the overrides, which do more than store a size: Text would turn it
    // into a box, and LoadingBar would fix it.
    Node::setContentSize(other.Node::contentSize());
    setShader(other.shader());
    mBright = other.mBright;
    mHighlighted = other.mHighlighted;
}

void Widget::takeContents(const Widget& other) {
    for (const auto& child : other.children()) {
        // Children that are plain nodes are left out of the copy.
        if (const auto* widget = dynamic_cast<const Widget*>(child.get()))
            addContent(widget->clone(), widget->zOrder());
    }
}

void Widget::drawPart(Renderer& renderer, Node& part, Point lowerLeft) {
    const Renderer::State before = renderer.state();
    Renderer::State moved = before;
    moved.transform = before.transform * Transform{1, 0, 0, 1, lowerLeft.x, lowerLeft.y};
    renderer.setState(moved);
    part.draw(renderer);
    renderer.setState(before);
}

void Widget::drawInMiddle(Renderer& renderer, Node& part) const {
    const Size size = contentSize(), own = part.contentSize();
    // A part of 60 by 20 in a widget of 100 by 40 is placed at 20, 10. A larger part gets a
    // negative place and hangs over evenly.
    drawPart(renderer, part, {(size.width - own.width) / 2, (size.height - own.height) / 2});
}

Widget::Listener onTap(std::function<void()> tapped) {
    return [tapped = std::move(tapped)](Widget&, TouchPhase phase) {
        if (phase == TouchPhase::Ended) tapped();
    };
}

}  // namespace engine

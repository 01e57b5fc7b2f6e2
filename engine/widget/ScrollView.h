#pragma once

#include <optional>

#include "engine/widget/Panel.h"

namespace engine {

enum class Direction { Vertical, Horizontal, Both };
enum class ScrollEvent { Top, Bottom, BounceTop, BounceBottom, Scrolling };

/// A window on an inner area that can be dragged, rolls out and springs back. Children added to
/// `inner` stand where the caller puts them. A drag takes the touch from the item it began on.
class ScrollView : public Panel {
public:
    explicit ScrollView(Size size = {}, Direction direction = Direction::Vertical);

    Panel& inner() const { return *mInner; }
    /// Never smaller than the view. The top stays where it is.
    void setInnerSize(Size size);
    Size innerSize() const { return mInner->contentSize(); }
    Direction direction() const { return mDirection; }
    void setDirection(Direction direction) { mDirection = direction; }
    void setBounce(bool bounces) { mBounces = bounces; }
    /// Hears of what the player does. Top is the left end of a horizontal view.
    void setScrollListener(std::function<void(ScrollEvent)> listener) {
        mScrolled = std::move(listener);
    }

    void jumpToTop() { jumpToPercent(0); }
    void jumpToBottom() { jumpToPercent(100); }
    /// 0 is the top or left end, 100 the other.
    void jumpToPercent(float percent);
    /// Quickly at first, then slower.
    void scrollToPercent(float percent, double seconds);
    float percent() const;
    /// Whether a finger is on the view or on anything in it.
    bool isHeld() const { return mHolder.has_value(); }

    void setTouchEnabled(bool enabled) override;
    void setContentSize(Size size) override;
    void takeLook(const Widget& other) override;
    void takeContents(const Widget& other) override;
    void addContent(std::shared_ptr<Widget> content, int z) override;

protected:
    std::shared_ptr<Widget> makeSame() const override { return make<ScrollView>(); }
    bool onTouchWithin(const Touch& touch) override;
    bool onWheelWithin(float notches) override;
    void onTouch(const Touch&, bool) override {}

    /// Whether a drag moves anything now.
    virtual bool canDrag() const;
    /// The player let go; `speed` in design units a second. Rolls out unless told otherwise.
    virtual void letGo(Point speed);
    /// Once a step while the view is shown.
    virtual void step(float seconds);
    /// Brings the inner area up to date, before anything is reckoned from its size.
    virtual void prepare() {}
    void onEnter() override;
    void scrollTo(Point place, double seconds);
    Point innerPlace() const { return mInner->position(); }

private:
    struct Motion {
        Point from, to;
        double elapsed = 0, duration = 0;
    };
    Point nearest(Point place) const;
    Point placeAt(float percent) const;
    void drag(Point by);
    void roll(float seconds);
    void moveByPlayer(Point place);

    std::shared_ptr<Panel> mInner;
    Direction mDirection;
    bool mBounces = true;
    std::function<void(ScrollEvent)> mScrolled;

    std::optional<int> mHolder;  // the finger that came first; others move nothing
    bool mDragging = false;
    Point mFinger;
    Point mLastPlace;
    Point mSpeed;
    Motion mMotion;
    int mZone = 0;
};

}  // namespace engine

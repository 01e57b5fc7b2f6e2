#pragma once

#include "engine/widget/Panel.h"

namespace engine {

enum class Direction { Vertical, Horizontal, Both };
enum class ScrollEvent { Top, Bottom, BounceTop, BounceBottom, Scrolling };

/// A window on an inner area that can be dragged. Children added to `inner` stand where the caller
/// puts them. A drag takes the touch from the item it began on.
class ScrollView : public Panel {
public:
    explicit ScrollView(Size size = {}, Direction direction = Direction::Vertical);

    Panel& inner() { return *mInner; }
    /// Never smaller than the view. The top stays where it is.
    void setInnerSize(Size size);
    Size innerSize() const;
    Direction direction() const { return mDirection; }
    void setDirection(Direction direction) { mDirection = direction; }
    void setBounce(bool bounces) { mBounces = bounces; }
    void setScrollListener(std::function<void(ScrollEvent)> listener) { mScrolled = std::move(listener); }

    void jumpToTop();
    void jumpToBottom();
    /// 0 is the top or left end, 100 the other.
    void jumpToPercent(float percent);
    void scrollToPercent(float percent, double seconds);
    float percent() const;

    void setContentSize(Size size) override;

protected:
    std::shared_ptr<Widget> copyAlone() const override;
    /// Where the inner area may stand when nobody drags.
    virtual Point settled(Point wanted) const;
    void moveInner(Point place);

private:
    Panel* mInner;
    Direction mDirection;
    bool mBounces = true;
    std::function<void(ScrollEvent)> mScrolled;
    struct Drag;
    std::shared_ptr<Drag> mDrag;
};

}  // namespace engine

#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/input/Touches.h"
#include "engine/scene/Node.h"

namespace engine {

/// Base of everything a layout holds. Any widget can take touches. Visible, touch-enabled, bright
/// and highlighted are independent of each other: a dimmed button may still be tapped.
/// Setting anything from code raises no event.
class Widget : public Node {
public:
    /// Ended: lifted inside. Cancelled: lifted outside, or the touch was taken away.
    using Listener = std::function<void(Widget&, TouchPhase)>;

    Widget();

    /// The one listener for touches; a new one replaces the old.
    void setTouchListener(Listener listener) { mListener = std::move(listener); }
    /// Takes part in touches from now on or not; handlers for the whole widget follow.
    virtual void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return mTouchEnabled; }
    virtual void setBright(bool bright);
    bool isBright() const { return mBright; }
    virtual void setHighlighted(bool highlighted);
    bool isHighlighted() const { return mHighlighted; }

    /// A copy of the whole sub-tree: names, tags, looks, texts, sizes and flags, but no listeners.
    std::shared_ptr<Widget> clone() const;

protected:
    /// A new widget of the same class with the same look, without children.
    virtual std::shared_ptr<Widget> copyAlone() const;
    /// For `copyAlone`: what all widgets and nodes have.
    void copyCommonTo(Widget& copy) const;
    /// The widget's own answer to a touch that began on it; calls the listener.
    virtual void onTouch(const Touch& touch, bool inside);
    void tellListener(TouchPhase phase);

private:
    bool handle(const Touch& touch);

    Listener mListener;
    std::shared_ptr<TouchHandler> mHandler;
    bool mTouchEnabled = false;
    bool mBright = true;
    bool mHighlighted = false;
};

}  // namespace engine

#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/input/Touches.h"
#include "engine/scene/Node.h"
#include "engine/scene/Renderer.h"

namespace engine {

/// The name in the `ShaderCache` under which a game gives the shader of dimmed widgets.
constexpr const char* DimShader = "grey";

/// Base of everything a layout holds. Any widget can take touches. Visible, touch-enabled, bright
/// and highlighted are independent of each other: a dimmed button may still be tapped.
/// Setting anything from code raises no event.
///
/// What a widget is made of, such as a button's picture and title, are no children of it. So game
/// code can empty a button or a slot with `removeAllChildren` and fill it anew.
class Widget : public Node {
public:
    /// Ended: lifted inside. Cancelled: lifted outside, or the touch was taken away.
    using Listener = std::function<void(Widget&, TouchPhase)>;

    Widget();

    /// The one listener for touches; a new one replaces the old. A list or page view hears of every
    /// touch on it, also of those that its items take. A finger that only trembles has not moved.
    void setTouchListener(Listener listener) { mListener = std::move(listener); }
    bool hasTouchListener() const { return mListener != nullptr; }
    /// Whether touches stop here or go on to what lies below.
    virtual void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return mTouchEnabled; }
    /// Not bright is drawn in grey, unless the widget has a picture for that state.
    virtual void setBright(bool bright);
    bool isBright() const { return mBright; }
    virtual void setHighlighted(bool highlighted) { mHighlighted = highlighted; }
    bool isHighlighted() const { return mHighlighted; }

    /// On the content box, and not clipped away by a list or panel around it.
    bool isHit(Point inScene) const override;

    /// What the widget itself has written on it; empty without text. For tests and player scripts.
    virtual std::string shownText() const { return {}; }
    std::string face() const override { return shownText(); }

    /// A copy of the whole sub-tree: names, tags, looks, texts, sizes and flags, but no listeners.
    std::shared_ptr<Widget> clone() const;
    /// Takes over what `other`, a widget of the same class, looks like and how it behaves.
    virtual void takeLook(const Widget& other);
    /// Adds copies of what `other`, a widget of the same class, holds.
    virtual void takeContents(const Widget& other);
    /// Adds what a layout puts into this widget: a list takes it as a row, a page view as a page.
    virtual void addContent(std::shared_ptr<Widget> content, int z) {
        addChild(std::move(content), z);
    }

protected:
    /// An empty widget of the same class.
    virtual std::shared_ptr<Widget> makeSame() const { return make<Widget>(); }

    /// The widget's own answer to a touch that began on it; calls the listener.
    virtual void onTouch(const Touch& touch, bool inside);
    /// A touch on this widget or on anything in it, before that is told. True takes the touch away:
    /// what it began on hears that it was cancelled, and the rest comes only here.
    virtual bool onTouchWithin(const Touch&) { return false; }
    /// The mouse wheel over this widget or over anything in it; true when it was of use.
    virtual bool onWheelWithin(float /*notches*/) { return false; }
    void tellListener(TouchPhase phase);
    /// Calls a listener, if there is one. An error in it ends that call only.
    template <class... Args, class... Given>
    static void tell(const std::function<void(Args...)>& listener, Given&&... given) {
        // A copy: the listener may set another one.
        if (listener) the<ErrorTrap>().run("widget", [&, call = listener] { call(given...); });
    }
    /// Whether children are shown only inside the content box.
    virtual bool isClipping() const { return false; }

    /// Draws a node that is a part of this widget and hangs in no tree.
    static void drawPart(Renderer& renderer, Node& part, Point lowerLeft);
    void drawInMiddle(Renderer& renderer, Node& part) const;

    void onEnter() override;
    void onExit() override;

private:
    bool handle(const Touch& touch);
    /// The widgets that may take a touch from this one, itself first, the innermost before the
    /// others.
    std::vector<std::shared_ptr<Widget>> containers();
    /// Ends the touch without telling the listener.
    void dropTouch();
    void listen();

    Listener mListener;
    std::shared_ptr<TouchHandler> mHandler;
    Weak<Widget> mTakenBy;
    std::optional<int> mFinger;  // the one that is on it
    bool mTaken = false;
    bool mMoved = false;
    bool mTouchEnabled = false;
    bool mBright = true;
    bool mHighlighted = false;
};

/// A listener for taps alone: `button->setTouchListener(onTap([this] { buy(); }))`.
Widget::Listener onTap(std::function<void()> tapped);

}  // namespace engine

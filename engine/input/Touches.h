#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/LiveList.h"
#include "engine/scene/Node.h"

namespace engine {

/// A finger that stays within this many design units of where it came down taps; beyond, it drags.
constexpr float TapReach = 12;

/// The mouse's left button counts as this finger; real ones are numbered from 1.
constexpr int MouseFinger = 0;

/// Ended: lifted. Cancelled: taken away from the handler before it was lifted.
enum class TouchPhase { Began, Moved, Ended, Cancelled };

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Point place;  // in the scene, design units
    Point start;  // where the finger came down
};

/// Takes touches for a node. Its answer to `Began` decides whether it gets the rest of that
/// finger's touch. It takes one finger at a time; others that come down on its node's content box
/// meanwhile are lost, so that a lock is not passed with two fingers. It ends with its node's
/// clean-up and hears nothing while the node is out of the scene. Hidden or disabled with a finger
/// on it, it still hears `Cancelled`.
class TouchHandler : public LiveMember {
public:
    std::function<bool(const Touch&)> onTouch;
    /// Hears of the mouse wheel; true when nothing below may. Without it, a handler that swallows
    /// keeps the wheel from whatever lies below its node's content box.
    std::function<bool(Point place, float notches)> onWheel;
    /// 0: asked in drawing order, what is on top first. Below 0: before all those, above 0: after
    /// them, by ascending number.
    int priority = 0;
    /// Nothing below gets a touch this handler claimed. May be changed inside `onTouch` for the
    /// event being handled.
    bool swallows = true;
    bool enabled = true;

private:
    friend class Touches;
    bool hasNode() const;
    bool isShown() const;
    bool hears() const { return enabled && isShown(); }

    Weak<Node> mNode;
    int mCleanups = 0;
    bool mBusy = false;
};

/// Brings fingers to handlers, at once. The window feeds it; tests and player scripts do so too.
/// Several handlers have the same finger only when those above let it through. What one of them
/// swallows later on, the ones below it don't get; a swallowed `Ended` reaches them as `Cancelled`.
/// A finger that nobody has is offered again as it moves, to those above 0 alone and where nothing
/// lies over them: a thumb that was there before its stick need not be lifted.
/// Whoever taps twice out of habit does not mean what the first tap has brought below his finger.
/// So a finger that comes down right after a tap and beside it is not heard when what lies uppermost
/// there is another thing by now, or has another title or picture.
class Touches {
public:
    /// The handler belongs to `node` and ends with it. Kept by the caller only to change it.
    std::shared_ptr<TouchHandler> add(Node* node, std::function<bool(const Touch&)> onTouch,
                                      int priority = 0, bool swallows = true);
    void remove(const std::shared_ptr<TouchHandler>& handler);

    void began(int finger, Point place);
    void moved(int finger, Point place);
    void ended(int finger, Point place);
    void cancelled(int finger);
    /// A finger that comes down and is lifted at once.
    void tap(Point place);
    /// For a change that can't be seen there: for a moment nobody hears of a finger that comes down
    /// where the last one was.
    void missSecondTap(double seconds = DoubleTapSeconds);
    /// For what may be tapped on and on: whoever does so is heard again after that moment.
    void missSecondTapUnlessInRow();
    /// For a window or a whole scene that has gone, where a second tap may come late, or a third:
    /// the last one counts as made just now.
    void remindOfTap();
    /// Whether the last finger came down right after another one and beside it, heard or not.
    bool isInRow() const { return mIsInRow; }
    /// Whether nobody would hear of a finger that comes down there now.
    bool missesTap(Point place);
    /// True while each finger counts, whatever lies below it by now.
    std::function<bool()> hearsEachTap;
    /// The mouse wheel turns while the pointer is there; notches above 0 lead down a list.
    void wheel(Point place, float notches);

private:
    /// From the end of the first: desktops give a double click half a second from its beginning.
    static constexpr double DoubleTapSeconds = 0.45;
    static constexpr double RowSeconds = 0.5;
    /// Longer than a press and the moment after it, in which every second tap would be missed.
    static constexpr double TapsOnSeconds = 0.65;
    static constexpr double LateTapSeconds = 0.6;

    /// What lies uppermost somewhere. One with a face is known by that alone, since lists and
    /// screens that are built anew put another node in its place.
    struct Target {
        std::weak_ptr<void> node;
        std::string face;
        bool isOn = true;
        bool operator==(const Target& other) const;
    };
    struct Finger {
        int number;
        Point start;
        Point place;
        std::vector<std::shared_ptr<TouchHandler>> owners;
        /// Where it came down; none when nobody has heard of it.
        std::optional<Target> target;
        std::int64_t sinceStep;
    };

    std::vector<std::shared_ptr<TouchHandler>> inOrder(bool withDisabled = false);
    Target targetAt(Point place);
    /// Whether a finger there is the second of a tap that has brought something else.
    bool hasChangedSinceTap(Point place);
    std::shared_ptr<Finger> find(int number) const;
    static bool claims(const std::shared_ptr<TouchHandler>& handler, Finger& finger,
                       const Touch& touch);
    void offerAgain(Finger& finger);
    void finish(int number, Point place, TouchPhase phase);

    LiveList<TouchHandler> mHandlers;
    std::vector<std::shared_ptr<Finger>> mFingers;
    Point mLastPlace;
    bool mIsInRow = false;
    std::int64_t mRowUntilStep = 0;
    bool mTapsOn = false;
    std::int64_t mTapsOnUntilStep = 0;
    Point mMissedPlace;
    std::int64_t mMissedUntilStep = 0;
    Target mTapped;
    Point mTappedPlace;
    std::int64_t mTappedUntilStep = 0;
    /// When that finger came down.
    std::int64_t mTappedSinceStep = 0;
};

}  // namespace engine

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Node.h"

namespace engine {

/// Something a node does over time. Built once with the functions in `act`, started with
/// `Node::runAction`, first run in the next step. Its start values are read when it starts.
class Action {
public:
    explicit Action(double duration) : mDuration(duration) {}
    virtual ~Action() = default;

    /// Seconds it takes; infinite for what repeats for ever.
    double duration() const { return mDuration; }
    /// Seconds since it started, pauses left out.
    double elapsed() const { return mElapsed; }
    std::int64_t tag() const { return mTag; }
    void setTag(std::int64_t tag) { mTag = tag; }

    /// Begins on `node`; called anew for every repetition.
    virtual void start(Node& node);
    /// Goes on by `seconds`. Gives the seconds it did not need, or a negative number while it is
    /// still running.
    virtual double advance(double seconds);
    /// The state after the part `progress` (0 to 1) of the duration; eases go beyond both ends.
    virtual void update(float progress);
    /// Ended early, or done. It may be started again.
    virtual void stop() { mNode = nullptr; }
    /// Whose action it is while it runs.
    Node* node() const { return mNode; }

protected:
    /// Sums of steps miss a duration by their rounding; what ends with a step has to end on it.
    static constexpr double Tolerance = 1e-5;

    double mDuration;
    double mElapsed = 0;

private:
    friend class NodeActions;

    Node* mNode = nullptr;
    bool mInUse = false;  // from `runAction` on
    std::int64_t mTag = 0;
};

using ActionPtr = std::shared_ptr<Action>;

/// How actions are built:
///
///     node->runAction(act::sequence(act::fadeIn(0.2), act::wait(1), act::removeSelf()));
namespace act {

ActionPtr wait(double seconds);
ActionPtr call(std::function<void()> function);
ActionPtr callWithNode(std::function<void(Node&)> function);
ActionPtr moveTo(double seconds, Point place);
/// Relative moves add up with others and with changes of the place made meanwhile.
ActionPtr moveBy(double seconds, Point offset);
/// A cubic curve through the scene's points, or relative to where the node starts.
ActionPtr curveTo(double seconds, Point control1, Point control2, Point end);
ActionPtr curveBy(double seconds, Point control1, Point control2, Point end);
ActionPtr jumpBy(double seconds, Point offset, float height, int jumps);
ActionPtr scaleTo(double seconds, float both);
ActionPtr scaleTo(double seconds, float x, float y);
ActionPtr rotateBy(double seconds, float degrees);
ActionPtr fadeIn(double seconds);
ActionPtr fadeOut(double seconds);
ActionPtr fadeTo(double seconds, int opacity);
ActionPtr tintTo(double seconds, Color color);
ActionPtr show();
ActionPtr hide();
ActionPtr removeSelf();
/// Any number that changes evenly from one value to another; progress pictures use it.
ActionPtr changing(double seconds, std::function<float(Node&)> from, float to,
                   std::function<void(Node&, float)> apply);

ActionPtr sequence(std::vector<ActionPtr> parts);
ActionPtr together(std::vector<ActionPtr> parts);
template <class... More>
ActionPtr sequence(ActionPtr first, More... more) {
    return sequence(std::vector<ActionPtr>{std::move(first), std::move(more)...});
}
template <class... More>
ActionPtr together(ActionPtr first, More... more) {
    return together(std::vector<ActionPtr>{std::move(first), std::move(more)...});
}
ActionPtr repeat(int times, ActionPtr action);
ActionPtr forever(ActionPtr action);

/// Eases turn the even progress t into t^rate (in), t^(1/rate) (out) or the named curve.
ActionPtr easeIn(ActionPtr action, float rate);
ActionPtr easeOut(ActionPtr action, float rate);
ActionPtr easeBackOut(ActionPtr action);
ActionPtr easeBounceOut(ActionPtr action);
ActionPtr easeElasticOut(ActionPtr action);

}  // namespace act

}  // namespace engine

/*
 * Changes nodes over time or at one moment, and calls functions in between. The functions in `act`
 * build an action, `start` stores the node and reads the values to begin with, and each `advance`
 * turns the elapsed seconds into a progress that `update` applies. Actions with a target mix the
 * start value with the target; relative moves and turns add their share to whatever the node has
 * become meanwhile. `start` has to come before `advance`, because `update` reaches the node
 * through the stored pointer.
 */
#include "engine/scene/Actions.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/scene/Director.h"

namespace engine {
namespace {

float between(float from, float to, float progress) {
    return from + (to - from) * progress;
}

// Cubic Bézier curve. The four weights add up to 1: at t = 0.5 they are 1/8, 3/8, 3/8 and 1/8. At
// t = 0 only `from` counts and at t = 1 only `to`, so the curve passes through its ends but is
// merely drawn towards the control points.
Point curve(Point from, Point control1, Point control2, Point to, float t) {
    const float s = 1 - t;
    return from * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) +
           to * (t * t * t);
}

class Call : public Action {
public:
    explicit Call(std::function<void(Node&)> function)
        : Action(0), mFunction(std::move(function)) {}

    // The function may change the time scale, and that counts for what follows in the same step.
    double advance(double seconds) override {
        // The scale is read before the function runs, to convert what is left of the step. If it
        // goes from 1 to 0.5 with 0.1 seconds left, 0.05 are handed on. From a scale of 0 there is
        // no ratio to form, so the rest stays as it is.
        const double before = the<Director>().timeScale();
        const double left = Action::advance(seconds);
        return before > 0 ? left * the<Director>().timeScale() / before : left;
    }

    void update(float) override { mFunction(*node()); }

private:
    std::function<void(Node&)> mFunction;
};

class MoveTo : public Action {
public:
    MoveTo(double seconds, Point place) : Action(seconds), mTo(place) {}

    void start(Node& node) override {
        Action::start(node);
        mFrom = node.position();
    }

    void update(float progress) override {
        // The end is set directly, since adding the difference to the start can miss it by a
        // rounding. The place depends on start and target alone, so moves made by others meanwhile
        // are overwritten.
        node()->setPosition(progress == 1 ? mTo : mFrom + (mTo - mFrom) * progress);
    }

private:
    Point mFrom, mTo;
};

class CurveTo : public Action {
public:
    CurveTo(double seconds, Point control1, Point control2, Point end)
        : Action(seconds), mControl1(control1), mControl2(control2), mTo(end) {}

    void start(Node& node) override {
        Action::start(node);
        mFrom = node.position();
    }

    void update(float progress) override {
        node()->setPosition(curve(mFrom, mControl1, mControl2, mTo, progress));
    }

private:
    Point mFrom, mControl1, mControl2, mTo;
};

// Base of moves that count from where the node is. Whatever else moved it meanwhile is added.
class MoveAlong : public Action {
public:
    using Action::Action;

    void start(Node& node) override {
        Action::start(node);
        mFrom = mLast = node.position();
    }

    void update(float progress) override {
        // Shifts the start by what others moved the node since the last update. Example: a move by
        // 100 from 0 stands at 50 after half its time; something pushes the node to 60; at
        // progress 0.6 the start becomes 10 and the node goes to 70. Two relative moves on one
        // node add up in this way, each taking the other's steps as a push.
        mFrom += node()->position() - mLast;
        node()->setPosition(mFrom + offset(progress));
        // Read back from the node instead of computed, so that only changes made after this line
        // count as a push.
        mLast = node()->position();
    }

protected:
    virtual Point offset(float progress) const = 0;

private:
    Point mFrom, mLast;
};

class MoveBy : public MoveAlong {
public:
    MoveBy(double seconds, Point offset) : MoveAlong(seconds), mOffset(offset) {}

protected:
    Point offset(float progress) const override { return mOffset * progress; }

private:
    Point mOffset;
};

class CurveBy : public MoveAlong {
public:
    CurveBy(double seconds, Point control1, Point control2, Point end)
        : MoveAlong(seconds), mControl1(control1), mControl2(control2), mEnd(end) {}

protected:
    // The curve begins at the zero point, so control points and end are distances from the node's
    // start, not places.
    Point offset(float progress) const override {
        return curve({}, mControl1, mControl2, mEnd, progress);
    }

private:
    Point mControl1, mControl2, mEnd;
};

class JumpBy : public MoveAlong {
public:
    JumpBy(double seconds, Point offset, float height, int jumps)
        : MoveAlong(seconds), mOffset(offset), mHeight(height), mJumps(jumps) {}

protected:
    Point offset(float progress) const override {
        // The whole part of `all` counts finished jumps, the fraction is the way through the
        // current one. 4 * one * (1 - one) is a parabola with 0 at both ends and 1 in the middle:
        // with two jumps, progress 0.25 gives one = 0.5 and thus the full height.
        const float all = progress * static_cast<float>(mJumps);
        const float one = progress == 1 ? 1 : all - std::floor(all);
        return {mOffset.x * progress, mOffset.y * progress + mHeight * 4 * one * (1 - one)};
    }

private:
    Point mOffset;
    float mHeight;
    int mJumps;
};

class ScaleTo : public Action {
public:
    ScaleTo(double seconds, float x, float y) : Action(seconds), mToX(x), mToY(y) {}

    void start(Node& node) override {
        Action::start(node);
        mFromX = node.scaleX();
        mFromY = node.scaleY();
    }

    void update(float progress) override {
        node()->setScaleX(between(mFromX, mToX, progress));
        node()->setScaleY(between(mFromY, mToY, progress));
    }

private:
    float mFromX = 1, mFromY = 1, mToX, mToY;
};

// Turns relative to the present rotation and keeps turns made by others, by the same bookkeeping
// as `MoveAlong`.
class RotateBy : public Action {
public:
    RotateBy(double seconds, float degrees) : Action(seconds), mDegrees(degrees) {}

    void start(Node& node) override {
        Action::start(node);
        mFrom = mLast = node.rotation();
    }

    void update(float progress) override {
        mFrom += node()->rotation() - mLast;
        node()->setRotation(mFrom + mDegrees * progress);
        mLast = node()->rotation();
    }

private:
    float mDegrees;
    float mFrom = 0, mLast = 0;
};

class FadeTo : public Action {
public:
    FadeTo(double seconds, int opacity) : Action(seconds), mTo(static_cast<float>(opacity)) {}

    void start(Node& node) override {
        Action::start(node);
        mFrom = static_cast<float>(node.opacity());
    }

    void update(float progress) override {
        // Rounded, not cut off: a mix of 254.6 becomes 255, where a bare cast would give 254.
        node()->setOpacity(static_cast<int>(std::lround(between(mFrom, mTo, progress))));
    }

private:
    float mFrom = 0, mTo;
};

class TintTo : public Action {
public:
    TintTo(double seconds, Color color) : Action(seconds), mTo(color) {}

    void start(Node& node) override {
        Action::start(node);
        mFrom = node.color();
    }

    void update(float progress) override {
        const auto mix = [progress](std::uint8_t from, std::uint8_t to) {
            return static_cast<std::uint8_t>(std::lround(between(from, to, progress)));
        };
        node()->setColor({mix(mFrom.r, mTo.r), mix(mFrom.g, mTo.g), mix(mFrom.b, mTo.b)});
    }

private:
    Color mFrom, mTo;
};

// Reads its start value once, in `start`, and from then on only hands mixed values to `mApply`.
// Changes made to the number by others do not shift the mix.
class Changing : public Action {
public:
    Changing(double seconds, std::function<float(Node&)> from, float to,
             std::function<void(Node&, float)> apply)
        : Action(seconds), mRead(std::move(from)), mTo(to), mApply(std::move(apply)) {}

    void start(Node& node) override {
        Action::start(node);
        mFrom = mRead(node);
    }

    void update(float progress) override { mApply(*node(), between(mFrom, mTo, progress)); }

private:
    std::function<float(Node&)> mRead;
    float mFrom = 0, mTo;
    std::function<void(Node&, float)> mApply;
};

}  // namespace

// Overrides call this first and then read their own start values. As it runs again for every
// repetition, a repeated `MoveBy` goes on from where it arrived, while a repeated `ScaleTo` finds
// its target already reached.
void Action::start(Node& node) {
    mNode = &node;
    mElapsed = 0;
}

double Action::advance(double seconds) {
    // Positive when the step reaches beyond the end. With a duration of 1, 0.9 elapsed and a step
    // of 0.25, 0.15 are left for whatever follows.
    const double left = mElapsed + seconds - mDuration;
    const bool done = left > -Tolerance;
    mElapsed = done ? mDuration : mElapsed + seconds;
    // A duration of 0 is done at its first step, so it never gets to the division.
    const float progress = done ? 1 : static_cast<float>(mElapsed / mDuration);
    the<ErrorTrap>().run("action", [this, progress] { update(progress); });
    // An end accepted within the tolerance may have a tiny negative rest. It is raised to 0,
    // because a negative result means "still running".
    return done ? std::max(left, 0.0) : -1;
}

// Does nothing, which makes a plain `Action` a pure wait.
void Action::update(float) {}

namespace act {

ActionPtr wait(double seconds) {
    return std::make_shared<Action>(seconds);
}

ActionPtr call(std::function<void()> function) {
    return callWithNode([function = std::move(function)](Node&) { function(); });
}

ActionPtr callWithNode(std::function<void(Node&)> function) {
    return std::make_shared<Call>(std::move(function));
}

ActionPtr moveTo(double seconds, Point place) {
    return std::make_shared<MoveTo>(seconds, place);
}

ActionPtr moveBy(double seconds, Point offset) {
    return std::make_shared<MoveBy>(seconds, offset);
}

ActionPtr curveTo(double seconds, Point control1, Point control2, Point end) {
    return std::make_shared<CurveTo>(seconds, control1, control2, end);
}

ActionPtr curveBy(double seconds, Point control1, Point control2, Point end) {
    return std::make_shared<CurveBy>(seconds, control1, control2, end);
}

ActionPtr jumpBy(double seconds, Point offset, float height, int jumps) {
    return std::make_shared<JumpBy>(seconds, offset, height, jumps);
}

ActionPtr scaleTo(double seconds, float both) {
    return scaleTo(seconds, both, both);
}

ActionPtr scaleTo(double seconds, float x, float y) {
    return std::make_shared<ScaleTo>(seconds, x, y);
}

ActionPtr rotateBy(double seconds, float degrees) {
    return std::make_shared<RotateBy>(seconds, degrees);
}

// Fades from the present opacity, not from 0; a node that is already opaque shows no change.
ActionPtr fadeIn(double seconds) {
    return fadeTo(seconds, 255);
}

ActionPtr fadeOut(double seconds) {
    return fadeTo(seconds, 0);
}

ActionPtr fadeTo(double seconds, int opacity) {
    return std::make_shared<FadeTo>(seconds, opacity);
}

ActionPtr tintTo(double seconds, Color color) {
    return std::make_shared<TintTo>(seconds, color);
}

ActionPtr show() {
    return callWithNode([](Node& node) { node.setVisible(true); });
}

ActionPtr hide() {
    return callWithNode([](Node& node) { node.setVisible(false); });
}

// Takes effect within the step, so parts that follow in a sequence may find the node without its
// parent.
ActionPtr removeSelf() {
    return callWithNode([](Node& node) { node.removeFromParent(); });
}

ActionPtr changing(double seconds, std::function<float(Node&)> from, float to,
                   std::function<void(Node&, float)> apply) {
    return std::make_shared<Changing>(seconds, std::move(from), to, std::move(apply));
}

}  // namespace act

}  // namespace engine

#include "engine/scene/Actions.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/scene/Director.h"
#include "engine/scene/NodeWork.h"

namespace engine {
namespace {

// Sums of steps miss a duration by their rounding; what ends with a step has to end on it.
constexpr double Tolerance = 1e-5;

float between(float from, float to, float progress) {
    return from + (to - from) * progress;
}

double lengthOf(const std::vector<ActionPtr>& parts) {
    double sum = 0;
    for (const auto& part : parts) sum += part->duration();
    return sum;
}

double longestOf(const std::vector<ActionPtr>& parts) {
    double most = 0;
    for (const auto& part : parts) most = std::max(most, part->duration());
    return most;
}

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
        mFrom += node()->position() - mLast;
        node()->setPosition(mFrom + offset(progress));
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
    ActionPtr reversed() const override {
        return std::make_shared<MoveBy>(duration(), mOffset * -1);
    }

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

    ActionPtr reversed() const override {
        return std::make_shared<RotateBy>(duration(), -mDegrees);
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

// Base of what is made of others. A part may stop the whole from inside; then nothing goes on.
class Composite : public Action {
public:
    Composite(double duration, std::vector<ActionPtr>&& parts)
        : Action(duration), mParts(std::move(parts)) {}

    void stop() override {
        Action::stop();
        for (const auto& part : mParts) part->stop();
    }

    // Inside an ease. Its curve may go back, the parts can't.
    void update(float progress) override {
        const double ahead = progress * duration() - elapsed();
        if (ahead > 0) advance(ahead);
    }

protected:
    bool isStopped() const { return node() == nullptr; }

    std::vector<ActionPtr> mParts;
};

class Sequence : public Composite {
public:
    explicit Sequence(std::vector<ActionPtr> parts)
        : Composite(lengthOf(parts), std::move(parts)) {}

    void start(Node& node) override {
        Composite::start(node);
        mNext = 0;
        mPartRuns = false;
    }

    double advance(double seconds) override {
        mElapsed = std::min(mElapsed + seconds, mDuration);
        while (mNext < mParts.size()) {
            Action& part = *mParts[mNext];
            if (!std::exchange(mPartRuns, true)) part.start(*node());
            seconds = part.advance(seconds);
            if (isStopped() || seconds < 0) return -1;
            mPartRuns = false;
            ++mNext;
        }
        return seconds;
    }

    ActionPtr reversed() const override {
        std::vector<ActionPtr> parts;
        for (auto part = mParts.rbegin(); part != mParts.rend(); ++part) {
            parts.push_back((*part)->reversed());
            if (!parts.back()) return nullptr;
        }
        return std::make_shared<Sequence>(std::move(parts));
    }

private:
    std::size_t mNext = 0;
    bool mPartRuns = false;
};

class Together : public Composite {
public:
    explicit Together(std::vector<ActionPtr> parts)
        : Composite(longestOf(parts), std::move(parts)), mDone(mParts.size()) {}

    void start(Node& node) override {
        Composite::start(node);
        std::fill(mDone.begin(), mDone.end(), false);
        for (const auto& part : mParts) part->start(node);
    }

    double advance(double seconds) override {
        mElapsed = std::min(mElapsed + seconds, mDuration);
        double left = seconds;
        for (std::size_t i = 0; i < mParts.size(); ++i) {
            if (mDone[i]) continue;
            const double partLeft = mParts[i]->advance(seconds);
            if (isStopped()) return -1;
            mDone[i] = partLeft >= 0;
            left = std::min(left, partLeft);
        }
        return left;
    }

private:
    std::vector<bool> mDone;
};

class Repeat : public Composite {
public:
    Repeat(double times, ActionPtr action)
        : Composite(std::isinf(times) ? times : action->duration() * times, std::vector{action}),
          mTimes(times) {}

    void start(Node& node) override {
        Composite::start(node);
        mRounds = 0;
        mParts[0]->start(node);
    }

    double advance(double seconds) override {
        mElapsed = std::min(mElapsed + seconds, mDuration);
        while (mRounds < mTimes) {
            const double left = mParts[0]->advance(seconds);
            if (isStopped() || left < 0) return -1;
            if (++mRounds < mTimes) mParts[0]->start(*node());
            // What takes no time and never ends goes round once a step.
            if (std::isinf(mTimes) && left > seconds - Tolerance) return -1;
            seconds = left;
        }
        return seconds;
    }

private:
    double mTimes;
    double mRounds = 0;
};

class Ease : public Action {
public:
    using Curve = std::function<float(float)>;

    Ease(ActionPtr inner, Curve curve)
        : Action(inner->duration()), mInner(std::move(inner)), mCurve(std::move(curve)) {}

    void start(Node& node) override {
        Action::start(node);
        mInner->start(node);
    }

    void stop() override {
        Action::stop();
        mInner->stop();
    }

    void update(float progress) override { mInner->update(progress == 1 ? 1 : mCurve(progress)); }

private:
    ActionPtr mInner;
    Curve mCurve;
};

// Four parabolas, each resting on the floor where the next begins.
float bounceOut(float t) {
    constexpr float Steepness = 7.5625F, Part = 2.75F;
    const auto arc = [t](float centre, float floor) {
        const float aside = t - centre / Part;
        return Steepness * aside * aside + floor;
    };
    if (t < 1 / Part) return arc(0, 0);
    if (t < 2 / Part) return arc(1.5F, 0.75F);
    if (t < 2.5F / Part) return arc(2.25F, 0.9375F);
    return arc(2.625F, 0.984375F);
}

float backOut(float t) {
    constexpr float Overshoot = 1.70158F;
    t -= 1;
    return t * t * ((Overshoot + 1) * t + Overshoot) + 1;
}

float elasticOut(float t) {
    constexpr float Period = 0.3F;
    if (t == 0) return 0;
    const float angle = (t - Period / 4) * 2 * std::numbers::pi_v<float> / Period;
    return std::pow(2.0F, -10 * t) * std::sin(angle) + 1;
}

}  // namespace

void Action::start(Node& node) {
    mNode = &node;
    mElapsed = 0;
}

double Action::advance(double seconds) {
    const double left = mElapsed + seconds - mDuration;
    const bool done = left > -Tolerance;
    mElapsed = done ? mDuration : mElapsed + seconds;
    const float progress = done ? 1 : static_cast<float>(mElapsed / mDuration);
    the<ErrorTrap>().run("action", [this, progress] { update(progress); });
    return done ? std::max(left, 0.0) : -1;
}

void Action::update(float) {}

// The actions of a node

void NodeActions::start(std::shared_ptr<Action> action) {
    check(!action->mInUse, "runAction: this action runs already");
    action->mInUse = true;
    mEntries.push_back({std::move(action), the<Director>().stepCount()});
}

// The action may be the one that asks for this.
void NodeActions::end(Entry& entry) {
    entry.action->stop();
    entry.action->mInUse = false;
    the<ErrorTrap>().keep(std::exchange(entry.action, nullptr));
}

void NodeActions::stop(std::int64_t tag) {
    if (tag == 0) return;
    for (Entry& entry : mEntries) {
        if (entry.action && entry.action->tag() == tag) end(entry);
    }
}

void NodeActions::stopAll() {
    for (Entry& entry : mEntries) {
        if (entry.action) end(entry);
    }
}

Action* NodeActions::find(std::int64_t tag) const {
    if (tag == 0) return nullptr;
    for (const Entry& entry : mEntries) {
        if (entry.action && entry.action->tag() == tag) return entry.action.get();
    }
    return nullptr;
}

bool NodeActions::isEmpty() const {
    return std::none_of(mEntries.begin(), mEntries.end(),
                        [](const Entry& entry) { return entry.action != nullptr; });
}

void NodeActions::advance(double seconds, std::int64_t step) {
    const ErrorTrap::Hold hold;
    for (std::size_t i = 0; i < mEntries.size() && mNode.isRunning() && !mNode.isPaused(); ++i) {
        Action* const action = mEntries[i].action.get();
        if (action == nullptr || mEntries[i].startedIn == step) continue;
        bool done = true;  // also when an error ends it
        the<ErrorTrap>().run("action", [&] {
            if (action->node() == nullptr) action->start(mNode);
            done = action->advance(seconds) >= 0;
        });
        // The list may have grown, and the action may have ended itself.
        if (done && mEntries[i].action != nullptr) end(mEntries[i]);
    }
    std::erase_if(mEntries, [](const Entry& entry) { return entry.action == nullptr; });
    ended = mEntries.empty();
}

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
ActionPtr removeSelf() {
    return callWithNode([](Node& node) { node.removeFromParent(); });
}
ActionPtr changing(double seconds, std::function<float(Node&)> from, float to,
                   std::function<void(Node&, float)> apply) {
    return std::make_shared<Changing>(seconds, std::move(from), to, std::move(apply));
}

ActionPtr sequence(std::vector<ActionPtr> parts) {
    return std::make_shared<Sequence>(std::move(parts));
}
ActionPtr together(std::vector<ActionPtr> parts) {
    return std::make_shared<Together>(std::move(parts));
}
ActionPtr repeat(int times, ActionPtr action) {
    return std::make_shared<Repeat>(times, std::move(action));
}
ActionPtr forever(ActionPtr action) {
    return std::make_shared<Repeat>(std::numeric_limits<double>::infinity(), std::move(action));
}

ActionPtr easeIn(ActionPtr action, float rate) {
    return std::make_shared<Ease>(std::move(action), [rate](float t) { return std::pow(t, rate); });
}
ActionPtr easeOut(ActionPtr action, float rate) {
    return std::make_shared<Ease>(std::move(action),
                                  [rate](float t) { return std::pow(t, 1 / rate); });
}
ActionPtr easeBackOut(ActionPtr action) {
    return std::make_shared<Ease>(std::move(action), backOut);
}
ActionPtr easeBounceOut(ActionPtr action) {
    return std::make_shared<Ease>(std::move(action), bounceOut);
}
ActionPtr easeElasticOut(ActionPtr action) {
    return std::make_shared<Ease>(std::move(action), elasticOut);
}

}  // namespace act

}  // namespace engine

// The actions of Actions.h that are made of others.

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/scene/Actions.h"

namespace engine {
namespace {

// One endless part makes the sum infinite; no parts give 0.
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

// Base of what is made of others. A part may stop the whole from inside; then nothing goes on.
class Composite : public Action {
public:
    // `parts` is a reference so that the list is still full while a derived class measures it in
    // the same argument list. Taken by value, it could be emptied before `lengthOf` reads it.
    Composite(double duration, std::vector<ActionPtr>&& parts)
        : Action(duration), mParts(std::move(parts)) {}

    void stop() override {
        Action::stop();
        for (const auto& part : mParts) part->stop();
    }

    // Inside an ease. Its curve may go back, the parts can't.
    void update(float progress) override {
        // Turns the progress back into seconds. With a duration of 2, 0.5 elapsed and progress
        // 0.5, the parts go on by 0.5; if the curve then falls to 0.4, they wait until it has
        // passed the old point again.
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

    // No part is started here. Each starts when its turn comes and so reads the values its
    // predecessors left.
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
            // The rest of the step goes to the next part: waits of 0.1 and 0.3 in a step of 0.25
            // leave 0.15 for the second.
            seconds = part.advance(seconds);
            // Being stopped is checked before the next part starts, since `node()` is null by
            // then.
            if (isStopped() || seconds < 0) return -1;
            mPartRuns = false;
            ++mNext;
        }
        return seconds;
    }

private:
    std::size_t mNext = 0;
    bool mPartRuns = false;
};

class Together : public Composite {
public:
    // `mDone` takes its size from `mParts`, because `parts` has already been moved into the base.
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
            // The smallest rest is that of the part ending last, and a part still running makes it
            // negative.
            left = std::min(left, partLeft);
        }
        return left;
    }

private:
    std::vector<bool> mDone;
};

class Repeat : public Composite {
public:
    // Endless repetition is handled apart because 0 times infinity is not a number.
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
            // Restarted only if another round follows, so the last round's end state stays. An
            // endless round of no duration is thereby ready for the next step.
            if (++mRounds < mTimes) mParts[0]->start(*node());
            // What takes no time and never ends goes round once a step.
            if (std::isinf(mTimes) && left > seconds - Tolerance) return -1;
            seconds = left;
        }
        return seconds;
    }

private:
    double mTimes;
    // A double, to be compared with infinite `mTimes`.
    double mRounds = 0;
};

}  // namespace

namespace act {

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

}  // namespace act
}  // namespace engine

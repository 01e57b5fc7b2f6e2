/*
 * Turns time into game steps of 0.025 seconds and carries the current scene through them.
 * advance() collects real time and run() takes a given span; both end in step(), which moves
 * everything on in one fixed order. show() swaps the scene and raises mSceneWaits, which the next
 * step lowers again as it lets the scene enter. Other threads reach the game through post(), whose
 * list is the part of this state under a mutex.
 */
#include "engine/scene/Director.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Background.h"
#include "engine/base/Errors.h"
#include "engine/scene/NodeWork.h"
#include "engine/scene/Scheduler.h"

namespace engine {
namespace {

// After a stall the game goes on where it was instead of racing to catch up.
constexpr int MostStepsAtOnce = 12;
// Divisions can land just below a whole number: 0.3 / 0.025 may give 11.999999999999998, which
// must still count as 12 steps.
constexpr double StepTolerance = 1e-6;

}  // namespace

struct Animated::Entry : LiveMember {
    explicit Entry(Animated& of) : animated(of) {}
    Animated& animated;
};

void Animated::beginAnimation() {
    if (!mEntry) mEntry = std::make_shared<Entry>(*this);
    the<Director>().mAnimated.add(mEntry);
}

void Animated::endAnimation() {
    if (mEntry) mEntry->ended = true;
}

Scene::Scene() {
    setContentSize(Director::DesignSize);
}

Director::Director() = default;

Director::~Director() {
    // What leaves may still ask for the scene.
    if (const auto last = mScene) {
        last->exit();
        last->cleanup();
    }
    mScene.reset();
}

void Director::show(std::shared_ptr<Scene> scene) {
    check(scene != nullptr, "show: there is no scene");
    if (scene == mScene) return;
    const ErrorTrap::Hold hold;
    const auto old = std::exchange(mScene, std::move(scene));
    // Set before the old scene exits, so its handlers already find the new scene as the current,
    // waiting one.
    mSceneWaits = true;
    if (old != nullptr) {
        old->exit();
        the<ErrorTrap>().afterwards([old] { old->cleanup(); });
    }
}

void Director::step() {
    check(!mStepping, "a step can't be made inside a step");
    mStepping = true;
    ++mSteps;
    // The flag is lowered first, so a show() from inside enter() raises it again for the next
    // step. The local pointer keeps the entering scene alive meanwhile.
    if (std::exchange(mSceneWaits, false)) {
        const auto entering = mScene;
        entering->enter();
    }
    runPosted();
    the<Scheduler>().step(StepSeconds * mTimeScale);

    double seconds = StepSeconds * mTimeScale;
    mActions.walk([&](NodeActions& actions) { actions.advance(seconds, mSteps); });

    // Worked out again before each walk, because callbacks of the walk before may have changed the
    // time scale.
    seconds = StepSeconds * mTimeScale;
    mAnimated.walk([&](Animated::Entry& entry) {
        the<ErrorTrap>().run("animation", [&] { entry.animated.advance(seconds); });
    });

    seconds = StepSeconds * mTimeScale;
    mUpdates.sort([](const NodeUpdate& one, const NodeUpdate& other) {
        return one.priority < other.priority;
    });
    mUpdates.walk([&](NodeUpdate& update) {
        if (!update.node.isRunning() || update.node.isPaused()) return;
        the<ErrorTrap>().run("update", [&] { update.call(static_cast<float>(seconds)); });
    });
    mStepping = false;
}

void Director::run(double seconds) {
    const auto count = static_cast<std::int64_t>(std::floor(seconds / StepSeconds + StepTolerance));
    for (std::int64_t i = 0; i < count; ++i) step();
}

void Director::advance(double realSeconds) {
    mBehind += realSeconds;
    // The cap at 1e6 keeps the cast within the range of int. With 0.06 seconds behind, 0.06 /
    // 0.025 = 2.4 gives 2 steps and leaves 0.01 for the next call.
    int due = static_cast<int>(std::min(mBehind / StepSeconds + StepTolerance, 1e6));
    // The tolerance can grant a step slightly early, which would leave a tiny negative rest.
    mBehind = std::max(mBehind - due * StepSeconds, 0.0);
    if (due > MostStepsAtOnce) {
        due = MostStepsAtOnce;
        mBehind = 0;
    }
    for (int i = 0; i < due; ++i) step();
}

void Director::post(std::function<void()> work) {
    const std::lock_guard lock(mPostGuard);
    mPosted.push_back(std::move(work));
}

// What is posted meanwhile waits for the next step.
void Director::runPosted() {
    if (the<Background>().holdsUpSteps) the<Background>().finish();
    {
        // The lock covers the swap alone, so work that is running may itself call post() without a
        // deadlock.
        const std::lock_guard lock(mPostGuard);
        std::swap(mPosted, mBeingRun);
    }
    for (const auto& work : mBeingRun) the<ErrorTrap>().run("posted work", work);
    mBeingRun.clear();
}

}  // namespace engine

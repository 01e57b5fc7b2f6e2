/*
 * Checks what happens within a step of the engine: timers, posted work, actions, animated nodes
 * and updates. The tests register callbacks, let steps() run a number of steps of 0.025 s, and
 * compare counters or a string that the callbacks wrote. The expected numbers follow from the step
 * length, for example 4000 steps for 100 s.
 */
#include <thread>

#include "engine/scene/Animated.h"
#include "tests/engine/Game.h"

using namespace engine;

namespace {

using StepsTest = Game;

// Joins the animation on entering the scene and leaves it on exit, so seconds grows only between
// the two.
class Mover : public Node, public Animated {
public:
    explicit Mover(std::function<void()> onMove) : mOnMove(std::move(onMove)) {}
    double seconds = 0;

protected:
    void onEnter() override { beginAnimation(); }
    void onExit() override { endAnimation(); }
    void advance(double more) override {
        seconds += more;
        mOnMove();
    }

private:
    std::function<void()> mOnMove;
};

}  // namespace

TEST_F(StepsTest, TimersMayRemoveAndAddTimers) {
    Scheduler& timers = the<Scheduler>();
    int own = 0, later = 0, added = 0;
    Scheduler::Id first = 0, second = 0;
    first = timers.schedule(
        [&](double) {
            ++own;
            // Removing the running timer twice must do no harm, and the second timer must not run
            // even though it was due in this same step.
            timers.unschedule(first);
            timers.unschedule(first);
            timers.unschedule(second);
            timers.schedule([&](double) { ++added; }, 0.05);
        },
        0);
    second = timers.schedule([&](double) { ++later; }, 0);
    steps(2);
    // 0.05 s is two steps, counted from the step after the one that added the timer, so it runs in
    // the third.
    EXPECT_EQ(added, 0);
    steps(1);
    EXPECT_EQ(own, 1);
    EXPECT_EQ(later, 0);
    EXPECT_EQ(added, 1);
}

TEST_F(StepsTest, TimersDoNotDriftAndRunAtMostOnceAStep) {
    int seconds = 0, fast = 0;
    double fastSeconds = 0;
    the<Scheduler>().schedule([&](double) { ++seconds; }, 1);
    the<Scheduler>().schedule(
        [&](double since) {
            ++fast;
            fastSeconds += since;
        },
        0.01);
    int uneven = 0;
    the<Scheduler>().schedule([&](double) { ++uneven; }, 0.03);
    steps(4000);
    EXPECT_EQ(seconds, 100);
    EXPECT_EQ(fast, 4000);
    EXPECT_NEAR(fastSeconds, 100, 1e-6);
    // 100 s / 0.03 s is 3333.3; rounding each wait up to two whole steps would give only 2000
    // calls.
    EXPECT_EQ(uneven, 3333);
}

TEST_F(StepsTest, ATimerEndsWithItsHolderAndWhenItIsStartedAgain) {
    int calls = 0;
    {
        Timer timer;
        timer.start([&](double) { calls += 100; }, 0);
        // Starting again replaces the first callback, which would have added 100.
        timer.start([&](double) { ++calls; }, 0);
        steps(1);
    }
    steps(1);
    EXPECT_EQ(calls, 1);
}

TEST_F(StepsTest, EverythingHasItsPlaceInAStep) {
    std::string order;
    const auto note = [&order](char what) { return [&order, what] { order += what; }; };
    scene->add(make<Node>())->setUpdate([&](float) { order += 'u'; }, 5);
    scene->add(make<Node>())->setUpdate([&](float) { order += 'm'; }, -1);
    scene->add(make<Mover>(note('f')));
    scene->runAction(act::call(note('a')));
    the<Scheduler>().schedule([&](double) { order += 't'; }, 0);
    the<Director>().post(note('p'));
    steps(1);
    // The six were added in the opposite order, so the result comes from the phases of a step and
    // from the priorities -1 and 5.
    EXPECT_EQ(order, "ptafmu");
}

TEST_F(StepsTest, FiguresMoveHiddenAndPausedButOnlyInTheScene) {
    auto figure = make<Mover>([] {});
    steps(1);
    scene->addChild(figure);
    figure->setVisible(false);
    figure->pause();
    the<Director>().setTimeScale(0.5);
    steps(4);
    // 4 steps * 0.025 s * 0.5 = 0.05 s.
    EXPECT_NEAR(figure->seconds, 0.05, 1e-9);
    figure->removeFromParent();
    steps(4);
    EXPECT_NEAR(figure->seconds, 0.05, 1e-9);
}

TEST_F(StepsTest, AnUpdateEndsFromInsideItself) {
    Node* node = scene->add(make<Node>());
    int calls = 0;
    node->setUpdate([&](float) {
        ++calls;
        node->stopUpdate();
    });
    steps(3);
    EXPECT_EQ(calls, 1);
}

TEST_F(StepsTest, AfterAStallOnlyAFewStepsRun) {
    Director& director = the<Director>();
    const auto before = director.stepCount();
    for (int frame = 0; frame < 60; ++frame) director.advance(1.0 / 60);
    EXPECT_EQ(director.stepCount() - before, 40);
    director.advance(30);
    // 30 s would be 1200 steps; at most 20 of them may be made up.
    EXPECT_LE(director.stepCount() - before, 60);
}

TEST_F(StepsTest, WorkFromOtherThreadsRunsInTheNextStep) {
    int done = 0;
    std::thread([&] { the<Director>().post([&] { ++done; }); }).join();
    EXPECT_EQ(done, 0);
    steps(1);
    EXPECT_EQ(done, 1);
}

TEST_F(StepsTest, AnErrorEndsOnlyTheCallItHappenedIn) {
    int later = 0;
    the<Scheduler>().schedule([](double) { check(false, "队伍为nil"); }, 0);
    the<Scheduler>().schedule([&](double) { ++later; }, 0);
    // The failing timer stays scheduled, which is why its message comes twice.
    steps(2);
    EXPECT_EQ(later, 2);
    EXPECT_EQ(errors, (std::vector<std::string>{"队伍为nil", "队伍为nil"}));
}

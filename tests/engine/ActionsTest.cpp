/*
 * Runs actions on a node in a live scene and checks how long they take and what they leave behind.
 * Time moves in steps of 0.025 seconds, so 0.1 seconds are 4 steps; a helper counts the steps
 * until the node has no actions left. The tests also cover what happens when actions are stopped,
 * paused, reused, or throw in the middle of a step.
 */
#include "engine/scene/Actions.h"
#include "tests/engine/Game.h"

using namespace engine;

namespace {

class ActionsTest : public Game {
protected:
    ActionsTest() : node(scene->add(make<Node>())) {}

    // How many steps `action` takes.
    int length(ActionPtr action) {
        node->runAction(std::move(action));
        int count = 0;
        // The limit ends the loop for an action that never finishes, which then shows up as a
        // count of 1000.
        while (node->hasActions() && count < 1000) {
            steps(1);
            ++count;
        }
        return count;
    }

    Node* node;
};

}  // namespace

TEST_F(ActionsTest, SlowMotionStretchesWaitsButNotTheProcessClock) {
    the<Director>().setTimeScale(0.1);
    const double before = the<Clock>().processClock();
    // At a tenth of the speed 0.1 seconds take a full second, or 40 steps. The process clock moves
    // on by that same unscaled second.
    EXPECT_EQ(length(act::wait(0.1)), 40);
    EXPECT_NEAR(the<Clock>().processClock() - before, 1, 1e-9);
}

TEST_F(ActionsTest, AChangeOfTheTimeScaleCountsForTheWaitsAfterIt) {
    // The scale changes after the sequence has started. A wait that had fixed its length at that
    // point would end after 4 steps.
    EXPECT_EQ(
        length(act::sequence(act::call([] { the<Director>().setTimeScale(0.1); }), act::wait(0.1))),
        40);
}

TEST_F(ActionsTest, SurplusTimeGoesToTheNextPart) {
    std::string calls;
    std::vector<ActionPtr> parts;
    for (char name = 'a'; name < 'g'; ++name) {
        parts.push_back(act::wait(0.02));
        parts.push_back(act::call([&calls, name] { calls += name; }));
    }
    // Six waits of 0.02 make 0.12 seconds, which fit into 5 steps. If a part dropped its surplus
    // time, the six waits would need at least 6.
    EXPECT_EQ(length(act::sequence(parts)), 5);
    EXPECT_EQ(calls, "abcdef");
}

TEST_F(ActionsTest, WhatTakesNoTimeHappensInTheNextStep) {
    for (const auto& action : {act::call([] {}), act::wait(0), act::moveTo(0, {5, 5}), act::hide(),
                               act::repeat(3, act::call([] {}))}) {
        // Even an action without duration is not carried out by runAction itself; it needs the
        // next step.
        EXPECT_EQ(length(action), 1);
    }
    EXPECT_EQ(node->position(), (Point{5, 5}));
    EXPECT_FALSE(node->isVisible());
    EXPECT_EQ(length(act::wait(0.025)), 1);
    EXPECT_EQ(length(act::wait(10)), 400);
    // As floats these parts are slightly off, but the rounding must not add or save a step: one
    // second stays 40.
    EXPECT_EQ(length(act::sequence(act::wait(0.1f), act::wait(0.2f), act::wait(0.7f))), 40);
}

TEST_F(ActionsTest, ACallMayStopItsOwnSequence) {
    int wrong = 0, fresh = 0;
    node->runAction(act::sequence(act::wait(0.025),
                                  act::repeat(2, act::call([&] {
                                                  // Stops the very sequence and repeat that this call
                                                  // is running in, then starts a new action. Neither
                                                  // the second round nor the last call may follow.
                                                  node->stopAllActions();
                                                  node->runAction(
                                                      act::forever(act::call([&] { ++fresh; })));
                                              })),
                                  act::call([&] { ++wrong; })));
    steps(1);
    // The new action waits for the next step although it was started during this one.
    EXPECT_EQ(fresh, 0);
    steps(2);
    // Repeating a call without duration forever runs it once per step; otherwise a step would
    // never end.
    EXPECT_EQ(fresh, 2);
    EXPECT_EQ(wrong, 0);
}

TEST_F(ActionsTest, APauseStopsTheNodeAloneAndLosesNoTime) {
    Node* child = node->add(make<Node>());
    node->runAction(act::moveBy(0.1, {40, 0}));
    child->runAction(act::moveBy(0.1, {40, 0}));
    steps(2);
    node->pause();
    // Pauses are not counted: the single resume below undoes both.
    node->pause();
    steps(10);
    EXPECT_EQ(node->x(), 20);
    EXPECT_EQ(child->x(), 40);
    node->resume();
    steps(1);
    // The move makes 10 per step. It goes on from 20 without catching up on the 10 paused steps.
    EXPECT_EQ(node->x(), 30);
    steps(1);
    EXPECT_EQ(node->x(), 40);
    EXPECT_FALSE(node->hasActions());
}

TEST_F(ActionsTest, RelativeMovesAddUp) {
    node->runAction(act::moveBy(0.5, {0, 60}));
    steps(7);
    // Changes y in the middle of the move. The move must add its share to the present position: 60
    // + 45 = 105. Writing positions worked out at its start would lose the 45.
    node->setY(node->y() + 45);
    node->runAction(act::jumpBy(0.1, {12, 0}, 30, 2));
    steps(20);
    EXPECT_FLOAT_EQ(node->y(), 105);
    EXPECT_FLOAT_EQ(node->x(), 12);
}

TEST_F(ActionsTest, ATaggedSequenceTellsItsElapsedTime) {
    node->runAction(act::sequence(act::wait(0.1), act::together(act::wait(0.2), act::wait(0.3))),
                    7);
    ASSERT_NE(node->action(7), nullptr);
    // The parallel part lasts as long as its longer wait: 0.1 + 0.3 = 0.4.
    EXPECT_NEAR(node->action(7)->duration(), 0.4, 1e-9);
    steps(6);
    node->pause();
    steps(10);
    node->resume();
    steps(2);
    // 6 + 2 running steps are 0.2 seconds; the 10 paused ones do not count.
    EXPECT_NEAR(node->action(7)->elapsed(), 0.2, 1e-9);
    node->stopAction(7);
    EXPECT_EQ(node->action(7), nullptr);
    EXPECT_FALSE(node->hasActions());
}

TEST_F(ActionsTest, ValuesEndWhereTheyShouldAndStartWhereTheNodeIs) {
    const auto rise =
        act::sequence(act::moveTo(0.1, {30, 40}), act::scaleTo(0.1, 2), act::rotateBy(0.1, 90),
                      act::fadeOut(0.1), act::tintTo(0.1, {10, 20, 30}));
    node->setPosition({1, 2});
    // Five parts of 4 steps each.
    EXPECT_EQ(length(rise), 20);
    EXPECT_EQ(node->position(), (Point{30, 40}));
    EXPECT_EQ(node->scaleX(), 2);
    EXPECT_EQ(node->rotation(), 90);
    EXPECT_EQ(node->opacity(), 0);
    EXPECT_EQ(node->color(), (Color{10, 20, 30}));

    length(act::sequence(act::moveBy(0.1, {5, 5}), act::moveBy(0.1, {-5, -5})));
    EXPECT_EQ(node->position(), (Point{30, 40}));
}

TEST_F(ActionsTest, EachRoundBeginsWhereTheNodeIsAndIsLikeTheFirst) {
    const auto x = [](const Node& one) { return one.x(); };
    const auto addTen = act::callWithNode([](Node& one) { one.setX(one.x() + 10); });
    // half is the value after 2 of 4 steps. Width goes from 2 to 4 and passes 3; the eased move
    // has covered 0.5 * 0.5 * 40 = 10; the sequence has just finished waiting and is still at 0.
    const struct {
        const char* name;
        ActionPtr action;
        std::function<float(const Node&)> read;
        float half, whole;
    } cases[] = {
        {"width", act::scaleTo(0.1, 4, 7), &Node::scaleX, 3, 4},
        {"height", act::scaleTo(0.1, 4, 7), &Node::scaleY, 5, 7},
        {"turn", act::rotateBy(0.1, 90), &Node::rotation, 75, 120},
        {"opacity", act::fadeTo(0.1, 50), &Node::opacity, 75, 50},
        {"tint", act::tintTo(0.1, {50, 0, 0}), [](auto& one) { return one.color().r; }, 75, 50},
        {"ease", act::easeIn(act::moveBy(0.1, {40, 0}), 2), x, 10, 40},
        {"sequence", act::sequence(act::wait(0.05), act::moveBy(0.05, {40, 0})), x, 0, 40},
        {"together", act::together(addTen, act::wait(0.1)), x, 10, 10},
        {"repeat", act::repeat(2, act::moveBy(0.05, {20, 0})), x, 20, 40},
    };
    for (const auto& one : cases) {
        // The same action object runs in both rounds. A start value or progress kept from the
        // first round would spoil the second.
        for (int round = 1; round <= 2; ++round) {
            SCOPED_TRACE(one.name + std::to_string(round));
            node->setPosition({});
            node->setScaleX(2);
            node->setScaleY(3);
            node->setRotation(30);
            node->setOpacity(100);
            node->setColor({100, 0, 0});
            node->runAction(one.action);
            steps(2);
            EXPECT_FLOAT_EQ(one.read(*node), one.half);
            steps(2);
            EXPECT_FLOAT_EQ(one.read(*node), one.whole);
            EXPECT_FALSE(node->hasActions());
        }
    }
}

TEST_F(ActionsTest, CurvesGoThroughTheirPeak) {
    node->setPosition({100, 100});
    node->runAction(act::curveBy(0.1, {0, 80}, {60, 80}, {60, 0}));
    steps(2);
    // Halfway the two control points weigh 3/8 each and the end 1/8: 3/8 * 80 + 3/8 * 80 + 0 = 60
    // above the start.
    EXPECT_FLOAT_EQ(node->y(), 160);
    steps(2);
    EXPECT_EQ(node->position(), (Point{160, 100}));
    length(act::curveTo(0.1, {0, 0}, {0, 0}, {7, 8}));
    EXPECT_EQ(node->position(), (Point{7, 8}));
}

TEST_F(ActionsTest, EasesBendTheWayAndKeepTheEnd) {
    struct Case {
        ActionPtr (*ease)(ActionPtr);
        float half;
    };
    // The lambdas fix the rate of 2, because the table holds plain functions that take just an
    // action. Halfway, easing in gives 0.5 squared and easing out its square root. Back and
    // elastic are past 100 by then.
    const Case cases[] = {
        {[](ActionPtr a) { return act::easeIn(a, 2); }, 25},
        {[](ActionPtr a) { return act::easeOut(a, 2); }, 70.7107f},
        {act::easeBackOut, 108.7698f},
        {act::easeBounceOut, 76.5625f},
        {act::easeElasticOut, 101.5625f},
    };
    for (const Case& one : cases) {
        node->setPosition({});
        node->runAction(one.ease(act::moveBy(0.1, {100, 0})));
        steps(2);
        EXPECT_NEAR(node->x(), one.half, 0.01);
        steps(2);
        // The end must be exact, however far the curve overshot on the way.
        EXPECT_EQ(node->x(), 100);
    }
}

TEST_F(ActionsTest, AnErrorEndsOneCallAndTheRestGoesOn) {
    bool after = false;
    // The error is caught around the call and reported to the fixture, so the next call still runs
    // in the same step.
    EXPECT_EQ(length(act::sequence(act::call([] { throw Error("broken"); }),
                                   act::call([&] { after = true; }))),
              1);
    EXPECT_TRUE(after);
    EXPECT_EQ(errors, std::vector<std::string>{"broken"});
}

TEST_F(ActionsTest, ActionsWaitWhileTheNodeIsOutOfTheSceneAndEndWithItsCleanUp) {
    auto kept = make<Node>();
    kept->runAction(act::moveBy(0.05, {10, 0}));
    steps(5);
    // Outside the scene no time passes for the action, so the first step after joining makes the
    // first half of the move.
    EXPECT_EQ(kept->x(), 0);
    scene->addChild(kept);
    steps(1);
    EXPECT_EQ(kept->x(), 5);
    // Removing the child ends its actions, so joining again does not continue the move. The handle
    // held here keeps the node alive in between.
    scene->removeChild(kept.get());
    scene->addChild(kept);
    steps(5);
    EXPECT_EQ(kept->x(), 5);

    const auto shared = act::moveBy(0.025, {1, 0});
    kept->runAction(shared);
    // An action holds the state of one run, so a second node may not take it while the first is
    // using it. After one step the run is over and the action is free again.
    EXPECT_THROW(node->runAction(shared), Error);
    steps(1);
    node->runAction(shared);
    steps(1);
    EXPECT_EQ(node->x(), 1);
}

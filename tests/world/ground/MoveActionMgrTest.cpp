/*
 * Turns descriptions of moves into actions, runs them on nodes and checks where these are after a
 * number of steps. A move has two parts that run side by side: one carries the feet over the
 * ground, the other lifts the body, a child of the feet. Moves of a role heed its facing, the
 * walls and the view, while forced moves take only a shape of flight. A second of moving is 40
 * steps.
 */
#include "src/tables/Tables.h"
#include "src/world/ground/Ground.h"
#include "src/world/ground/MoveActionMgr.h"
#include "tests/engine/Game.h"

namespace game {
namespace {

using engine::Point;

class MoveActionMgrTest : public Game {
protected:
    /// Begins the move at (500, 100). Tells how long its ground part lasts.
    double run(MoveActions move, float height = 0) {
        // Each run gets a fresh pair of nodes, so a move that is still under way cannot disturb
        // the next.
        feet = scene->add(engine::make<engine::Node>());
        body = feet->add(engine::make<engine::Node>());
        feet->setPosition({500, 100});
        body->setY(height);
        const auto onGround = engine::act::sequence(std::move(move.ground));
        feet->runAction(onGround);
        body->runAction(engine::act::sequence(std::move(move.height)));
        return onGround->duration();
    }
    double runRole(const MoveData& move, Mover mover = {}) {
        // Overwrites whatever position the caller gave, so that the plan starts where run() puts
        // the feet.
        mover.position = {500, 100};
        return run(MoveActionMgr::getMoveActions(move, mover, ground, view), mover.height);
    }
    void expectAt(Point place, float height = 0) const {
        EXPECT_NEAR(feet->x(), place.x, 0.1);
        EXPECT_NEAR(feet->y(), place.y, 0.1);
        EXPECT_NEAR(body->y(), height, 0.5);
    }

    Ground ground;
    std::optional<engine::Rect> view;
    engine::Node* feet = nullptr;
    engine::Node* body = nullptr;
};

TEST_F(MoveActionMgrTest, ARoleMovesAsItFaces) {
    runRole({0.3, {120, 10, 0}});
    steps(12);
    expectAt({620, 110});
    runRole({0.3, {120, 10, 0}}, {.position = {}, .isReversed = true, .isDepthReversed = true});
    steps(12);
    expectAt({380, 90});
}

TEST_F(MoveActionMgrTest, AWallEndsASlideEarlyButNotAFlight) {
    // The row y = 100 is the line between the tile rows 5 and 6, so both must be blocked to close
    // it. The wall begins at x = 520, and 20 of 120 points take a sixth of 0.3 seconds.
    ground.tiles().addBlock({27, 6});
    ground.tiles().addBlock({27, 5});
    EXPECT_NEAR(runRole({0.3, {120, 0, 0}}), 0.05, 1e-6);
    EXPECT_NEAR(runRole({0.6, {30, 0, 120}}), 0.6, 1e-6);
    // Halfway the flight has made 15 of its 30 points at its full pace and is at its highest. The
    // wall holds only the feet at 520; the body still comes down in its own time.
    steps(12);
    expectAt({515, 100}, 120);
    steps(12);
    expectAt({520, 100});

    view = engine::Rect{0, 0, 500, 640};
    EXPECT_EQ(runRole({0.3, {10, 0, 0}}), 0);
    EXPECT_EQ(runRole({0.3, {10, 0, 5}}), 0.3);
}

TEST_F(MoveActionMgrTest, WhoStartsInTheAirSharesHisTimeByTheDistances) {
    // He rises 50 and then falls 100, so a third of 0.6 seconds, 8 steps, goes up and 16 steps go
    // down.
    runRole({0.6, {0, 0, 50}}, {.position = {}, .height = 50});
    steps(8);
    expectAt({500, 100}, 100);
    steps(16);
    expectAt({500, 100}, 0);
}

TEST_F(MoveActionMgrTest, FlightsHaveTheirShapes) {
    // With isBack the far end is reached after 20 steps and the start after 40, while the height
    // grows over the whole second. A curve in depth swings to the other side on the way back, down
    // to 0 at step 30.
    const MoveData move{1, {300, 100, 80}};
    const struct {
        Flight flight;
        int steps;
        Point place;
        float height;
    } cases[] = {
        {{}, 40, {800, 200}, 80},
        {{.isZCurve = true}, 20, {650, 150}, 80},
        {{.isZCurve = true}, 40, {800, 200}, 0},
        {{.isYCurve = true}, 20, {650, 200}, 40},
        {{.isYCurve = true}, 40, {800, 100}, 80},
        {{.isYCurve = true, .isBulging = true}, 20, {641.9f, 184.9f}, 40},
        {{.isBack = true}, 20, {800, 200}, 40},
        {{.isBack = true, .isYCurve = true}, 30, {650, 0}, 60},
        {{.isBack = true, .isYCurve = true}, 40, {500, 100}, 80},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        run(MoveActionMgr::getForceMoveActions(move, c.flight));
        steps(c.steps);
        expectAt(c.place, c.height);
    }
}

TEST_F(MoveActionMgrTest, NoWayAndNoTimeStillGiveAPlace) {
    run(MoveActionMgr::getForceMoveActions({0.5, {0, 0, 0}}, {false, true, true, true}));
    steps(5);
    expectAt({500, 100});
    // With no time at all the whole way is made at once, and the jump is already over.
    runRole({0, {40, 0, 30}});
    steps(1);
    expectAt({540, 100});
}

}  // namespace
}  // namespace game

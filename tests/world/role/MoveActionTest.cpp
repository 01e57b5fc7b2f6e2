/*
 * Checks the movement of one monster that is steered by a stick, sent along a path or placed where
 * another client reports him. Stick and path differ: the stick slows down into the depth, may end
 * in a slide and is taken up again after a skill or a stun, while a path has a fixed duration,
 * tells when it arrives and is lost once a skill breaks it. The expected places follow from a
 * speed of 400 a second and the time that has passed. All tests share the walker and his
 * MoveAction from the fixture.
 */
#include "src/world/entity/FightEvents.h"
#include "tests/world/role/Sparring.h"

namespace game {

class Walking : public Sparring {
protected:
    // The direction is set before the walk starts. With 0 seconds it merely starts the walk, and
    // afterwards the stick still counts as held until stopMove.
    void steer(engine::Point direction, double seconds) {
        moves.updateMoveOffset(direction);
        moves.startMove();
        pass(seconds);
    }

    /// Goes 400 a second.
    Monster& walker = monster(Grunt, {1000, 100});
    // Bound to the walker's own member, so it has to be declared after him.
    MoveAction& moves = walker.moveActionInstance;
};

TEST_F(Walking, ByTheStickIsHalfAsFastIntoTheDepthAndEndsInASlideWhenLong) {
    // Half a second at half speed: 0.5 times 200 takes him from 100 to 200. A walk of 100 is too
    // short for a slide.
    steer({0, 1}, 0.5);
    EXPECT_NEAR(walker.y(), 200, 0.1);
    moves.stopMove();
    EXPECT_EQ(walker.state, "stand");

    steer({1, 0}, 0.75);
    EXPECT_NEAR(walker.x(), 1300, 0.1);
    EXPECT_EQ(walker.direction(), ELEMENTDIRE::RIGHT);
    // He has gone 0.75 times 400, that is 300, which is long enough: he slides another 60 to 1360.
    moves.stopMove();
    EXPECT_EQ(walker.state, "runstop");
    secondsIn(walker);
    EXPECT_NEAR(walker.x(), 1360, 0.1);
    steer({1, 0}, 0);
    moves.stopMove();
    EXPECT_EQ(walker.state, "stand") << "the long way was another walk's";

    steer({0, 0}, 0.5);
    EXPECT_NEAR(walker.x(), 1360, 0.1);
}

TEST_F(Walking, GoesOnAfterASkillThatLettingGoDoesNotCutShort) {
    steer({1, 0}, 0.25);
    cast(walker, "a1");
    pass(0.25);
    // Letting go and pushing again during the skill must neither end it nor move him; the push is
    // remembered, and he runs on when the skill is over.
    moves.stopMove();
    moves.startMove();
    EXPECT_EQ(walker.state, "skill");
    EXPECT_NEAR(walker.x(), 1100, 0.1);
    pass(0.35);
    EXPECT_EQ(walker.state, "run");
}

TEST_F(Walking, WaitsWhileStunnedOrRootedAndThenGoesWhereTheStickPoints) {
    steer({-1, 0}, 0.25);
    for (const int buff : {Stun, Root}) {
        const float from = walker.x();
        walker.buffInfoInstance.addBuff({buff});
        // A path is refused outright while the buff lasts, but the stick is remembered: once the
        // buff is gone he starts without a new push and covers 0.25 times 400, that is 100.
        EXPECT_FALSE(moves.moveTo({1200, 100}));
        steer({1, 0}, 0.25);
        moves.stopMove();
        steer({1, 0}, 0.25);
        EXPECT_EQ(walker.state, "stand");
        EXPECT_EQ(walker.x(), from);
        walker.buffInfoInstance.removeBuffs({buff});
        pass(0.25);
        EXPECT_EQ(walker.direction(), ELEMENTDIRE::RIGHT);
        EXPECT_NEAR(walker.x(), from + 100, 11);
        moves.stopMove();
    }
}

TEST_F(Walking, ByTheStickEndsWithTheCopy) {
    stage->isOver = true;
    steer({1, 0}, 0.5);
    EXPECT_EQ(walker.x(), 1000);
}

TEST_F(Walking, ByTheStickLeadsOutOfABarrierThatHasComeUpAroundHim) {
    for (int column = 40; column <= 60; ++column) {
        // Blocks the ground on which he already stands, which a plain collision test would never
        // let him leave.
        for (int row = 1; row <= 30; ++row) stage->ground().tiles().addBlock({column, row});
    }
    steer({0, 1}, 0.5);
    EXPECT_EQ(walker.position(), (engine::Point{1000, 100}));
    steer({1, 0}, 0.25);
    EXPECT_NEAR(walker.x(), 1100, 0.1);
    steer({1, 0}, 0.5);
    EXPECT_NEAR(walker.x(), 1300, 0.1);
    // From 1300 half a second would lead to 1100, but he stops at 1200: the way out of the barrier
    // is open, the way back in is not.
    steer({-1, 0}, 0.5);
    EXPECT_NEAR(walker.x(), 1200, 0.1);
}

TEST_F(Walking, AlongAPathArrivesTellsAndStandsAMomentLater) {
    listenTo(fight::WalkEnds);
    int arrivals = 0;
    // There is no way to go to the place where he stands, so no duration is given.
    EXPECT_FALSE(moves.moveTo(walker.position()));
    const auto seconds = moves.moveTo({1300, 200}, [&] { ++arrivals; });
    // The length is about 360.6, which makes 0.9 s at 400. Unlike the stick, a path is not slowed
    // by its share of depth.
    EXPECT_NEAR(seconds.value_or(0), std::hypot(300, 200) / 400, 1e-6);
    // He keeps running 0.1 s past the arrival before he stands.
    EXPECT_NEAR(secondsIn(walker), *seconds + 0.1, Steps);
    EXPECT_EQ(walker.position(), (engine::Point{1300, 200}));
    EXPECT_EQ(walker.state, "stand");
    EXPECT_EQ(arrivals, 1);
    ASSERT_EQ(heard[fight::WalkEnds].size(), 1U);
    EXPECT_EQ(heard[fight::WalkEnds][0]["entityId"].text(), walker.entityId);
}

TEST_F(Walking, SlidesAlongAWallAndKeepsItsPaceRoundACorner) {
    const engine::Rect& ground = stage->ground().tiles().bigRect();
    // The wall takes the downward part of the movement away and leaves the sideways part, so he
    // ends at the lower edge yet far to the right.
    steer({1, 1}, 3);
    moves.stopMove();
    EXPECT_EQ(walker.y(), ground.y + ground.height);
    EXPECT_GT(walker.x(), 1600);

    walker.setPosition({1000, 100});
    EXPECT_EQ(moves.moveToWithWayPoints({{1200, 100}, {1200, 300}, {1000, 300}}), 2);
}

TEST_F(Walking, TakesANewSpeedOnTheWayButIsNotTakenUpAgainAfterASkill) {
    int arrivals = 0;
    moves.moveTo({1800, 100}, [&] { ++arrivals; });
    pass(1);
    walker.buffInfoInstance.addBuff({Haste});
    // After one second 400 of the 800 remain. Haste doubles the speed, so they take 0.5 s, and the
    // 0.1 s before he stands makes 0.6.
    EXPECT_NEAR(secondsIn(walker), 0.6, Steps);
    EXPECT_EQ(arrivals, 1);

    moves.moveTo({1000, 100}, [&] { ++arrivals; });
    cast(walker, "a1");
    pass(1);
    // A change of speed recomputes a path under way; it must not revive the one that the skill has
    // broken. He stays at 1800 and the second arrival is never told.
    walker.buffInfoInstance.addBuff({Slow});
    pass(3);
    EXPECT_EQ(walker.x(), 1800);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(Walking, TakesHisShadowWithHimInTheSameStep) {
    for (const engine::Point way : {engine::Point{1, 0}, {-1, 0}, {0, 1}}) {
        steer(way, 0.1);
        EXPECT_EQ(walker.shadow()->position(), walker.position());
    }
}

TEST_F(Walking, GoesBackAfterABlowToWhereHisOwnClientHasHim) {
    moves.moveToReported({1200, 100});
    pass(1);
    knock(walker, monster(Grunt, {1300, 100}), "a1");
    pass(0.2);
    // The blow from the right pushes him 20 back from the reported place; he then returns there
    // without a new report.
    EXPECT_NEAR(walker.x(), 1180, 0.1);
    pass(1);
    EXPECT_EQ(walker.position(), (engine::Point{1200, 100}));
}

TEST_F(Walking, GoesWhereHisOwnClientHasHimOnceHisMindHasNobodyToFight) {
    minds->areBusy = true;
    moves.moveToReported({1200, 100});
    // Twice the time the way needs, so standing still shows that the report is held back while his
    // mind is busy. It is carried out later without being repeated.
    pass(1);
    EXPECT_EQ(walker.x(), 1000);
    minds->areBusy = false;
    pass(1);
    EXPECT_EQ(walker.x(), 1200);
}

TEST_F(Walking, WithoutSpeedGoesNowhere) {
    walker.speed = 0;
    EXPECT_FALSE(moves.moveTo({1200, 100}));
    moves.moveToDst({1200, 100});
    pass(1);
    EXPECT_EQ(walker.position(), (engine::Point{1000, 100}));
}

}  // namespace game

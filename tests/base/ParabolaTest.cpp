/*
 * Drives hops and pushes frame by frame and compares where the jumper lands and which animations
 * it was told to play. The jumper is both the node being moved and the listener that hears of
 * rising, falling and the end. A hop has to be started before frames are run, and it reports
 * through isRun when it is over.
 */
#include <gtest/gtest.h>

#include "engine/scene/Node.h"
#include "src/base/Parabola.h"
#include "src/base/ParabolaG.h"

namespace game {

namespace {

struct Jumper : engine::Node, Parabola::Hopper {
    void playUp() override { told += "up "; }
    void playDown() override { told += "down "; }
    void playParabolaEnd() override { told += "end"; }
    bool isValidPoint(engine::Point point) override { return point.x < wall; }

    std::string told;
    float wall = 10000;
    Parabola parabola{*this, *this};

    /// The highest y on the way until the hop is over.
    float land() {
        float top = y();
        // The limit of 1000 frames keeps a hop that never lands from hanging the test.
        for (int frame = 0; frame < 1000 && parabola.isRun(); ++frame) {
            parabola.roleRun();
            top = std::max(top, y());
        }
        return top;
    }
};

}  // namespace

TEST(ParabolaTest, HopsTwiceAndLandsOnTheGroundItLeft) {
    Jumper jumper;
    jumper.setPosition({100, 50});
    jumper.parabola.start({.direction = 1, .distance = 200, .high = 80, .speed = 8});
    // The peak is the ground plus the height, 50 + 80 = 130.
    EXPECT_NEAR(jumper.land(), 130, 1);
    EXPECT_EQ(jumper.y(), 50);
    // One hop of 200 from x 100 would end near 300, so passing 390 takes a second one.
    EXPECT_GT(jumper.x(), 390);
    EXPECT_TRUE(jumper.told.starts_with("up ")) << jumper.told;
    EXPECT_TRUE(jumper.told.ends_with("down end")) << jumper.told;
}

TEST(ParabolaTest, ASingleHopIsNotDisturbedByAnother) {
    Jumper jumper;
    jumper.setPosition({500, 50});
    jumper.parabola.lastHandler({.direction = -1, .distance = 200, .high = 80, .speed = 8});
    jumper.parabola.roleRun();
    // Comes while the first hop is running and must be ignored; otherwise the peak would not stay
    // at 130, nor the landing near 500 - 200 = 300.
    jumper.parabola.lastHandler({.direction = 1, .distance = 500, .high = 300, .speed = 8});
    EXPECT_NEAR(jumper.land(), 130, 1);
    EXPECT_NEAR(jumper.x(), 300, 15);
}

TEST(ParabolaTest, WallsAndHopsOnTheSpotKeepX) {
    Jumper jumper;
    jumper.wall = 150;
    jumper.setPosition({100, 50});
    jumper.parabola.start({.direction = 1, .distance = 200, .high = 80, .speed = 8});
    jumper.land();
    EXPECT_LT(jumper.x(), 150);

    const float x = jumper.x();
    jumper.parabola.start({.direction = 1, .distance = 0, .high = 80, .speed = 8});
    jumper.land();
    EXPECT_EQ(jumper.x(), x);
}

TEST(ParabolaTest, APushEndsWithTheFirstLandingInsideTheBounds) {
    Jumper jumper;
    jumper.setPosition({100, 50});
    ParabolaG push(jumper, jumper);
    push.start({.direction = 1, .force = 10, .angle = 45, .maxMove = 150});
    for (int frame = 0; frame < 1000 && push.isRun(); ++frame) push.roleRun();
    // maxMove bounds the x coordinate, not the way travelled: from x 100 the push stops at 150,
    // after 50.
    EXPECT_EQ(jumper.position(), (engine::Point{150, 50}));
    EXPECT_EQ(jumper.told, "up down end");
}

}  // namespace game

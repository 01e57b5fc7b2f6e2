/*
 * Checks where the camera looks: following the hero within the limits of the map, gliding to a
 * point or a person, and turning to a victim in slow motion. The view is 1136 by 640, so a target
 * in the middle stands 568 from its left edge, and the expected numbers follow from that. Shaking
 * moves the parent of the map's layers and so never enters the view.
 */
#include "tests/world/scene/OnMap.h"

namespace game {
namespace {

using engine::Director;
using engine::Point;

using CameraTest = OnMap;

TEST_F(CameraTest, KeepsTheHeroInTheMiddleAsFarAsTheMapGoes) {
    showMap(Town);
    // At 1000 the layers move by 568 - 1000 = -432. At 100 it would be 468, which the map's
    // beginning holds at 420. Upwards, 226 is 1.2 times 180 plus 10.
    const struct {
        Point hero;
        Point offset;
    } walk[] = {
        // The map begins 420 points before its ground and ends as many behind it, and it shows 190
        // in front of it.
        {{100, 5}, {420, 190}},
        {{2900, 5}, {1136 - 3420, 190}},
        {{1000, 5}, {-432, 190}},
        {{1001, 5}, {-433, 190}},
        // 1.2 times 200 is beyond the band, whose upper edge he stays at.
        {{1000, 200}, {-432, 640.0f / 3 - 230}},
        {{1000, 190}, {-432, 640.0f / 3 - 230}},
        {{1000, 180}, {-432, 640.0f / 3 - 226}},
        {{1000, 900}, {-432, 640 - 896}},
    };
    for (const auto& [place, offset] : walk) {
        hero().setPosition(place);
        steps(1);
        EXPECT_NEAR(map().layers().x(), offset.x, 0.01) << place.x;
        EXPECT_NEAR(map().layers().y(), offset.y, 0.01) << place.y;
    }
    // The view is the offset with its sign turned: -432 and -256 become 432 and 256.
    EXPECT_EQ(map().stage().view(), (engine::Rect{432, 256, 1136, 640}));
}

TEST_F(CameraTest, GlidesToAPointAndRestsOrToSomebodyAndFollows) {
    SceneCamera& camera = showMap(Town).camera();
    camera.bindViewToPoint({1000, 100});
    EXPECT_EQ(camera.view().x, 432);
    camera.bindViewToPoint({2000, 100}, 2);
    pass(1);
    // Halfway through the two seconds the view is halfway from 432 to 1432.
    EXPECT_NEAR(camera.view().x, 932, 1);
    pass(2);
    EXPECT_EQ(camera.view().x, 1432);

    map().bindViewToCurrentPlayer(1);
    pass(0.5);
    // He moves during the glide, which must end at his new place: 900 - 568 = 332.
    hero().setX(900);
    pass(0.55);
    EXPECT_EQ(camera.view().x, 332);
    hero().setX(950);
    steps(1);
    EXPECT_EQ(camera.view().x, 382);

    // An unknown name leaves the view at rest and also ends the following, for the hero's move to
    // 2000 changes nothing.
    camera.bindView("nobody", 1);
    hero().setX(2000);
    pass(2);
    EXPECT_EQ(camera.view().x, 382);
}

TEST_F(CameraTest, AShakeSpringsBackAndLeavesTheViewAlone) {
    const engine::Node& shaken = *showMap(Town).layers().parent();
    const engine::Rect view = map().stage().view();
    map().stage().playEffectShack();
    pass(0.1);
    EXPECT_NEAR(shaken.y(), 30, 0.1);
    EXPECT_EQ(map().stage().view(), view);
    // This shake begins while the first still holds the node 30 away. Both must come back to zero,
    // not to the displaced place.
    map().stage().playEffectShack(20, 0, 2);
    pass(0.2);
    EXPECT_NEAR(shaken.x(), 20, 0.1);
    pass(2);
    EXPECT_EQ(shaken.position(), Point());
}

class SlowMotionTest : public OnMap {
protected:
    void kill(int id, const Value& isLastBlow) {
        push(protocolno::COMMON_MONSTER_HP, Value::list({Value::list({id, 0, isLastBlow})}));
    }
    void showWolves() {
        showMap(Bamboo);
        push(protocolno::COMMON_FLASH_MONSTER,
             Value::table({{"monster",
                            Value::list({monsterRecord(1), monsterRecord(2), monsterRecord(3)})}}));
        pass(0.2);
    }
    static double timeScale() { return the<Director>().timeScale(); }
};

TEST_F(SlowMotionTest, TheKillingBlowSlowsTimeForFourSecondsAndLooksAtTheVictim) {
    showWolves();
    kill(1, false);
    pass(0.1);
    EXPECT_TRUE(find("monster1")->isDead());
    EXPECT_EQ(timeScale(), 1);

    kill(2, true);
    pass(0.5);
    EXPECT_EQ(map().camera().view().x, 800 - 568);
    kill(3, true);
    // Read at 0, 1, 2, 3 and 4 seconds after the third blow. The blow before it must not draw the
    // slow motion out.
    for (const double scale : {0.1, 0.2, 0.5, 0.8, 1.0}) {
        EXPECT_EQ(timeScale(), scale);
        pass(1);
    }
    EXPECT_EQ(map().camera().view().x, hero().x() - 568);
    EXPECT_FALSE(map().slowMotion().isInSlowCamera());
    EXPECT_EQ(guests.timesTold("dead"), 3);
}

TEST_F(SlowMotionTest, EndsWhenTheEndOfTheFightIsShown) {
    showWolves();
    kill(1, true);
    pass(0.5);
    EXPECT_LT(timeScale(), 1);
    screens->open["UILabyrinthWin"] = engine::make<engine::Node>();
    pass(0.1);
    EXPECT_EQ(timeScale(), 1);
    EXPECT_FALSE(map().slowMotion().isInSlowCamera());
    EXPECT_EQ(map().camera().view().x, hero().x() - 568);
}

TEST_F(SlowMotionTest, OneThatASceneChangeCutsOffLeavesTimeAsItShouldBe) {
    showWolves();
    kill(1, true);
    pass(0.5);
    push(protocolno::COMMON_ENTER_GAME, Value::table({{"map_id", Bamboo}}));
    EXPECT_EQ(timeScale(), 1);
    // The slow motion that was cut off must not keep the next one from starting.
    showWolves();
    kill(1, true);
    pass(0.5);
    EXPECT_EQ(timeScale(), 0.1);
}

}  // namespace
}  // namespace game

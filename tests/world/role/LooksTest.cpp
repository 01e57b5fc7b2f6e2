/*
 * Checks what a role wears or trails: halos, mounts, armatures that come with an attribute, bones
 * and a ribbon. The tests set the data on the role, let time run where something has to follow the
 * body, and count the role's children or look at the attached armature to see that nothing is
 * doubled or left over. Halo and mount depend on each other, since riding takes the halo away and
 * dismounting brings it back. The ribbon is a node of the stage and not of its runner, so it
 * outlives him.
 */
#include "src/world/role/looks/RibbonAction.h"
#include "tests/world/role/Sparring.h"

namespace game {

class RoleLooks : public Sparring {
protected:
    // Town is the scene for the mounts here; the tests that need a fight set their own scene.
    RoleLooks() { stage->sceneType = SCENE_TYPE_TOWN; }

    /// The halos that can be seen.
    static std::vector<int> halos() {
        std::vector<int> ids;
        for (const HaloRow& row : the<Tables>().TB_halo) {
            if (row.has_halo) ids.push_back(row.id);
        }
        return ids;
    }
};

TEST_F(RoleLooks, AHaloIsReplacedByAnotherAndLeftAloneByItself) {
    Player& me = hero();
    const std::size_t bare = me.children().size();
    me.setHaloData({.cur_halo_id = halos().at(0)});
    // A weak reference, so it turns false the moment the armature is destroyed. That is how the
    // test tells a halo left alone from one rebuilt with the same look.
    const engine::Weak first = me.haloEffectInstance.armature();
    ASSERT_TRUE(first);
    me.setHaloData({.cur_halo_id = halos().at(0)});
    EXPECT_TRUE(first);
    me.setHaloData({.cur_halo_id = halos().at(1)});
    EXPECT_FALSE(first);
    // One child more than without a halo: the old one has gone and has not stayed beneath the new
    // one.
    EXPECT_EQ(me.children().size(), bare + 1);
    me.setHaloData({});
    EXPECT_EQ(me.children().size(), bare);
}

TEST_F(RoleLooks, AMountRunsAndTurnsForItsRiderAndHidesHisHalo) {
    Player& me = hero();
    me.setHaloData({.cur_halo_id = halos().at(0)});
    // Taken while he wears the halo but no mount, and compared after dismounting, so that no trace
    // of the mount's height remains.
    const float nameOnFoot = me.bodyHeight();
    me.setMountData({.cur_mount_id = 1});
    const engine::Armature* horse = me.mountEffectInstance.armature();
    ASSERT_NE(horse, nullptr);
    EXPECT_EQ(me.haloEffectInstance.armature(), nullptr);
    EXPECT_EQ(me.getMountHeight(), the<Tables>().TB_mount.find(1)->nameHeight);
    pass(0.2);
    // On a standing mount the rider's own animation is slowed down; it returns to full speed once
    // they move.
    EXPECT_LT(me.armature()->speed(), 0.5);

    me.moveActionInstance.moveTo({1500, 200});
    pass(0.2);
    EXPECT_EQ(me.getAction(), "mount");
    EXPECT_EQ(me.armature()->speed(), 1);
    EXPECT_EQ(horse->currentMovement(), "run");
    // The way leads to the right, and the horse is mirrored for it.
    EXPECT_EQ(horse->scaleX(), -1);

    me.setMountData({.cur_mount_id = 2});
    EXPECT_EQ(me.mountEffectInstance.armature()->y(), 0);
    me.setMountData({});
    EXPECT_EQ(me.mountEffectInstance.armature(), nullptr);
    ASSERT_NE(me.haloEffectInstance.armature(), nullptr);
    EXPECT_EQ(me.haloEffectInstance.armature()->y(), 0);
    EXPECT_EQ(me.getAction(), "stand");
    EXPECT_EQ(me.bodyHeight(), nameOnFoot);

    me.setMountData({.cur_mount_id = 999});
    // A mount id without a row falls back to a height of 320.
    EXPECT_EQ(me.getMountHeight(), 320);
}

// The mount in the record is kept as data but not ridden, and a change during the fight is
// dropped: the id stays 1 and does not become 2.
TEST_F(RoleLooks, NobodyRidesIntoAFight) {
    stage->sceneType = SCENE_TYPE_ONE;
    Player::Record record = playerRecord(2);
    record.mountData.cur_mount_id = 1;
    Player& other = put(Player::create(*stage, record));
    other.setMountData({.cur_mount_id = 2});
    EXPECT_FALSE(other.isMount());
    EXPECT_EQ(other.mountData.cur_mount_id, 1);
}

TEST_F(RoleLooks, AnAttributesArmatureKeepsToItsPlaceOnTheBody) {
    stage->sceneType = SCENE_TYPE_ONE;
    // The new row is added to the text of the real table, so the other attributes remain
    // available.
    rows(the<Tables>().TB_attribute, the<engine::Files>().read("data/TB_attribute.txt") +
                                         "\n9001\n    key: stars\n    armature: puff\n    height: "
                                         "1\n    zOrder: 7\n    actionName: 1: loop");
    Monster& dizzy = monster();
    const std::size_t bare = dizzy.children().size();
    dizzy.buffEffectInstance.playEffect(9001, 1);
    // Playing the same effect again must not add a second armature, hence one child more and not
    // two.
    dizzy.buffEffectInstance.playEffect(9001, 1);
    ASSERT_EQ(dizzy.children().size(), bare + 1);
    const auto stars = *std::ranges::find(dizzy.children(), 7, &engine::Node::zOrder);
    dizzy.setDirection(1);
    // The armature takes over the new direction with the next step; with a height of 1 in its row
    // it sits at 100.
    steps(1);
    EXPECT_EQ(stars->y(), 100);
    EXPECT_EQ(stars->scaleX(), -1);
    dizzy.buffEffectInstance.stopEffect(9001);
    EXPECT_EQ(dizzy.children().size(), bare);
}

TEST_F(RoleLooks, ADropTakesABoneThatTheBodyStillShows) {
    rows(the<Tables>().TB_boneDrop, "1\n    boneName: tail, horn");
    CutBoneAction& bones = monster().cutBoneActionInstance;
    EXPECT_EQ(bones.getRandomExitBoneNameByBoneDropId(2), std::nullopt);
    // The choice is random among bones the body shows. Since it has no tail to give, horn is the
    // only possible answer, and once that is hidden there is none.
    EXPECT_EQ(bones.getRandomExitBoneNameByBoneDropId(1), "horn");
    bones.hideBoneByName("horn");
    EXPECT_EQ(bones.getRandomExitBoneNameByBoneDropId(1), std::nullopt);
}

TEST_F(RoleLooks, ARibbonTrailsForHalfASecondAndStaysHiddenWhenForced) {
    Monster& runner = monster();
    RibbonAction& ribbon =
        *stage->add(engine::make<RibbonAction>(runner, 8, engine::Color{}, "res/misc/shadow.png"));
    runner.moveActionInstance.moveTo({2000, 200});
    pass(1);
    ASSERT_FALSE(ribbon.knots().empty());
    EXPECT_NEAR(ribbon.knots().back().place.x, runner.x(), 11);
    // Knots last half a second, so after a second of running the oldest lies where he was then,
    // about 200 behind at 400 a second. The newest is at most about a step behind him.
    EXPECT_NEAR(ribbon.knots().front().place.x, runner.x() - 200, 21);

    ribbon.hide(true);
    // A forced hide outlasts a plain show; it takes a forced show to lift it.
    ribbon.show();
    EXPECT_FALSE(ribbon.isVisible());
    ribbon.show(true);
    ribbon.checkSkill("100101");
    EXPECT_TRUE(ribbon.isVisible());
    ribbon.checkSkill("100301");
    EXPECT_FALSE(ribbon.isVisible());

    stage->removeEntity(runner.entityId);
    // Longer than a knot lasts. With the runner gone no new ones are laid, so the old ones must
    // run out by themselves.
    pass(0.6);
    EXPECT_TRUE(ribbon.knots().empty());
}

}  // namespace game

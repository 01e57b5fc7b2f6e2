/*
 * Follows a blow from the attacker's boxes to all that the victim shows of it. A strike only
 * starts a movement; the next step compares its boxes with the bodies of possible victims, applies
 * the limits of the skill row, and lands a hit or lets it wait while time is stopped. What lands
 * changes hit points, reactions, sparks, numbers, sounds and the combo. Tests alter the shared
 * skill row and the flags of the puppets before they strike, and read the results after at least
 * one step.
 */
#include "src/base/StringHelpers.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/FightEvents.h"
#include "tests/support/HeardSounds.h"
#include "tests/world/entity/Puppet.h"

namespace game {

class Hits : public Puppets {
protected:
    static double hpOf(const Entity& entity) { return entity.attribute[Attr::hp]; }

    // Made together with the fixture, so the hero stands on the stage before a test adds anybody,
    // at {500, 100}.
    Puppet& me = hero();
};

TEST_F(Hits, ReachAsFarAsTheBoxesByFacingScaleDepthAndHeight) {
    struct Case {
        const char* what;
        engine::Point target;
        float height, facing, scale;
        bool isHit;
    };
    Puppet& target = monster();
    // A body reaches 20 to each side and the box 100 ahead of the hero at 500. Facing left the box
    // ends at 400, which a target at 380 just touches and one at 379 misses. Scale 2 moves that
    // end to 300, for a target at 280, and doubles the height from 120 to 240, but the depth stays
    // at 40.
    for (const Case& tried :
         std::initializer_list<Case>{{"edges touch", {380, 100}, 0, -1, 1, true},
                                     {"just too far", {379, 100}, 0, -1, 1, false},
                                     {"behind", {521, 100}, 0, -1, 1, false},
                                     {"turned round", {620, 100}, 0, 1, 1, true},
                                     {"turned away", {479, 100}, 0, 1, 1, false},
                                     {"at the edge of the depth", {450, 140}, 0, -1, 1, true},
                                     {"too deep", {450, 141}, 0, -1, 1, false},
                                     {"in the air", {450, 100}, 120, -1, 1, true},
                                     {"too high", {450, 100}, 121, -1, 1, false},
                                     {"twice as large", {280, 100}, 240, -1, 2, true},
                                     {"but no deeper", {450, 141}, 0, -1, 2, false}}) {
        target.setPosition(tried.target);
        target.display().setY(tried.height);
        me.setDirection(tried.facing);
        me.setScale(tried.scale);
        me.display().setY(500);  // which lifts only a projectile's boxes
        // Each strike starts a new count, so the hits of earlier cases do not add up.
        me.strike(skill);
        steps(1);
        EXPECT_EQ(me.hitsOn(target), tried.isHit ? 1 : 0) << tried.what;
    }
}

TEST_F(Hits, SpareTheDeadTheUnbeatableTheHeavyFriendsAndEverybodyInTown) {
    Puppet& plain = monster();
    monster().state = ROLESTATE_DIE;
    monster().attribute.set(Attr::unbeatable, 1);
    monster().isCanBeHit = false;
    monster().stateWeight = skill.weight + 1;
    monster().team = ENTITYTEAM::PLAYER;
    // A weight equal to the skill's is still hit; the one above, heavier by 1, is spared.
    plain.stateWeight = skill.weight;
    stage->sceneType = SCENE_TYPE_TOWN;
    me.strike(skill);
    steps(1);
    EXPECT_EQ(me.hitRecordInstance.getHitCount().hits, 0);
    // No second strike is needed: the boxes are still out, and the step in town neither recorded a
    // hit nor used the blow up.
    stage->sceneType = SCENE_TYPE_ONE;
    steps(1);
    EXPECT_EQ(me.hitRecordInstance.currentAims(),
              (std::map<std::string, int>{{plain.entityId, 1}}));
}

TEST_F(Hits, ComeOnceAFrameAgainWithANewStartAndNotWhileTheBoxesRest) {
    Puppet& target = monster();
    me.strike(skill);
    steps(3);
    EXPECT_EQ(hpOf(target), 900);
    // Starting the movement again makes the same frame count anew. Without that, three steps on
    // one frame had brought a single hit.
    me.hold("hit1", Puppet::StrikingFrame);
    steps(1);
    EXPECT_EQ(hpOf(target), 800);

    me.createDamageCDInstance(0.2, DAMAGECDTYPE::ONCE);
    for (int step = 0; step < 9; ++step) {
        // Jumping between frames 3 and 2 would bring a hit at each step, but the 0.2 seconds allow
        // the next only 8 steps of 0.025 after the first. So step 0 takes 800 to 700 and step 8
        // takes it to 600.
        me.armature()->jumpToFrame(3 - step % 2);
        steps(1);
        EXPECT_EQ(hpOf(target), step < 8 ? 700 : 600) << step;
    }
}

TEST_F(Hits, KeepToTheLimitsOfTheirRowNearestFirst) {
    struct Case {
        int aims, inAll, each;
        std::vector<int> hits;
        std::size_t shakes;
    };
    // Deliberately not in order of distance: from the hero at 500 the nearest is 470, then 440,
    // then 410, which is the middle one of the expected hits.
    const std::vector targets = {&monster(470), &monster(410), &monster(440)};
    skill.ScreenVibration = {20, 15, 0.15, 1};
    // Zero means no limit. With two aims the farthest gets nothing; with four hits in all, three
    // go to the first frame and the last one to the nearest. The shakes follow the number of
    // victims, not of hits: six hits on three targets give three.
    for (const Case& row : {Case{0, 0, 0, {2, 2, 2}, 3}, Case{2, 0, 0, {2, 0, 2}, 2},
                            Case{0, 4, 0, {2, 1, 1}, 3}, Case{0, 0, 1, {1, 1, 1}, 3}}) {
        skill.aimCount = row.aims;
        skill.damageCount = row.inAll;
        skill.perDamageCount = row.each;
        stage->shakes.clear();
        me.strike(skill);
        steps(1);
        me.armature()->jumpToFrame(3);
        steps(1);
        std::vector<int> hits;
        for (const Puppet* target : targets) hits.push_back(me.hitsOn(*target));
        EXPECT_EQ(hits, row.hits);
        EXPECT_EQ(std::ranges::count(stage->shakes, TestStage::Shake{20, 15, 0.15f}), row.shakes);
    }
}

TEST_F(Hits, StopTimeForTheFirstTwoVictimsAndLookAgainAtThoseWhoWaited) {
    Puppet &first = monster(490), &gone = monster(480), &fallen = monster(475),
           &fled = monster(470);
    Puppet &second = monster(460), &third = monster(450), &fourth = monster(440);
    skill.pauseHitTime = 0.1;
    me.strike(skill);
    steps(1);
    EXPECT_EQ(hpOf(first), 900);
    // Three ways for a waiting victim to drop out before its turn: removed, dead, or out of reach.
    // They were nearer than the second, so the queue has to skip them without spending a pause on
    // them.
    stage->removeEntity(gone.entityId);
    fallen.hold("die");
    fled.setX(100);
    // The pause of 0.1 seconds is 4 steps long, so after 3 the next victim is still untouched and
    // the fourth step reaches it.
    steps(3);
    EXPECT_EQ(hpOf(second), 1000);
    steps(1);
    EXPECT_EQ(hpOf(second), 900);
    EXPECT_EQ(hpOf(third), 1000);
    steps(4);
    // Only two victims stop time. The third and fourth are hit together after the second pause,
    // each down to 900, and the attacker moves on.
    EXPECT_EQ(hpOf(third) + hpOf(fourth), 1800);
    EXPECT_FALSE(me.playActionInstance.isPause());
    EXPECT_EQ(hud->combo, 4);
}

TEST_F(Hits, ThatWereHeldBackAreLostWhenTheAttackerIsHitHimself) {
    monster(490);
    Puppet& waiting = monster(450);
    skill.pauseHitTime = 0.3;
    me.strike(skill);
    steps(1);
    // Being hit drops what he still had waiting. The half second that follows is longer than the
    // pause of 0.3, so a hit merely delayed would have landed.
    me.playActionInstance.pauseWithBeHit();
    pass(0.5);
    EXPECT_EQ(hpOf(waiting), 1000);
}

TEST_F(Hits, TurnRedAndThrowTheVictimShowASparkAndANumberAndLeaveNothingBehind) {
    listenTo(fight::Struck);
    Puppet& target = monster();
    target.randomDirection = true;
    target.fixDirection();
    // Counted before the blow and compared at the end, to prove that the number and other passing
    // nodes have left the stage.
    const std::size_t nodes = stage->children().size();
    me.strike(skill);
    steps(1);
    EXPECT_EQ(target.reactions, std::vector{BOX_ATTTYPE_FLOAT});
    // He had been fixed facing left; a blow turns him towards the attacker all the same.
    EXPECT_EQ(target.direction(), ELEMENTDIRE::RIGHT);
    EXPECT_EQ(target.display().color(), colors::Red);
    EXPECT_EQ(heard[fight::Struck].at(0)["behitEntityId"].text(), target.entityId);
    EXPECT_EQ(numbers(), Texts{"100"});
    EXPECT_EQ(target.effects().at(0)->data().name, "13030201");
    EXPECT_NEAR(target.effects().at(0)->rotation(), -45, 10);
    steps(5);
    EXPECT_LT(stage->children().back()->x(), -20) << "the number flies the way the hero faces";

    pass(1.1);
    EXPECT_EQ(target.display().color(), colors::White);
    EXPECT_TRUE(target.effects().empty());
    EXPECT_EQ(stage->children().size(), nodes);

    skill.attackType = BOX_ATTTYPE_FLY;
    me.strike(skill);
    steps(1);
    EXPECT_EQ(target.reactions.back(), BOX_ATTTYPE_FLY);
}

TEST_F(Hits, HurtOneWhoEnduresWithoutMovingHimUntilHisProtectionThrowsHim) {
    Puppet& target = monster();
    // Enduring takes away the reaction but not the loss of 100, and shows another spark.
    // Protection, set below, overrules it and lets the blow move him again.
    target.attribute.set(Attr::endure, 1);
    me.strike(skill);
    steps(1);
    EXPECT_EQ(hpOf(target), 900);
    EXPECT_TRUE(target.reactions.empty());
    EXPECT_EQ(target.effects().at(0)->data().name, "13030206");
    target.isProtected = true;
    me.strike(skill);
    steps(1);
    EXPECT_EQ(target.reactions.size(), 1U);
}

TEST_F(Hits, ThatAreDodgedShowTheirMarkAndNothingElse) {
    listenTo(fight::Struck);
    Puppet& target = monster();
    target.attribute.set(Attr::elusion, 1e6);
    // Enough hit points to outlast twenty blows, so that a death cannot cut the count short.
    target.attribute.set(Attr::hp, 1e6);
    beFair(me);
    for (int blow = 0; blow < 20; ++blow) {
        me.strike(skill);
        steps(1);
    }
    // A dodge shows ">" in place of a number. Chance decides how many there are, so the test
    // demands only that both outcomes occur and that reactions, events and combo agree with the
    // rest.
    const auto landed = static_cast<std::size_t>(20 - std::ranges::count(numbers(), ">"));
    EXPECT_GT(landed, 0U);
    EXPECT_LT(landed, 20U);
    EXPECT_EQ(target.reactions.size(), landed);
    EXPECT_EQ(heard[fight::Struck].size(), landed);
    EXPECT_EQ(hud->combo, landed);
    // The passive for being hit is triggered by each of the twenty blows, dodged ones included.
    EXPECT_EQ(std::ranges::count(target.passives, PASSIVE_SKILL_TYPE::BEHIT), 20);
}

TEST_F(Hits, ChangeNoHitPointsOfWhatIsIndestructibleOrWalksInNorWhenAnotherClientDealsThem) {
    Puppet &rock = monster(), &coming = monster(), &plain = monster();
    rock.isCanBeDestroy = false;
    coming.isAppear = true;
    me.isHurtEnemyValid = false;
    // Exactly what one blow takes, so it would kill him if this client were allowed to change his
    // hit points. The sum 1000 + 1000 + 100 shows that nobody lost any.
    plain.attribute.set(Attr::hp, 100);
    me.strike(skill);
    steps(1);
    EXPECT_EQ(hpOf(rock) + hpOf(coming) + hpOf(plain), 2100);
    EXPECT_EQ(plain.murdererEntityId, "") << "for whoever kills it here has earned what that gives";
    EXPECT_EQ(rock.reactions.size() + plain.reactions.size(), 2U);
    EXPECT_TRUE(coming.reactions.empty());
    EXPECT_EQ(numbers(), Texts{"100"});
}

TEST_F(Hits, OfOtherPlayersAreFaintAndLeaveThePictureAlone) {
    skill.ScreenVibration = {20, 15, 0.15, 0};
    const auto shownAfterABlow = [this](Puppet& striker, Puppet& victim) {
        // The loop walks over a copy, because removing a child changes the stage's own list.
        // Clearing old numbers, sparks and shakes leaves only the traces of the new blow.
        for (const auto& child : std::vector(stage->children())) {
            if (dynamic_cast<FlyBloodSprite*>(child.get())) child->removeFromParent();
        }
        for (engine::Armature* spark : victim.effects()) spark->removeFromParent();
        stage->shakes.clear();
        striker.strike(skill);
        steps(1);
        std::vector<int> opacities = {victim.effects().at(0)->opacity()};
        for (const auto& child : stage->children()) {
            if (dynamic_cast<FlyBloodSprite*>(child.get()))
                opacities.push_back(child->children()[0]->opacity());
        }
        return opacities;
    };
    Puppet& target = monster();
    EXPECT_EQ(shownAfterABlow(me, target), (std::vector{255, 255}));
    EXPECT_FALSE(stage->shakes.empty());
    me.isHurtEnemyValid = false;
    EXPECT_EQ(shownAfterABlow(me, target), (std::vector{OpacityOfOthers, OpacityOfOthers}));
    EXPECT_TRUE(stage->shakes.empty());
    target.setDirection(1);
    // The hero still counts as another client's here, so a blow he receives is as faint as one he
    // deals.
    EXPECT_EQ(shownAfterABlow(target, me), (std::vector{OpacityOfOthers, OpacityOfOthers}));
}

TEST_F(Hits, OfOtherPlayersAreHeardMoreSoftly) {
    const HeardSounds& sounds = HeardSounds::listen();
    fill(the<Tables>().TB_sound,
         "1\n    path: thud.ogg\n    soundType: effect\n    probability: 100");
    skill.hitSoundId = 1;
    monster();
    for (const bool isOwn : {true, false}) {
        me.isHurtEnemyValid = isOwn;
        me.strike(skill);
        steps(1);
    }
    EXPECT_EQ(sounds.volumes, (std::vector{1.0, VolumeOfOthers}));
}

TEST_F(Hits, ThatAreDeferredLandWhenTheyAreHandedOverAndKillOnce) {
    listenTo(fight::Died);
    Puppet& target = monster();
    target.updateInfoInstance.updateHp(30);
    // With this list present, hits are stored in it instead of being charged. The victim reacts at
    // once, but hit points and number wait until the entry is handed to CalculateHit.
    me.deferred.emplace();
    me.strike(skill);
    steps(1);
    EXPECT_EQ(target.reactions.size(), 1U);
    EXPECT_EQ(hpOf(target), 30);
    EXPECT_TRUE(numbers().empty());

    EXPECT_TRUE(target.skillValidInstance.CalculateHit(me.deferred->at(0)));
    // A second loss after death must neither take the hit points below 0 nor announce the death
    // again.
    target.updateInfoInstance.updateHp(-1);
    EXPECT_EQ(hpOf(target), 0);
    EXPECT_EQ(heard[fight::Died].size(), 1U);
    EXPECT_EQ(me.passives.back(), PASSIVE_SKILL_TYPE::KILL_MONSTER);
}

TEST_F(Hits, ThatStealLifeGiveItToTheirOwner) {
    Puppet& thief = monster();
    thief.updateInfoInstance.updateHp(500);
    // The entry names the attacker and the blow: 80 is taken from the hero and 30 goes to the
    // thief, from 500 to 530. Both amounts are shown, each as a number of its own.
    me.skillValidInstance.CalculateHit({thief.entityId, {HURT_BEHAVIOR_TYPE_MAGIC, 80, 30}});
    EXPECT_EQ(hpOf(thief), 530);
    EXPECT_EQ(numbers(), (Texts{"80", "30"}));
}

TEST_F(Hits, KnockItsOwnDebrisOutOfABarrierTheWayOfTheBlow) {
    BarrierRow row;
    row.beHitEffect = Texts{"13030212", "0"};
    Puppet& jar = put(make(ENTITYTYPE::BARRIER, 5, {550, 100}));
    // Hits spare friends, so the jar needs the monsters' side to be struck by the hero.
    jar.team = ENTITYTEAM::MONSTER;
    jar.barrierData = &row;
    me.setDirection(1);
    me.strike(skill);
    steps(1);
    ASSERT_EQ(jar.effects().size(), 1U);
    EXPECT_EQ(jar.effects()[0]->data().name, "13030212");
    EXPECT_EQ(jar.effects()[0]->position(), (engine::Point{0, 80}));
    EXPECT_EQ(jar.effects()[0]->scaleX(), -1);
    pass(1);
    EXPECT_TRUE(jar.effects().empty());

    // The jar points at this row, so the change reaches it directly. Without debris of its own it
    // shows the common effect.
    row.beHitEffect.reset();
    me.strike(skill);
    steps(1);
    EXPECT_EQ(jar.effects().at(0)->data().name, "13030209");
}

TEST_F(Hits, OfSteelJoltThePictureAndSplashAgainThreeTimesInTen) {
    Puppet& target = monster();
    for (int hit = 0; hit < 100; ++hit) {
        target.beHitEffectInstance.playEffect(me, HURT_BEHAVIOR_TYPE_PHYSICALE);
    }
    EXPECT_TRUE(stage->shakes.empty()) << "the usual spark does neither";
    pass(1);
    me.hold("hit1");
    for (int hit = 0; hit < 100; ++hit) {
        target.beHitEffectInstance.playEffect(me, HURT_BEHAVIOR_TYPE_PHYSICALE);
        target.beHitEffectInstance.playEffect(me, HURT_BEHAVIOR_TYPE_CRIT);
    }
    // A hundred chances at three in ten give 30 on average with a standard deviation of about 4.6,
    // so a margin of 12 seldom fails by chance.
    EXPECT_NEAR(stage->shakes.size(), 30, 12);
    pass(0.25);
    const auto isSplash = [](auto* effect) { return effect->data().name == "13030211"; };
    EXPECT_EQ(std::ranges::count_if(target.effects(), isSplash), std::ssize(stage->shakes));
}

TEST_F(Hits, OfAProjectileAreItsOwnersWhoNeedsNoSkillAndCountNoCombo) {
    fill(the<Tables>().TB_flyprop,
         "1\n    hurt_number: 2\n    pauseHitTime: 0\n    ScreenVibration: 3, 4, 0.5\n");
    Puppet& target = monster();
    Puppet& arrow = put(make(ENTITYTYPE::FLYPROP, getLocalEntityId(), {500, 100}));
    arrow.belongEntityId = me.entityId;
    arrow.flypropId = 1;
    arrow.updateFlyprop();
    EXPECT_FALSE(target.isBeHitValid(arrow)) << "only what its row says can be struck down";
    beFair(me);
    // Starts the arrow's movement afresh, so that each flight can hit again, and returns the hit
    // points the target lost.
    const auto fly = [&](float height) {
        const double before = hpOf(target);
        arrow.display().setY(height);
        arrow.hold("hit1", Puppet::StrikingFrame);
        steps(1);
        return before - hpOf(target);
    };
    // Here the display's height does lift the boxes. A body is 160 high, so an arrow at 161 passes
    // over it and one at 160 touches the top.
    EXPECT_EQ(fly(161), 0);
    EXPECT_NEAR(fly(160), 201, 11);
    EXPECT_EQ(stage->shakes.at(0), (TestStage::Shake{3, 4, 0.5f}));
    EXPECT_EQ(hud->combo, 0);
    me.hurtRatio = 0.25;
    // A quarter of the roughly 201 from the flight before is about 50; the ratio is taken from the
    // owner, not from the arrow.
    EXPECT_NEAR(fly(160), 50, 3) << "a clone's share";
    // Once its owner is gone the arrow does no harm, even at a height where it would meet the
    // target.
    stage->removeEntity(me.entityId);
    EXPECT_EQ(fly(0), 0);
}

TEST_F(Hits, OfTheHerosOwnCloneCountForHisCombo) {
    monster();
    for (const bool isHis : {true, false}) {
        Puppet& clone = put(make(ENTITYTYPE::PLAYER, getLocalEntityId(), {500, 100}));
        clone.iSCloned = true;
        // Only the first clone is entered among the hero's creations. Both hit and show a number,
        // but just the one that is his adds to the combo.
        if (isHis) me.addCreateEntityId(clone.entityId);
        clone.strike(skill);
    }
    steps(1);
    EXPECT_EQ(numbers().size(), 2U);
    EXPECT_EQ(hud->combo, 1);
}

TEST_F(Hits, TurnAPlayerOnlyAmongPlayersAndTowardsWhereTheBlowIs) {
    Puppet& hitter = monster(550);
    hitter.setY(120);
    me.randomDirection = true;
    const auto facingAfterHit = [&] {
        me.showChangeInstance.updateDirectionWithHitEntity(hitter);
        return me.direction();
    };
    // The hitter stands at 550, to the right, yet outside the arena he keeps facing left. Only the
    // vertical direction follows, up towards 120 from 100.
    EXPECT_EQ(facingAfterHit(), ELEMENTDIRE::LEFT);
    EXPECT_EQ(me.yDirection, ELEMENTDIRE::UP);
    stage->sceneType = SCENE_TYPE_ARENA;
    EXPECT_EQ(facingAfterHit(), ELEMENTDIRE::RIGHT);
    // The offset of the hitter's skill puts the blow on the other side of him, and he turns to the
    // blow rather than to the hitter.
    skill.offset = {{999, -80}};
    hitter.skillData.skill = &skill;
    EXPECT_EQ(facingAfterHit(), ELEMENTDIRE::LEFT);
    me.beHitFaceType = BEHIT_FACETYPE::BACKTOWARD;
    EXPECT_EQ(facingAfterHit(), ELEMENTDIRE::RIGHT);
}

TEST_F(Hits, ABodyIsFoundOnTheScreenWhereverItsLayerIs) {
    stage->setPosition({-300, 10});
    me.display().setY(50);
    // The left edge is 500 - 300 - 20 = 180 and the bottom 100 + 10 + 50 = 160. The point below is
    // relative to the entity instead: 50 of height plus 160 of body make 210, whatever the layer's
    // position.
    EXPECT_EQ(AnimationBoxMgr::getWorldBoxs(me), (std::vector{engine::Rect{180, 160, 40, 160}}));
    EXPECT_EQ(AnimationBoxMgr::getBeHitBoxPoint(me, AnimationBoxMgr::BoxPlace::Top),
              (engine::Point{0, 210}));
}

}  // namespace game

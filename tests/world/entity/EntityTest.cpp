/*
 * Checks the life of entities on a stage: how they are made, turned, ordered in depth, named,
 * frozen and removed, and whom they take for a friend or an enemy. A test puts puppets or plain
 * effects on the stage, changes a few fields and then lets steps run, because drawing order,
 * shadows, bound parts and the final removal are settled there and not in the setters. Lookups by
 * id, in contrast, change as soon as an entity is removed. Events gather in heard and failures in
 * errors, which the tests read afterwards.
 */
#include "src/base/StringHelpers.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/SoundMgr.h"
#include "src/world/scene/NameTags.h"
#include "tests/support/HeardSounds.h"
#include "tests/world/entity/Puppet.h"

namespace game {

class Entities : public Puppets {
protected:
    // Since init runs before put, a look that makes it throw leaves nothing on the stage. A fresh
    // local id keeps several effects in one test apart.
    Element& effect(Element::Look look = {.armatureRes = "13030301", .position = {}}) {
        const auto made = engine::make<Element>(*stage, ENTITYTYPE::EFFECT, getLocalEntityId());
        made->init(look);
        return put(made);
    }
    // Gives "none" when nothing is thrown, so that a missing error fails the comparison with the
    // expected text. Exceptions of other types pass through and fail the test by themselves.
    template <class Work>
    static std::string errorOf(const Work& work) {
        try {
            work();
        } catch (const engine::Error& error) {
            return error.what();
        }
        return "none";
    }
};

TEST_F(Entities, CannotBeMadeOfNothing) {
    EXPECT_EQ(errorOf([&] { effect({.armatureRes = "", .position = {}}); }),
              "Element:init self.armatureRes为nil");
    // This name is not empty and so passes the first check; it fails at the second, because no
    // armature comes of it.
    EXPECT_EQ(errorOf([&] { effect({.armatureRes = "a.jpg", .position = {}}); }),
              "Element:init self.armature为nil，self.armatureRes为a.jpg");
    Puppet& arrow = monster();
    arrow.flypropId = 7;
    EXPECT_EQ(errorOf([&] { arrow.updateFlyprop(); }),
              "Entity:updateFlyprop flypropData为nil, flypropId为7");
}

TEST_F(Entities, APictureHasNoMovementsAndKeepsAFixedOrderUntilItChangesDepth) {
    Element& picture = effect({.armatureRes = "res/misc/shadow.png",
                               .position = {100, 100},
                               .zOrderType = ZORDERTYPE::BOTTOM});
    EXPECT_EQ(picture.getCurrentFrameIndex(), -1);
    EXPECT_FALSE(picture.isExistAction("stand"));
    picture.setX(300);
    steps(1);
    // Moving along x is no change of depth, so the order stays fixed. Only the move from y 100 to
    // 104 makes the next step work out a new one.
    EXPECT_EQ(picture.zOrder(), 101);
    picture.setY(104);
    steps(1);
    EXPECT_EQ(picture.zOrder(), 9980);
    EXPECT_EQ(picture.tilePoint(), (Tile{16, 6}));
}

TEST_F(Entities, NobodyHidesTheHeroByStandingWhereHeStands) {
    const Puppet& own = hero();
    Puppet& newcomer = monster();
    // With equal positions depth alone cannot decide who is in front, and the newcomer was added
    // later, so the hero needs a preference of his own.
    newcomer.setPosition(own.position());
    steps(1);
    EXPECT_GT(own.zOrder(), newcomer.zOrder());
}

TEST_F(Entities, TurnWithTheirMovesOnlyWhenFreeAndTakeWhatIsBoundAlong) {
    Puppet& walker = hero();
    Element& bound = effect();
    bound.positionOffset = {10, 5};
    walker.bindSkillComponent(bound);
    // Moves the walker, lets one step notice it and reads the mirrored scale: the armature faces
    // left unmirrored, so a negative scaleX means right.
    const auto facesRightAfter = [&](float dx) {
        walker.setX(walker.x() + dx);
        steps(1);
        return walker.display().scaleX() < 0;
    };
    EXPECT_FALSE(facesRightAfter(10));
    walker.randomDirection = true;
    EXPECT_TRUE(facesRightAfter(10));
    // Two moves of 10 took the walker from 500 to 520, and the offset {10, 5} is added to {520,
    // 100}.
    EXPECT_EQ(bound.position(), (engine::Point{530, 105}));
    EXPECT_LT(bound.display().scaleX(), 0);
    // Without an argument the present side is kept, so walking left no longer turns him. The calls
    // with a side, further down, turn him even though he is fixed already.
    walker.fixDirection();
    EXPECT_TRUE(facesRightAfter(-10));
    walker.setDirection(0);
    EXPECT_EQ(walker.direction(), ELEMENTDIRE::LEFT);
    for (const ELEMENTDIRE side : {ELEMENTDIRE::RIGHT, ELEMENTDIRE::LEFT}) {
        walker.fixDirection(side);
        EXPECT_EQ(walker.direction(), side) << "whoever is told to face it may be fixed already";
    }
}

TEST_F(Entities, ShadowAndNameFollowAJump) {
    const auto made = make(ENTITYTYPE::PLAYER, 1, {500, 100});
    made->shownName = "小梅";
    Puppet& jumper = put(made);
    const float fullScale = jumper.shadow()->scaleX();
    const float nameY = jumper.nameLabel()->y();
    EXPECT_EQ(nameY, jumper.armatureData()->nameHeight + 20);

    jumper.setPosition({600, 120});
    // The height belongs to the display, while the position stays on the ground. The shadow
    // therefore keeps to the position and shrinks, to a tenth at 1000, and the name rises by the
    // full height.
    jumper.display().setY(1000);
    steps(1);
    EXPECT_EQ(jumper.shadow()->position(), jumper.position());
    EXPECT_FLOAT_EQ(jumper.shadow()->scaleX(), fullScale / 10);
    EXPECT_EQ(jumper.nameLabel()->y(), nameY + 1000);
}

TEST_F(Entities, NobodyHidesTheHerosOwnName) {
    const auto made = make(ENTITYTYPE::PLAYER, 1, {500, 200});
    made->shownName = "小梅";
    made->isCurrent = true;
    Puppet& own = put(made);
    // A smaller y is nearer to the viewer, so the giant at 20 is drawn over the hero at 200. The
    // hero's name must still come after the giant.
    const Puppet& giant = put(make(ENTITYTYPE::MONSTER, 2, {500, 20}));
    EXPECT_TRUE(own.isDrawnBefore(giant));
    EXPECT_TRUE(giant.isDrawnBefore(*own.nameLabel()));

    own.setPosition({700, 150});
    steps(1);
    // The label's left edge plus half its width is its middle, which has to lie over the hero's x
    // after the step.
    EXPECT_EQ(own.nameLabel()->toWorld({}).x + own.nameLabel()->contentSize().width / 2, 700);
    own.setVisible(false);
    EXPECT_FALSE(own.nameLabel()->isShown());
}

TEST_F(Entities, InACrowdTheHerosNameAndTheBosssAreShownFirst) {
    // Entities keep only a pointer to this row and live on the fixture's stage beyond the test
    // body, so a plain local would be gone too early.
    static MonsterRow boss;
    boss.mosterType = MONSTERTYPE_BOSS;
    const auto named = [&](ENTITYTYPE type, int id, float x) {
        const auto made = make(type, id, {x, 100});
        made->shownName = "将军亲卫";
        made->isCurrent = type == ENTITYTYPE::PLAYER;
        made->monsterData = id == 3 ? &boss : nullptr;
        return &put(made);
    };
    const std::vector<Entity*> crowd = {
        named(ENTITYTYPE::MONSTER, 2, 500), named(ENTITYTYPE::MONSTER, 3, 620),
        named(ENTITYTYPE::MONSTER, 4, 560), named(ENTITYTYPE::PLAYER, 1, 480),
        named(ENTITYTYPE::MONSTER, 5, 900)};
    settleNames(crowd);
    std::vector<bool> shown;
    for (const Entity* one : crowd) shown.push_back(one->nameLabel()->isVisible());
    // The names at 500 and 560 give way to the hero at 480 and the boss at 620. The one at 900 has
    // room and is shown though it has no rank.
    EXPECT_EQ(shown, (std::vector<bool>{false, true, false, true, true}));

    // The bars name him too.
    crowd[1]->display().setY(400);
    steps(1);
    settleNames(crowd);
    EXPECT_FALSE(crowd[1]->nameLabel()->isVisible());

    // Of equals who stand together each has his turn.
    const std::vector<Entity*> equals = {crowd[0], named(ENTITYTYPE::MONSTER, 6, 500),
                                         named(ENTITYTYPE::MONSTER, 7, 500)};
    // Six turns go twice round the three names. In turn 4, for example, 4 % 3 is 1 and only the
    // second name is visible.
    for (int turn = 0; turn < 6; ++turn) {
        settleNames(equals, turn);
        for (int i = 0; i < 3; ++i) {
            EXPECT_EQ(equals[i]->nameLabel()->isVisible(), i == turn % 3) << turn;
        }
    }
}

TEST_F(Entities, AreNotFoundOnceRemovedAndLeaveAStepLaterEvenWhenFrozen) {
    const engine::Weak<Puppet> first = &hero();
    first->playActionInstance.controlAnimation(true);
    // Another hero under the same id takes the place of the first. Lookups give the new one at
    // once, but the old object lives until the next step, which the weak pointer shows, and its
    // frozen animation must not delay that.
    Puppet& second = hero();
    EXPECT_EQ(stage->getEntities(), std::vector<Entity*>{&second});
    EXPECT_EQ(stage->getCurrentPlayer(), &second);
    EXPECT_TRUE(first);
    steps(1);
    EXPECT_FALSE(first);

    stage->removeEntity("player1");
    EXPECT_EQ(stage->getCurrentPlayer(), nullptr);
    steps(1);
    EXPECT_TRUE(stage->children().empty());
}

TEST_F(Entities, AreHeardNoMoreWhenTheyLeaveInTheMiddleOfARun) {
    // A probability of 100 makes the sound certain to play, and the loop would keep it going if
    // the runner's removal did not stop it.
    fill(the<Tables>().TB_sound, "1\n    path: steps.ogg\n    loop: 1\n    probability: 100");
    const HeardSounds& heard = HeardSounds::listen();
    const std::string runner = monster().entityId;
    the<SoundMgr>().playerSouncById(runner, 1);
    ASSERT_EQ(heard.looping.size(), 1U);
    stage->removeEntity(runner);
    steps(1);
    EXPECT_TRUE(heard.looping.empty());
}

TEST_F(Entities, DieWhenTheirTimeIsUpOrTheirMakerLeavesButNotWithTheScene) {
    listenTo(fight::Died);
    Puppet& maker = hero();
    Puppet& brief = monster(100, 7);
    brief.remainTime = 0.1;
    // The ids 9 and 8 are out of order on purpose of the last check: what a maker created dies in
    // the order in which it was added, not by number.
    for (const int id : {9, 8}) maker.addCreateEntityId(monster(100, id).entityId);
    put(make(ENTITYTYPE::FLYPROPTIPS, 3, {})).belongEntityId = maker.entityId;
    pass(0.2);
    stage->removeEntity(maker.entityId);
    steps(1);
    EXPECT_EQ(stage->getEntity("flypropTips3"), nullptr);

    // Monster 10 hangs on a maker who goes with the whole stage. It must not appear among the
    // dead, or leaving a scene would count as kills.
    brief.addCreateEntityId(monster(100, 10).entityId);
    stage->removeFromParent();
    stage = scene->add(engine::make<TestStage>());
    Texts dead;
    for (const auto& event : heard[fight::Died]) dead.push_back(event["entityId"].text());
    EXPECT_EQ(dead, (Texts{"monster7", "monster9", "monster8"}));
}

TEST_F(Entities, AllHearThatTheSceneEndsEvenWhenOneFails) {
    struct Failing : Element {
        using Element::Element;
        void onRemoved() override { throw engine::Error("failed"); }
    };
    for (const int id : {1, 2}) {
        const auto failing = engine::make<Failing>(*stage, ENTITYTYPE::EFFECT, id);
        failing->init({.armatureRes = "13030301", .position = {}});
        put(failing);
    }
    stage->removeFromParent();
    // Both failures are recorded, so the first did not keep the second entity from being told. The
    // exchange also empties the list, so that these expected errors do not linger in it.
    EXPECT_EQ(std::exchange(errors, {}), Texts(2, "failed"));
    stage = scene->add(engine::make<TestStage>());
}

TEST_F(Entities, KnowTheirFriendsAndEnemies) {
    using List = std::vector<Entity*>;
    Puppet &me = hero(), &far = monster(800), &dead = monster(), &safe = monster();
    dead.state = ROLESTATE_DIE;
    safe.attribute.set(Attr::unbeatable, 1);
    put(make(ENTITYTYPE::FLYPROPTIPS, 3, {})).attribute = {};

    EXPECT_EQ(getFriendsByEntity(me), List{&me});
    EXPECT_EQ(getEnemysByEntity(me), (List{&far, &dead, &safe}));
    EXPECT_EQ(getEnemysByEntity(me, true), (List{&far, &safe}));
    // From 500 to 800 is exactly 300, and the limit is included. The dead and the unbeatable do
    // not count here, although the plain list of enemies has both.
    EXPECT_EQ(getRangeEnemys(me, 300), List{&far});
    EXPECT_EQ(getRangeEnemys(me, 299), List{});
    EXPECT_EQ(getHitEntities(*stage).size(), 4U);
    me.team = ENTITYTEAM::PEACE;
    EXPECT_EQ(getEnemysByEntity(me), List{});
}

TEST_F(Entities, FreezeWithTheEffectsOfTheirPresentActionAndThawOnTime) {
    Puppet &me = hero(), &other = monster();
    Element &earlier = effect(), &present = effect(), &late = effect();
    // Added before the run begins, this effect belongs to an earlier action and keeps moving. The
    // one added during the run freezes with its bearer, and so does the one added when he is
    // frozen already.
    me.addEffect(earlier);
    me.hold("run");
    me.addEffect(present);
    me.playActionInstance.pauseWithBeHit(0.2);
    me.addEffect(late);
    EXPECT_FALSE(earlier.isPaused());
    EXPECT_TRUE(present.isPaused() && late.isPaused());

    stage->pauseAllEntities(true, false);
    // 0.175 seconds and one step of 0.025 make the 0.2 of the pause. He thaws then although the
    // whole stage was paused meanwhile, whereas the other, who has no time of his own, stays
    // frozen.
    pass(0.175);
    EXPECT_TRUE(me.isPaused());
    steps(1);
    EXPECT_FALSE(me.isPaused() || present.isPaused() || late.isPaused());
    EXPECT_TRUE(other.isPaused());

    me.playActionInstance.pauseWithBeHit(0.2);
    stage->removeEntity(me.entityId);
    steps(1);
    EXPECT_FALSE(present.isPaused()) << "it would hang in the air for good";
}

TEST_F(Entities, StandWhenTheyLackAMovementAndSlideOutOfARun) {
    Puppet& me = hero();
    PlayAction& player = me.playActionInstance;
    // Neither call plays anything, but only the second sends him back to standing; after a failed
    // skill he is left as he was.
    EXPECT_FALSE(player.play("skill").isPlayed);
    EXPECT_TRUE(me.turns.empty());
    EXPECT_FALSE(player.play("fun").isPlayed);
    EXPECT_EQ(me.turns, Texts{"stand"});

    me.setDirection(1);
    // What play returns in move has to be run by the caller. It carries him 60 from 500 in the
    // direction he faces.
    me.runAction(player.play("runstop").move);
    pass(0.5);
    EXPECT_FLOAT_EQ(me.x(), 560);
}

TEST_F(Entities, TheHeroGetsUpWhereTheStickPointsUnlessHeIsRooted) {
    Puppet& me = hero();
    me.state = ROLESTATE_CLIMBUP;
    const auto dash = [&](engine::Point stick) {
        hud->stick = stick;
        me.setPosition({500, 100});
        me.playActionInstance.climbUpMove();
        pass(0.3);
        return engine::Point{std::round(me.x()), std::round(me.y())};
    };
    EXPECT_EQ(dash({0, 0}), (engine::Point{500, 100}));
    EXPECT_EQ(dash({1, 0}), (engine::Point{800, 100}));
    // Towards the depth he gets 150, half of the 300 he gets sideways. He still faces right from
    // the dash before, since this stick has no sideways part.
    EXPECT_EQ(dash({0, 1}), (engine::Point{500, 250}));
    EXPECT_EQ(me.direction(), ELEMENTDIRE::RIGHT);
    me.attribute.set(Attr::immobility, 1);
    EXPECT_EQ(dash({1, 0}), (engine::Point{500, 100}));
}

TEST_F(Entities, ADeathWithoutAMovementIsPlayedByAnotherArmatureOrEndsRightAfterItBegan) {
    Puppet &bursting = monster(), &vanishing = monster();
    bursting.isPlayDieAction = vanishing.isPlayDieAction = false;
    bursting.dieEffect = {"13030209", "unknown", 2};
    bursting.setDirection(1);
    EXPECT_FALSE(bursting.playActionInstance.play("die").move);
    EXPECT_FALSE(bursting.display().isVisible());
    // The size 2 comes from dieEffect and the minus from facing right, so the substitute is
    // mirrored like the body it replaces.
    EXPECT_EQ(bursting.otherDieArmature->scaleX(), -2);

    vanishing.runAction(vanishing.playActionInstance.play("die").move);
    // The end is not reported within runAction but a step later, even when there is nothing to
    // play.
    EXPECT_TRUE(vanishing.ended.empty());
    steps(1);
    EXPECT_EQ(vanishing.ended, Texts{""});
    EXPECT_TRUE(bursting.ended.empty());
    pass(1);
    EXPECT_EQ(bursting.ended, Texts{""});
    EXPECT_FALSE(bursting.isOtherDieArmature());
}

}  // namespace game

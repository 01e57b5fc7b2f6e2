/*
 * Tries the behaviours of monster minds one by one. The first two tests work out areas and ranges
 * around a target without letting time pass; the others put a monster of one kind and a hero on
 * the stage, wait for a cast, a state or a place, and then read target, position and hits. A
 * monster placed here starts out facing left, so a hero at a smaller x is before it and one at a
 * greater x is at its back.
 */
#include "src/world/ai/nodes/Chance.h"
#include "src/world/ai/nodes/Conditions.h"
#include "src/world/entity/FightEvents.h"
#include "tests/world/ai/WithMinds.h"

namespace game {

namespace {

using engine::Point;
using engine::Rect;

class MonsterMindsTest : public WithMinds {
protected:
    // Living ones only, whether a monster called them or a test placed them; heroes drop out
    // because they have no monsterData.
    std::vector<Entity*> lumps() const {
        std::vector<Entity*> found = stage->getEntities();
        std::erase_if(found, [](const Entity* entity) {
            return entity->isDead() || !entity->monsterData ||
                   entity->monsterData->mosterId != Lump;
        });
        return found;
    }
    void wallUp(int firstColumn, int lastColumn) {
        for (int column = firstColumn; column <= lastColumn; ++column) {
            for (int row = 1; row <= 22; ++row) stage->ground().tiles().addBlock({column, row});
        }
        // Once after all tiles are set, since the areas are worked out from the tiles and would
        // still show open ground.
        stage->ground().areas().update();
    }
};

}  // namespace

TEST_F(MonsterMindsTest, TheGroundAroundATargetIsDividedByTheRow) {
    AiAreas areas{{1200, 400}, {600, 100}, {400, AttackDistance::KindIs::beside}};
    // Sizes lie centred on the target, so they count by half: the 600 reach to 300 on either side
    // and the attack distance of 400 to 200, which leaves a strip of 100 on each side.
    EXPECT_EQ(areas.getCloseForAttackRects(),
              (std::vector<Rect>{{200, -50, 100, 100}, {-300, -50, 100, 100}}));
    // The outer 1200 by 400 less the inner 600 by 100 leaves four pieces: the two sides at full
    // height, and between them what is above and below.
    EXPECT_EQ(areas.getstrollRects(), (std::vector<Rect>{{-600, -200, 300, 400},
                                                         {-300, 50, 600, 150},
                                                         {-300, -200, 600, 150},
                                                         {300, -200, 300, 400}}));
    EXPECT_EQ(areas.getUpEscapeRect(), (Rect{-600, 50, 1200, 150}));
    EXPECT_EQ(areas.getDownEscapeRect(), (Rect{-600, -200, 1200, 150}));
    // Now the distance counts in depth: half of 40 is 20 and half of 100 is 50, so strips 30 deep
    // remain over the full width of 600.
    areas.attackDistance = {40, AttackDistance::KindIs::aboveOrBelow};
    EXPECT_EQ(areas.getCloseForAttackRects(),
              (std::vector<Rect>{{-300, 20, 600, 30}, {-300, -50, 600, 30}}));

    int inSmall = 0;
    // Rectangles are drawn by their area: 40,000 against 90,000, so 1300 draws should give the
    // small one 400. Moved by 50 it ends at x = 50, just where the large one begins, so x tells
    // them apart. The leeway of 60 is over three and a half standard deviations.
    for (int draw = 0; draw < 1300; ++draw) {
        inSmall += getRandomPos({{-100, 0, 100, 400}, {0, 0, 600, 150}}, {50, 0}).x < 50 ? 1 : 0;
    }
    EXPECT_NEAR(inSmall, 400, 60);
    // With no area at all there is nothing to weigh, and the corner of the first one is taken.
    EXPECT_EQ(getRandomPos({{5, 6, 0, 0}, {9, 9, 0, 0}}, {}), (Point{5, 6}));
}

TEST_F(MonsterMindsTest, ARangeLiesAheadAndOnlyThatForATargetTurnsToHisSide) {
    Blackboard board{monster(Lump, 1000, 300)};
    Player& enemy = hero(675, 340);
    // The range is centred on its point: 200 ahead and 250 wide covers 75 to 325, and 20 with a
    // depth of 40 covers 0 to 40. Seen from (1000, 300) and facing left, the far corner is (675,
    // 340), where the enemy stands.
    const auto seesEnemy = BTIsRangeHaveEnemy(board, {200, 20, 250, 40});
    const auto reachesTarget = BTIsTargetInRange(board, {200, 20, 250, 40});
    EXPECT_TRUE(seesEnemy.condition()) << "on its very corner";
    EXPECT_EQ(board.tempTarget.get(), &enemy);
    enemy.setY(270);
    EXPECT_FALSE(seesEnemy.condition());

    board.target = &enemy;
    // He is 30 below now, outside 0 to 40, but for a target the range is mirrored to his side and
    // 30 fits.
    EXPECT_TRUE(reachesTarget.condition());
    enemy.setY(320);
    EXPECT_FALSE(seesEnemy.condition()) << "it looks for somebody new";
    // Turned about, it has the target at 675 behind it.
    board.model.setDirection(1);
    EXPECT_FALSE(reachesTarget.condition());
}

TEST_F(MonsterMindsTest, AGuardWaitsUntilSomebodyComesThenClosesInAndStrikes) {
    listenTo(fight::BossHurt);
    Monster& boss = monster(Boss, 1000);
    Player& enemy = hero(1300);
    pass(4);
    EXPECT_EQ(boss.position(), (Point{1000, 200}))
        << "the strip behind it is nothing to a guard at peace";
    EXPECT_TRUE(heard.empty());

    enemy.setPosition({620, 120});
    EXPECT_TRUE(comesToCast(boss, "jab"));
    EXPECT_EQ(boss.dstEntityHitTable, std::vector{enemy.entityId});
    EXPECT_NEAR(boss.x(), enemy.x(), 140);
    // Raised once as the fight begins, though the test deals the boss no blow.
    ASSERT_EQ(heard[fight::BossHurt].size(), 1u);
    EXPECT_EQ(heard[fight::BossHurt][0]["currentHp"].whole(), 1000);

    enemy.updateInfoInstance.dealDie();
    EXPECT_TRUE(passUntil([&] {
        return boss.position() == Point{1000, 200} && boss.state == "stand";
    }));
}

TEST_F(MonsterMindsTest, ASleeperWakesUpBeforeItFights) {
    Monster& sleeper = monster(Sleeper, 1000);
    pass(1);
    EXPECT_EQ(sleeper.state, "fun");
    hero(700);
    // The waking has to be seen as a state of its own, and soon, before the sleeper may cast.
    EXPECT_TRUE(passUntil([&] { return sleeper.state == "wakeup"; }, 0.4));
    EXPECT_TRUE(comesToCast(sleeper, "jab"));
}

TEST_F(MonsterMindsTest, APatrolWalksItsRoundAndTurnsOnWhoStaysBehindIt) {
    Monster& patrol = monster(Patrol, 2000);
    EXPECT_TRUE(passUntil([&] { return patrol.x() == 1600; }));
    EXPECT_TRUE(passUntil([&] { return patrol.x() == 2000; }));

    // Patrol is at 2000 again and has come from the left, so he stands at its back. One second
    // there is too short for it to turn on him.
    Player& enemy = hero(1650);
    pass(1);
    enemy.setX(100);
    pass(1);
    EXPECT_EQ(targetOf(patrol), nullptr) << "he left in time";
    EXPECT_TRUE(passUntil([&] { return patrol.x() == 1600; }));
    // It has just reached 1600 from the right, so this is its back once more; after one second it
    // has not noticed him, after two and a half it has.
    enemy.setX(1950);
    pass(1);
    EXPECT_EQ(targetOf(patrol), nullptr);
    pass(1.5);
    EXPECT_EQ(targetOf(patrol), &enemy);
}

TEST_F(MonsterMindsTest, EveryGuardFightsWhoHitItBeforeItSawHim) {
    for (const Kind kind : {Brawler, Sleeper, Patrol}) {
        Monster& guard = monster(kind, 2000);
        pass(1);
        // Placed from where the guard is now, because a patrol has walked on during the second
        // before.
        Player& enemy = hero(guard.x() - 80);
        announceHit(enemy, guard);
        // Asked without letting time pass: the news of the hit alone must set the target.
        EXPECT_EQ(targetOf(guard), &enemy);
        EXPECT_TRUE(comesToCast(guard, "jab")) << kind;
        stage->removeEntity(guard.entityId);
        stage->removeEntity(enemy.entityId);
    }
}

TEST_F(MonsterMindsTest, ACowardFleesToItsOwnSideFacingItsEnemyOrPastHimFromAWall) {
    for (const Kind kind : {Coward, HealerWithoutCure}) {
        SCOPED_TRACE(kind);
        Monster& coward = monster(kind, 1000);
        Player& enemy = hero(950);
        EXPECT_TRUE(passUntil([&] { return coward.x() > 1070; }));
        EXPECT_EQ(coward.direction(), ELEMENTDIRE::LEFT);

        // Its flight is broken off before it is set elsewhere.
        coward.turnTo("stand", true);
        coward.setX(3950);
        // Now the end of the ground is close behind the coward, so the way out leads past the
        // enemy at 3900 to the other side.
        enemy.setX(3900);
        EXPECT_TRUE(passUntil([&] { return coward.x() < 3780; }));
        stage->removeEntity(coward.entityId);
        stage->removeEntity(enemy.entityId);
    }
}

TEST_F(MonsterMindsTest, AHealerGoesToTheNearestWoundedFriendAndCuresHim) {
    Monster& healer = monster(Healer, 1000);
    Monster& far = monster(Lump, 3000);
    Monster& near = monster(Lump, 2000);
    hero(800);
    // One point too healthy to be a patient; with 700 below he counts as one.
    near.attribute.set(Attr::hp, 701);
    EXPECT_FALSE(comesToCast(healer, "mend", 5));
    EXPECT_LT(healer.x(), 1300);

    near.attribute.set(Attr::hp, 700);
    // Far worse off, but 2000 away instead of 1000, so the nearer one still comes first.
    far.attribute.set(Attr::hp, 1);
    EXPECT_TRUE(comesToCast(healer, "mend"));
    EXPECT_EQ(healer.dstEntityHitTable, std::vector{near.entityId});
}

TEST_F(MonsterMindsTest, AHardPressedFairyAppearsOnFreeGroundElsewhere) {
    wallUp(52, 80);
    Monster& fairy = monster(Fairy, 1000);
    hero(950);
    ASSERT_TRUE(comesToCast(fairy, "blink"));
    // With the other side walled up, the free ground to the left is where it may land. The next
    // test closes that too.
    EXPECT_TRUE((Rect{550, 100, 280, 200}).contains(fairy.position())) << fairy.x();
}

TEST_F(MonsterMindsTest, AFairyWithNowhereToGoStaysAndThinksOn) {
    wallUp(20, 44);
    wallUp(52, 80);
    Monster& fairy = monster(Fairy, 1000);
    const Player& enemy = hero(950);
    EXPECT_FALSE(comesToCast(fairy, "blink", 3));
    // A failed search must not cost it its target or stop its mind.
    EXPECT_EQ(targetOf(fairy), &enemy);
}

TEST_F(MonsterMindsTest, AFixedMonsterStrikesWhatItReachesAndNeverFollows) {
    Monster& turret = monster(Turret, 1000);
    Player& enemy = hero(800);
    EXPECT_FALSE(comesToCast(turret, "jab", 3));
    enemy.setX(900);
    EXPECT_TRUE(comesToCast(turret, "jab", 1));
    EXPECT_EQ(turret.position(), (Point{1000, 200}));
}

TEST_F(MonsterMindsTest, AMonsterTurnsToWhoeverItStrikes) {
    const Monster& sweeper = monster(Sweeper, 1000);
    hero(1100);
    EXPECT_TRUE(comesToCast(sweeper, "sweep"));
    EXPECT_EQ(sweeper.x(), 1000);
    EXPECT_EQ(sweeper.direction(), ELEMENTDIRE::RIGHT);
}

TEST_F(MonsterMindsTest, WhoeverMovesLeavesMinionsAndTheseLiveForTheirTime) {
    for (const Kind kind : {Charger, Brawler}) {
        SCOPED_TRACE(kind);
        Monster& caller = monster(kind, 1000);
        Monster& turret = monster(Turret, 3000);
        Player& enemy = hero(620);
        ASSERT_TRUE(comesToCast(caller, "jab"));
        EXPECT_TRUE(kind != Charger || caller.y() == 200) << "it came straight";
        const Point place = caller.position();
        caller.updateInfoInstance.dealDie();
        // Dies as well, to show that a fixed monster leaves nothing: the two found later both
        // stand near the caller, far from 3000.
        turret.updateInfoInstance.dealDie();
        EXPECT_TRUE(lumps().empty()) << "not before it has fallen";

        ASSERT_TRUE(passUntil([&] { return !lumps().empty(); }));
        // Still there after four and a half seconds and gone after one more, which holds their
        // time to about five.
        pass(4.5);
        ASSERT_EQ(lumps().size(), 2u);
        for (const Entity* minion : lumps()) EXPECT_NEAR(minion->x(), place.x, 95);
        pass(1);
        EXPECT_TRUE(lumps().empty());
        stage->removeEntity(enemy.entityId);
    }
}

TEST_F(MonsterMindsTest, ACrowdThatCallsACrowdLeavesNoMoreThanAStageTakes) {
    constexpr int Swarm = 15;
    // The row names its own id as the one to call, so every fall brings new callers and only the
    // limit of the stage ends it.
    addRows(the<Tables>().TB_monster, R"(
15
    armature: 20000002
    deadCallMoster: (15, 5000, 1)
    maxHp: 1000)");
    Monster& first = monster(Swarm, 1000);
    hero(620);
    pass(1);
    first.updateInfoInstance.dealDie();
    pass(6);
    // The hero is among these, since getEntities() does not part him from the monsters.
    EXPECT_LE(stage->getEntities().size(), 51u);
}

TEST_F(MonsterMindsTest, ACoffinCallsOneMoreThanItsLimitAndTakesThemWithIt) {
    Monster& coffin = monster(Coffin, 1000);
    pass(3);
    EXPECT_TRUE(lumps().empty());
    hero(700);
    ASSERT_TRUE(passUntil([&] { return !lumps().empty(); }));
    pass(2);
    EXPECT_EQ(lumps().size(), 1u);
    pass(20);
    ASSERT_EQ(lumps().size(), 3u);
    EXPECT_EQ(lumps()[0]->attribute[Attr::hp], 400);

    // Of the same kind as the called ones but not called by the coffin, so it has to outlive it.
    Monster& stranger = monster(Lump, 3000);
    coffin.updateInfoInstance.dealDie();
    pass(5);
    EXPECT_EQ(lumps(), std::vector<Entity*>{&stranger});
}

TEST_F(MonsterMindsTest, WhoStandsIdlePlaysTheMovementOfHisRow) {
    constexpr int Idler = 14;
    addRows(the<Tables>().TB_monster, R"(
14
    armature: 20000002
    activationArea: 0, 0, 900, 400
    wanderStayChance: 1
    wanderStayAction: fun
    wanderStayTime: 1, 1
    maxHp: 1000)");
    const Monster& idler = monster(Idler, 1000);
    hero(700);
    EXPECT_TRUE(passUntil([&] { return idler.getCurrentMovementID() == "fun"; }));
}

}  // namespace game

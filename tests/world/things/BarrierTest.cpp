/*
 * Checks barriers, the traps that spring up as barriers, and doors on a small stage where time is
 * stepped by hand. A test writes the table row of one made-up barrier, places it, strikes it or
 * lets its interval run out, and follows its state from trigger through attack and cool back to
 * stand. Blocked tiles, sounds, hits taken and events are read as side effects of those states.
 * Rows must be written before the barrier is created, since it is built from them.
 */
#include "src/world/components/FlyProp.h"
#include "src/world/entity/AnimationBoxMgr.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/resources/SceneResources.h"
#include "src/world/role/Player.h"
#include "src/world/things/Barrier.h"
#include "src/world/things/BarrierCreateListener.h"
#include "src/world/things/Door.h"
#include "tests/support/HeardSounds.h"
#include "tests/world/OwnRows.h"

namespace game {
namespace {

using enum BarrierState;

// Supplies one barrier kind whose row each test fills in to suit itself, together with the skills
// such rows can name.
class BarrierTest : public WithOwnRows {
protected:
    static constexpr int Thing = 13069001;

    BarrierTest() {
        // The three skills differ in one point each: spikes strikes on the spot, roll also moves
        // by -200 in x within one second, and shoot uses the attack that sends out a puppet. Later
        // figures for damage, way and timing rest on these rows.
        addRows(the<Tables>().TB_skilldata, R"(
spikes
    name: attack
    weight: 600
    perDamageCount: 1
roll like spikes
    move: 1, (-200, 0)
shoot like spikes
    name: attack_puppet)");
        addRows(the<Tables>().SkillsData, R"(
puppet
    attack_puppet: roleAttr: (action: attack), puppet: (startFrame: 3, action: stand, moveTime: 9))");
    }

    /// Writes the row of `Thing`: a puppet of three hit points, with these fields.
    void describe(const std::vector<std::string>& fields, const std::string& armature = "puppet") {
        std::string row = std::to_string(Thing) + "\n    armatureId: " + armature +
                          "\n    maxHp: 3\n    physicalAttack: 50";
        for (const std::string& field : fields) row += "\n    " + field;
        addRows(the<Tables>().TB_barrier, row);
    }
    // Each barrier made here has id 7, so calling this twice on one stage is the same as the
    // server sending one barrier twice.
    Barrier& place(engine::Point at = {190, 130}, ELEMENTDIRE direction = ELEMENTDIRE::LEFT) {
        return put(Barrier::create(*stage, {7, Thing, at, direction}));
    }
    /// What a blow that lands does to it, but for the damage.
    static void hit(Barrier& barrier) {
        // The order is that of a real blow: the special reaction first, then the flinch. No hit
        // points are taken, so a test that wants a death sets them itself.
        barrier.beHitSpecial();
        barrier.turnToBeHit(barrier, {}, {});
    }
    // Lists the tiles column by column, so front() lies in the leftmost column and back() in the
    // rightmost. Tiles outside columns 2 to 29 and rows 2 to 21 are not looked at.
    std::vector<Tile> blockedTiles() const {
        std::vector<Tile> blocked;
        for (int column = 2; column < 30; ++column) {
            for (int row = 2; row < 22; ++row) {
                if (stage->ground().tiles().isBlockTile({column, row}))
                    blocked.push_back({column, row});
            }
        }
        return blocked;
    }
};

TEST_F(BarrierTest, AJarBlocksItsTilesFlinchesAndDiesOnce) {
    describe({"obstructArea: 4, 2", "obstructOffset: 20, 0", "isCanBeHit: 1", "isCanBeDestroy: 1"});
    Barrier& jar = place();
    EXPECT_TRUE(putHero({1000, 130}).isBeHitValid(jar));
    const Tile ofTheMap = blockedTiles().front();
    // Blocks a tile which the jar blocks already, as if the map had an obstacle there too. It must
    // stay blocked when the jar dies, so blocks have to be counted per tile and not merely
    // switched off.
    stage->ground().tiles().addBlock(ofTheMap);
    int deaths = 0;
    jar.onSelfDie = [&] { ++deaths; };
    // An area of 4 by 2 gives 8 tiles, from column 9 to 12 and row 7 to 8. The tile that was
    // blocked twice counts once here.
    ASSERT_EQ(blockedTiles().size(), 8U);
    EXPECT_EQ(blockedTiles().front(), (Tile{9, 7}));
    EXPECT_EQ(blockedTiles().back(), (Tile{12, 8}));

    hit(jar);
    EXPECT_EQ(jar.getCurrentMovementID(), "behit");
    pass(0.3);
    EXPECT_EQ(jar.curState(), stand);

    // Death is reported by the hit points, by dealDie and by another blow. onSelfDie must still
    // run once, and the blow must not turn the dying jar back to its flinch.
    jar.updateInfoInstance.updateHp(0);
    jar.updateInfoInstance.dealDie();
    hit(jar);
    EXPECT_EQ(jar.curState(), die);
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(blockedTiles(), std::vector{ofTheMap});
    pass(0.3);
    EXPECT_TRUE(all<Barrier>().empty());
    // Looked at again after the removal: if the jar released its tiles a second time on leaving
    // the stage, the map's own block would be lost as well.
    EXPECT_EQ(blockedTiles(), std::vector{ofTheMap});
}

TEST_F(BarrierTest, AWallIsStruckWhereverOneStandsBeforeIt) {
    constexpr int burningStakes = 13060017;
    const Barrier& wall = put(Barrier::create(*stage, {7, burningStakes, {190, 230}}));
    Player& hero = put(Player::create(
        *stage,
        {.id = 8, .professionId = ROLE_PROFESSION_KNIFE, .level = 10, .armatureId = "101000"}));
    const auto& cut = AnimationBoxMgr::getBoxs("101000", "hit1")->abox;
    constexpr int frame = 8;
    // Keeps the loop from passing without a single try. For each blocked tile the hero stands 100
    // to the right of the wall, at that tile's depth, and his cut must reach it.
    ASSERT_FALSE(blockedTiles().empty());
    for (const Tile tile : blockedTiles()) {
        const float depth = stage->ground().tiles().getPoint(tile, POINTTYPE::CENTER).y;
        hero.setPosition({wall.x() + 100, depth});
        EXPECT_TRUE(AnimationBoxMgr::isInRange(hero, wall, cut, frame)) << depth;
    }
}

TEST_F(BarrierTest, AWallThatIsSentTwiceLeavesNothingBehind) {
    describe({"obstructArea: 1, 20"});
    place({190, 30});
    Barrier& wall = place({190, 30});
    AreaHandler& areas = stage->ground().areas();
    areas.update();
    // The wall is 20 tiles long and splits the ground into two areas. When it dies there is one
    // again, which fails if the first of the two walls left any tile blocked.
    EXPECT_EQ(areas.area(), 2);

    wall.updateInfoInstance.updateHp(0);
    pass(0.3);
    EXPECT_TRUE(blockedTiles().empty());
    EXPECT_EQ(areas.area(), 1);
}

TEST_F(BarrierTest, OneThatStrikesWhenHitWindsUpStrikesAndCoolsDown) {
    describe({"attackType: whenHit", "skillId: spikes", "triggerDuration: 0.5", "attackCD: 1",
              "isCanBeDestroy: 1"});
    const Caster& hero = putHero({200, 130});
    const Caster& foe = putFoe({200, 130});
    Barrier& drum = place();
    hit(drum);
    pass(0.4);
    // The second blow falls 0.4 seconds into a wind-up of 0.5. The attack must still begin by
    // 0.55, so a blow during the wind-up does not start it anew; if it did, the wait would last
    // until 0.9.
    hit(drum);
    EXPECT_EQ(drum.curState(), trigger);
    pass(0.15);
    EXPECT_EQ(drum.curState(), attack);
    ASSERT_TRUE(passUntil([&] { return drum.curState() == cool; }, 1));
    EXPECT_EQ(hero.attribute[Attr::hp], 950);
    EXPECT_EQ(foe.hitsTaken, 0);

    // A blow during the rest must neither prolong it nor set off another attack: the drum is still
    // resting at 0.9 seconds and standing at 1.05, either side of the attackCD of 1.
    drum.beHitSpecial();
    pass(0.9);
    EXPECT_EQ(drum.curState(), cool);
    pass(0.15);
    EXPECT_EQ(drum.curState(), stand);
}

TEST_F(BarrierTest, AnIndestructibleOneDoesNotFlinchButStrikesBackAtAll) {
    describe({"attackType: whenHit", "skillId: spikes", "isAttackValidToAll: 1"});
    const Caster& foe = putFoe({200, 130});
    Barrier& bell = place();
    hit(bell);
    // Having no isCanBeDestroy it skips the flinch, and having no triggerDuration it skips the
    // wind-up, so the attack begins within the blow itself.
    EXPECT_EQ(bell.curState(), attack);
    pass(1);
    EXPECT_EQ(bell.curState(), stand);
    EXPECT_EQ(foe.hitsTaken, 1);
}

TEST_F(BarrierTest, APowderKegIsHeardOnceAsItGoesOff) {
    const HeardSounds& heard = HeardSounds::listen();
    constexpr int id = 13060012;
    Barrier& keg = put(Barrier::create(*stage, {7, id, {190, 130}}));
    hit(keg);
    // The two checks lie a tenth of a second before and after the end of the wind-up, which pins
    // the sound to the explosion and not to the blow.
    pass(keg.barrierData->triggerDuration - 0.1);
    EXPECT_TRUE(heard.paths.empty());
    pass(0.2);
    const int bang = the<Tables>().TB_skilldata.find(keg.skillId)->soundId;
    EXPECT_EQ(heard.paths, std::vector{the<Tables>().TB_sound.find(bang)->path});
    SceneCast cast;
    cast.barriers = {id};
    // A sound has to be among the resources gathered for a scene in which this barrier occurs, and
    // it is found by way of the barrier's skill.
    EXPECT_TRUE(SceneResources(cast).sounds().contains(bang));
}

TEST_F(BarrierTest, WhatLoopsIsHeardAsLongAsItsAttack) {
    addRows(the<Tables>().TB_sound, "1\n    path: saw.ogg\n    loop: 1\n    probability: 100");
    addRows(the<Tables>().TB_skilldata, "saw like spikes\n    soundId: 1");
    describe({"attackType: whenHit", "skillId: saw"});
    const HeardSounds& heard = HeardSounds::listen();
    Barrier& saw = place();
    hit(saw);
    EXPECT_EQ(heard.looping.size(), 1U);
    ASSERT_TRUE(passUntil([&] { return saw.curState() == stand; }, 1));
    EXPECT_TRUE(heard.looping.empty());
}

TEST_F(BarrierTest, AnAlliedOneStrikesAndShootsAtEveryIntervalUntilItDies) {
    describe({"attackType: byInterval", "attackInterval: 1", "skillId: shoot", "camp: friend"});
    const Caster& hero = putHero({200, 130});
    const Caster& foe = putFoe({200, 130});
    Barrier& tower = place();
    // With an interval of 1 the attacks begin at 1 and 2 seconds, so 2.7 seconds hold two of them,
    // each with one strike and one shot.
    pass(2.7);
    EXPECT_EQ(foe.hitsTaken, 2);
    EXPECT_EQ(hero.hitsTaken, 0);
    ASSERT_EQ(all<FlyProp>().size(), 2U);
    EXPECT_EQ(all<FlyProp>()[0]->team, ENTITYTEAM::PLAYER);

    pass(0.2);
    // Killed at 2.9 seconds, just before the third attack would be due. The count staying at 2
    // shows that the interval ends with the barrier.
    tower.updateInfoInstance.updateHp(0);
    pass(2);
    EXPECT_EQ(foe.hitsTaken, 2);
}

TEST_F(BarrierTest, OneThatRollsOffFreesItsTilesAndHasOneCooldown) {
    describe({"attackType: whenHit", "skillId: roll", "attackCD: 1", "obstructArea: 2, 1"});
    Barrier& barrel = place({190, 130}, ELEMENTDIRE::RIGHT);
    hit(barrel);
    EXPECT_TRUE(blockedTiles().empty());
    pass(1.9);
    // Facing right turns the skill's way of -200 round, so the barrel ends at 190 + 200 = 390.
    EXPECT_NEAR(barrel.x(), 390, 0.1);
    // One second of rolling and one of rest end at 2 seconds: at 1.9 it is still resting and at
    // 2.1 it stands.
    EXPECT_EQ(barrel.curState(), cool) << "counted from the end of its way";
    pass(0.2);
    EXPECT_EQ(barrel.curState(), stand);
}

TEST_F(BarrierTest, ARestCutsNoLaterAttackShort) {
    // The attack lasts longer than what is left of the rest when it begins.
    describe({"attackType: byInterval", "attackInterval: 1", "skillId: spikes", "attackCD: 0.9"});
    Barrier& clock = place();
    ASSERT_TRUE(passUntil([&] { return clock.curState() == cool; }, 2));
    ASSERT_TRUE(passUntil([&] { return clock.curState() == attack; }, 1));
    ASSERT_TRUE(passUntil([&] { return clock.curState() != attack; }, 1));
    // If the first rest were still being counted, its end would turn the second attack into stand.
    // Going on to cool shows that the new attack has its own rest.
    EXPECT_EQ(clock.curState(), cool);
}

TEST_F(BarrierTest, MissingMovementsAreDoneWithout) {
    describe({"attackType: whenHit", "skillId: spikes", "attackCD: 5", "isCanBeDestroy: 1"},
             "13320011");
    Barrier& spikes = place();
    EXPECT_FALSE(putHero({1000, 130}).isBeHitValid(spikes)) << "nobody strikes at them";
    hit(spikes);
    EXPECT_EQ(spikes.curState(), attack) << "it has no behit";
    pass(2);
    // The row asks for a rest of 5 seconds, but with no movement for it the state is passed over,
    // and 2 seconds are enough to be standing again.
    EXPECT_EQ(spikes.curState(), stand) << "it has no cool";
    // There is no row for barrier 1, so create returns nothing, and a caller has to test the
    // result.
    EXPECT_FALSE(Barrier::create(*stage, {8, 1, {}}));
}

TEST_F(BarrierTest, TrapsSpringUpUnderTheHeroWhileHeIsInTheirArea) {
    describe({"logicType: trap", "attackType: afterFadeIn", "fadeInToAttackTime: 0.5",
              "attackInterval: 2", "isDieAfterAttack: 1", "skillId: spikes"});
    Caster& hero = putHero({505, 115});
    auto* listener = scene->add(engine::make<BarrierCreateListener>(*stage));
    auto& events = the<NotifyMgr>();
    // Three areas are entered, but one barrier is expected later: neither a kind that is no trap
    // nor a name that is no number may make anything.
    for (const char* area : {"13069001", "13060001", "mud"}) {
        events.push(fight::TrapEntered, area);
    }
    pass(1);
    // Entering again after one second must not start the interval of 2 anew. The trap is there at
    // 2.25 seconds, so the count runs from the first entry.
    events.push(fight::TrapEntered, "13069001");
    pass(1.25);
    ASSERT_EQ(all<Barrier>().size(), 1U);
    EXPECT_EQ(all<Barrier>()[0]->position(), (engine::Point{520, 120}));
    // The trap has been fading in for about 0.25 of its 0.5 seconds, so its opacity is near half
    // of 255.
    EXPECT_NEAR(all<Barrier>()[0]->opacity(), 128, 15);
    pass(1.5);
    EXPECT_EQ(hero.hitsTaken, 1);
    EXPECT_TRUE(all<Barrier>().empty());

    events.push(fight::TrapLeft, "13069001");
    pass(3);
    events.push(fight::TrapEntered, "13069001");
    // The listener goes while the hero is inside an area and a trap is still to come. Nothing may
    // spring up afterwards, so its count must end with it.
    listener->removeFromParent();
    pass(3);
    EXPECT_EQ(hero.hitsTaken, 1);
}

TEST_F(BarrierTest, ATrapWithoutATimeToFadeInIsADesignersMistake) {
    describe({"attackType: afterFadeIn", "skillId: spikes"});
    // The barrier is still made, and the mistake in its row is reported once as an error that
    // names the field to fill in.
    place();
    ASSERT_EQ(errors.size(), 1U);
    EXPECT_NE(errors[0].find("淡入攻击类型必须填fadeInToAttackTime~"), std::string::npos);
    errors.clear();
}

using DoorTest = OnStage;

TEST_F(DoorTest, ItOpensOnceAndCallsTheHeroWhoFightsByHimself) {
    listenTo(fight::DoorOpened);
    Door& door = put(Door::create(*stage, {18030103, {300, 100}}));
    EXPECT_EQ(door.entityId, "door18030103");
    EXPECT_EQ(door.getCurrentMovementID(), "close");
    door.activate();
    // The second call must change nothing: the door opens once and is announced once.
    door.activate();
    EXPECT_EQ(door.getCurrentMovementID(), "open1");
    pass(3);
    EXPECT_EQ(door.getCurrentMovementID(), "open2");

    EXPECT_TRUE(put(Door::create(*stage, {18030105, {600, 100}, true})).isActive());
    // One announcement comes from the first door and one from the second, which is created open. A
    // door that starts open thus tells of itself just like one opened in play.
    ASSERT_EQ(heard[fight::DoorOpened].size(), 2U);
    EXPECT_EQ(heard[fight::DoorOpened][1]["doorId"].whole(), 18030105);
    EXPECT_FALSE(Door::create(*stage, {1, {}}));
}

}  // namespace
}  // namespace game

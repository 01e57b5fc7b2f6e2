/*
 * Checks what timed buffs do to their bearer, how states and frame events affect them, and what
 * ends them. The fixture fills the buff table, and a test hands row ids to a puppet's
 * buffInfoInstance. It then lets time run with pass or steps and compares attributes, state and
 * shown numbers with what the rows promise.
 */
#include "src/base/StringHelpers.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/entity/FightEvents.h"
#include "tests/world/entity/Puppet.h"

namespace game {

class BuffsOnEntities : public Puppets {
protected:
    // These values are the buff_id column of the table below, so a new name needs a row with the
    // same number.
    enum { Poison = 1, LateCure, Spirit, Slow, Stun, Root, Silence };

    BuffsOnEntities() {
        fill(the<Tables>().TB_Buff,
             "buff_id | group_id | trigger_type | duration | interval_time | start_time | "
             "buff_effect\n"
             "1 | 1 | repeated | 5 | 1 | 0 | 1, -100\n"
             "2 | 2 | repeated | 9 | 1 | 2 | 1, 5.25, percent\n"
             "3 | 3 | repeated | 9 | 1 | 0 | 110, 30\n"
             "4 | 4 | lasting  | 1 | 0 | 0 | 2502, -50\n"
             "5 | 5 | lasting  | 1 | 0 | 0 | 2701\n"
             "6 | 6 | lasting  | 1 | 0 | 0 | 2704\n"
             "7 | 7 | lasting  | 1 | 0 | 0 | 2703\n");
    }
};

TEST_F(BuffsOnEntities, PoisonActsAtOnceAndEverySecondButNotAtItsEnd) {
    Puppet& victim = monster();
    victim.buffInfoInstance.addBuff({Poison});
    EXPECT_EQ(victim.attribute[Attr::hp], 900);
    EXPECT_EQ(numbers(), Texts{"100"});
    pass(6);
    // Strikes fall at 0, 1, 2, 3 and 4 seconds, and five times 100 from 1000 leaves 500. The one
    // due at 5 coincides with the end and is not dealt.
    EXPECT_EQ(victim.attribute[Attr::hp], 500);
    EXPECT_TRUE(victim.buffInfoInstance.buffData().empty());
    EXPECT_TRUE(numbers().empty());
}

TEST_F(BuffsOnEntities, PoisonThatAnotherPlayerGivesIsFaintAndLeftToHisClientToReport) {
    Puppet &mate = hero(), &victim = monster();
    mate.isHurtEnemyValid = false;
    victim.buffInfoInstance.addBuff({.buffId = Poison, .createEntityId = mate.entityId});
    EXPECT_EQ(victim.attribute[Attr::hp], 1000);
    EXPECT_EQ(stage->children().back()->opacity(), OpacityOfOthers);
}

TEST_F(BuffsOnEntities, EndWithTheirBearer) {
    Puppet& victim = monster();
    victim.buffInfoInstance.addBuffs({{Poison}, {Stun}});
    victim.updateInfoInstance.updateHp(0);
    EXPECT_FALSE(victim.attribute.is(Attr::vertigo));
    // Long enough to take in the strike due at one second, and for the number of the first strike
    // to have left the stage.
    pass(1.5);
    EXPECT_TRUE(numbers().empty()) << "he bleeds on";
}

TEST_F(BuffsOnEntities, ALateCureHealsAShareOfTheMaximumForEachCountAndNoFurther) {
    Puppet& patient = monster();
    patient.attribute.set(Attr::hp, 850);
    // No row has the id 404, so that entry must be passed over without spoiling the one before it.
    patient.buffInfoInstance.addServerBuffs({{LateCure, 9, 2}, {404, 9, 1}});
    pass(1.975);
    EXPECT_EQ(patient.attribute[Attr::hp], 850);
    steps(1);
    // Two counts of 5.25 percent of 1000 make 105, so 850 becomes 955. The next 105 would give
    // 1060 and is cut to the maximum.
    EXPECT_EQ(patient.attribute[Attr::hp], 955);
    pass(1);
    EXPECT_EQ(patient.attribute[Attr::hp], 1000);
}

TEST_F(BuffsOnEntities, EnergyGoesToWhatTheProfessionPaysWith) {
    listenTo(fight::EnergyOf + std::string("player1"));
    Puppet& me = hero();
    const double most = me.attribute[Attr::maxSowrdkee];
    me.attribute.set(Attr::sowrdkee, most - 40);
    me.buffInfoInstance.addBuff({Spirit});
    monster().buffInfoInstance.addBuff({Spirit});
    EXPECT_EQ(me.attribute[Attr::sowrdkee], most - 10);
    pass(1);
    // Of the second 30 only 10 fit under the maximum, yet that gain is reported too, hence two
    // events.
    EXPECT_EQ(me.attribute[Attr::sowrdkee], most);
    EXPECT_EQ(heard[fight::EnergyOf + std::string("player1")].size(), 2U);
}

TEST_F(BuffsOnEntities, EndWhatTheyForbidInFightsOnly) {
    struct Case {
        int buff;
        const char* state;
        SceneType scene;
        bool stands;
    };
    // Stun ends running and skills, root only running, silence only skills. Somebody who lies
    // stays down, and in town even a stun leaves the runner alone.
    for (const Case& tried : {Case{Stun, "run", SCENE_TYPE_ONE, true},
                              {Stun, "skill", SCENE_TYPE_ONE, true},
                              {Stun, "lay", SCENE_TYPE_ONE, false},
                              {Stun, "run", SCENE_TYPE_TOWN, false},
                              {Root, "run", SCENE_TYPE_ONE, true},
                              {Root, "skill", SCENE_TYPE_ONE, false},
                              {Silence, "run", SCENE_TYPE_ONE, false},
                              {Silence, "skill", SCENE_TYPE_ONE, true}}) {
        stage->sceneType = tried.scene;
        Puppet& victim = monster();
        victim.state = tried.state;
        victim.buffInfoInstance.addBuff({tried.buff});
        EXPECT_EQ(victim.state == "stand", tried.stands) << tried.buff << tried.state;
    }
}

TEST_F(BuffsOnEntities, ThoseOfAFrameEndWithTheStateAndANewSpeedRestartsTheWalk) {
    Puppet& me = hero();
    me.buffInfoInstance.addBuffs({{Silence}, {Stun}});
    me.frameEvent({.bone = "", .text = "addbuff=4_removebuff=5"});
    EXPECT_FALSE(me.attribute.is(Attr::vertigo));
    EXPECT_EQ(me.speed, 100);
    // Slow still has its whole second left, so this call is what restores the speed. Silence came
    // through addBuffs and lasts until its own time is up.
    me.buffInfoInstance.removeFrameEventBuffs();
    EXPECT_EQ(me.speed, 200);
    EXPECT_EQ(me.restarts, 2);
    EXPECT_TRUE(me.attribute.is(Attr::silent));
    pass(1);
    EXPECT_FALSE(me.attribute.is(Attr::silent));
}

}  // namespace game

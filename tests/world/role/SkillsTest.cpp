#include "engine/widget/DigitLabel.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/world/entity/FightEvents.h"
#include "tests/support/HeardSounds.h"
#include "tests/world/role/Sparring.h"

namespace game {

class Combos : public Sparring {
protected:
    Combos() {
        rows(the<Tables>().TB_skilldata, R"(
b1
    name: cut
    beHitMove: 0.1, (0, 0)
c1 like b1
c2 like b1
unseated like b1
a2 like b1
    nextSkill: a1, b1, c2
a1 like b1
    nextSkill: a2, unseated
    supportHitback: a2
    viscousTime: 0.4
)");
    }

    std::string press(Player& who, int button) {
        hud->press(button);
        return who.skillOptionInstance.turnToSkillWithOptionList().value_or("");
    }
};

TEST_F(Combos, APressStartsItsSkillAtOnceOrWaitsForTheBlowOrTheEnd) {
    Player& me = hero();
    EXPECT_EQ(press(me, OPTIONTYPE::SKILL_A), "a1");
    EXPECT_FALSE(hud->pressed);
    EXPECT_EQ(press(me, OPTIONTYPE::SKILL_A), "");
    steps(9);
    EXPECT_EQ(me.skillId, "a1");
    steps(2);
    EXPECT_EQ(me.skillId, "a2");
    EXPECT_FALSE(hud->pressed);

    EXPECT_EQ(press(me, OPTIONTYPE::SKILL_C), "");
    steps(15);
    EXPECT_EQ(me.skillId, "a2");
    steps(6);
    EXPECT_EQ(me.skillId, "c2");
}

TEST_F(Combos, AButtonWithoutAKnownFollowUpMeansItsDefaultAndNothingToOthers) {
    Player &me = hero(), &other = player(2);
    cast(me, "a1");
    EXPECT_EQ(me.skillOptionInstance.getSkillIdWithOption(OPTIONTYPE::SKILL_B), "b1");
    EXPECT_EQ(me.skillOptionInstance.getSkillIdWithOption(OPTIONTYPE::SKILL_C), "c1");
    EXPECT_EQ(me.skillOptionInstance.getSkillIdWithOption(OPTIONTYPE_NORMAL_START), "");
    EXPECT_EQ(press(other, OPTIONTYPE::SKILL_A), "");
    EXPECT_TRUE(hud->pressed);
}

TEST_F(Combos, WaitAMomentOfRealTimeAfterTheEndUnlessAHitComesBetween) {
    Player& me = hero();
    const auto meaning = [&] {
        return me.skillOptionInstance.getSkillIdWithOption(OPTIONTYPE::SKILL_A);
    };
    cast(me, "a1");
    secondsIn(me);
    clock->advance(0.3);
    EXPECT_EQ(meaning(), "a2");
    clock->advance(0.1);
    EXPECT_EQ(meaning(), "a1");

    cast(me, "a1");
    secondsIn(me);
    knock(me, monster(), "b1");
    EXPECT_EQ(meaning(), "a1");
}

class SkillRuns : public Sparring {
protected:
    SkillRuns() {
        skills(R"(
slow like a1
    skillCDTime: 2
tail like a1
    otherSkillCD: slow, 5
head like a1
    nextPart: tail
    otherSkillCD: a1, 5
timed like a1
    name: spin
    time: 1
    move: 0.5, (-100, 0)
lunge like a1
    name: lunge
shape like a1
    armature: beast
unplayable like a1
    name: nothing
shapeless like a1
    armature: nothing
dear like a1
    skillConsume: energy, 60
finisher like a1
    skillConsume: combo, 10
)");
        listenTo(fight::SkillEnded);
    }
    std::size_t ends() { return heard[fight::SkillEnded].size(); }
};

TEST_F(SkillRuns, StrikeWhoeverIsInReachAndThrowHimBack) {
    Player& me = hero();
    Monster& victim = monster();
    cast(me, "a1");
    pass(0.4);
    EXPECT_LT(victim.attribute[Attr::hp], 10000);
    EXPECT_EQ(victim.state, "behit");
    EXPECT_EQ(victim.direction(), ELEMENTDIRE::RIGHT);
    EXPECT_NEAR(victim.x(), 920, 0.1);
    EXPECT_EQ(hud->combo, 1);
}

TEST_F(SkillRuns, HurtAsTheirLevelInTheBookSays) {
    rows(the<Tables>().TB_skill_lev_armature, "1\n    skillDataID: a1");
    rows(the<Tables>().TB_skill_lev, R"(
id  | skillDataID | player_lev | hurtRatio | fixed_hurt
101 | a1          | 1          | 1         | 0
102 | a1          | 1          | 4         | 0
103 | a1          | 1          | 4         | 2000
)");
    Player& me = hero();
    me.attribute.set(Attr::physicalAttack, 100);
    std::vector<double> hurts;
    for (const int level : {101, 102, 103}) {
        the<CacheSkillQuickSet>().setSkillQuickPositon({.normal = {level}});
        const Monster& victim = monster();
        cast(me, "a1");
        pass(0.2);
        hurts.push_back(10000 - victim.attribute[Attr::hp]);
        secondsIn(me);
        stage->removeEntity(victim.entityId);
    }
    EXPECT_GT(hurts[1], hurts[0] * 2);
    EXPECT_GT(hurts[2], 2000);
}

TEST_F(SkillRuns, EndOnceAfterTheirLastPartAndNotAtAllWhenInterrupted) {
    Player& me = hero();
    cast(me, "head");
    EXPECT_NEAR(secondsIn(me), 1, Steps);
    EXPECT_EQ(me.state, "hitstop");
    EXPECT_EQ(ends(), 1U);
    EXPECT_FALSE(me.skillCDInstance.isCD("a1"));
    EXPECT_NEAR(me.skillCDInstance.getCD("slow"), 5, Steps);

    cast(me, "timed");
    knock(me, monster(Grunt, {100, 100}), "a1");
    pass(2);
    me.skillActionInstance.skillEnd();
    EXPECT_EQ(ends(), 1U);
}

TEST_F(SkillRuns, AreHeardEvenAfterTheirEndButNotWhenInterrupted) {
    rows(the<Tables>().TB_sound,
         "1\n    path: thunder.ogg\n    delayTime: 0.7\n    probability: 100");
    rows(the<Tables>().TB_flyprop, "25007\n    hurt_number: 1");
    rows(the<Tables>().SkillsData,
         "fighter\n    hurl: roleAttr: (action: cut), puff: (startFrame: 1, action: loop, id: 7)");
    skills(R"(
far like a1
    soundId: 1
near like far
    nextPart: a1
thrown like far
    name: hurl
)");
    const HeardSounds& heard = HeardSounds::listen();
    Player& me = hero();
    for (const char* skill : {"far", "near"}) {
        cast(me, skill);
        pass(2);
    }
    EXPECT_EQ(heard.count("thunder"), 2);
    Monster& foe = monster(Grunt, {100, 100});
    cast(me, "far");
    knock(me, foe, "a1");
    pass(2);
    EXPECT_EQ(heard.count("thunder"), 2);

    cast(me, "thrown");
    pass(0.1);
    knock(me, foe, "a1");
    pass(2);
    EXPECT_EQ(heard.count("thunder"), 3) << "what he has thrown still falls";
}

TEST_F(SkillRuns, GoTheWayOfTheirRowOrOfTheirFramesAndEndEvenWithoutAMovement) {
    Player& me = hero();
    for (const auto& [skill, seconds, way] : {std::tuple{"timed", 1.0, 100},
                                              {"lunge", 0.5, 80},
                                              {"unplayable", 0.0, 0},
                                              {"shapeless", 0.0, 0}}) {
        const float from = me.x();
        ASSERT_TRUE(cast(me, skill));
        EXPECT_NEAR(secondsIn(me), seconds, Steps) << skill;
        EXPECT_NEAR(from - me.x(), way, 0.1) << skill;
        EXPECT_TRUE(me.display().isVisible());
    }
}

TEST_F(SkillRuns, InAnArmatureOfTheirOwnHideTheBodyUntilTheyEndOrAreInterrupted) {
    Player& me = hero();
    me.setDirection(1);
    cast(me, "shape");
    ASSERT_TRUE(me.skillArmature);
    EXPECT_FALSE(me.display().isVisible());
    EXPECT_EQ(me.skillArmature->scaleX(), -1);
    EXPECT_EQ(me.getArmatureRes(), "beast");
    EXPECT_EQ(me.getAction(), "cut");
    steps(6);
    EXPECT_EQ(buffCount(me, Haste), 1);
    EXPECT_NEAR(secondsIn(me), 0.6, Steps);
    EXPECT_EQ(me.getAction(), "hitstop");
    EXPECT_TRUE(me.display().isVisible() && !me.skillArmature);

    cast(me, "shape");
    knock(me, monster(), "a1");
    EXPECT_TRUE(me.display().isVisible() && !me.skillArmature);
    EXPECT_EQ(me.getAction(), "behit1");

    const auto isFigureInSight = [](const auto& child) {
        return child->isVisible() && dynamic_cast<engine::Armature*>(child.get()) != nullptr;
    };
    for (const char* next : {"shape", "shape", "a1"}) {
        me.stateEventInstance.turnToSkillWithData(the<Tables>().TB_skilldata.find(next));
        EXPECT_EQ(std::ranges::count_if(me.children(), isFigureInSight), 1) << next;
    }
}

TEST_F(SkillRuns, RestForTheirTimeButOnlyInAFight) {
    Player& me = hero();
    SkillCD& rests = me.skillCDInstance;
    me.attribute.set(Attr::cooldown, -0.5);
    cast(me, "slow");
    EXPECT_EQ(hud->cooldowns, (std::map<std::string, double>{{"slow", 1.5}}));
    pass(1);
    EXPECT_FALSE(cast(me, "slow"));
    rests.setCD("slow", false, 9);
    EXPECT_NEAR(rests.getCD("slow"), 0.5, Steps);
    EXPECT_EQ(hud->cooldowns["slow"], 9);

    stage->sceneType = SCENE_TYPE_TOWN;
    pass(1);
    EXPECT_TRUE(rests.isCD("slow"));
    stage->sceneType = SCENE_TYPE_ONE;
    rests.refreshSkill();
    steps(1);
    EXPECT_TRUE(cast(me, "slow"));
}

TEST_F(SkillRuns, CostEnergyOrHitsOfTheComboAndSayWhatIsLacking) {
    listenTo(fight::EnergyOf + std::string("player1"));
    Player& me = hero();
    EnergyEvent& energy = *me.energyEventInstance;
    energy.setEnergyValue(59 - energy.getCurrentEnergy());
    hud->combo = 9;
    EXPECT_FALSE(cast(me, "dear"));
    EXPECT_FALSE(cast(me, "finisher"));
    EXPECT_EQ(tips->notices, (std::vector<std::string>{"能量值不够", "连击数不够"}));
    EXPECT_EQ(hud->combo, 9);

    energy.setEnergyValue(1);
    EXPECT_TRUE(cast(me, "dear"));
    EXPECT_EQ(energy.getCurrentEnergy(), 0);
    EXPECT_EQ(heard[fight::EnergyOf + std::string("player1")].size(), 3U);
    secondsIn(me);
    hud->combo = 12;
    EXPECT_TRUE(cast(me, "finisher"));
    EXPECT_EQ(hud->combo, 2);
    EXPECT_TRUE(cast(monster(), "dear"));
}

using Energy = Sparring;

TEST_F(Energy, ComesBackEverySecondButToTheKnifeOnlyOutOfTheFight) {
    Player &knife = hero(ROLE_PROFESSION_KNIFE), &sword = player(getLocalEntityId());
    for (Player* one : {&knife, &sword}) {
        one->energyEventInstance->setEnergyValue(-1000);
        one->attribute.set(energyKeysOf(one->professionId)->recovery, 4);
        one->attribute.set(Attr::hpRecovery, 5.9);
        one->attribute.set(Attr::hp, 100);
    }
    pass(3.5);
    cast(knife, "a1");
    pass(5);
    EXPECT_EQ(sword.energyEventInstance->getCurrentEnergy(), 32);
    EXPECT_EQ(knife.energyEventInstance->getCurrentEnergy(), 0);
    pass(1.6);
    EXPECT_GT(knife.energyEventInstance->getCurrentEnergy(), 0);

    // Only the server changes the hit points of what it has made.
    EXPECT_EQ(sword.attribute[Attr::hp], 110);
    EXPECT_EQ(knife.attribute[Attr::hp], 100);

    knock(knife, sword, "a1");
    const double gathered = knife.energyEventInstance->getCurrentEnergy();
    pass(4);
    EXPECT_EQ(knife.energyEventInstance->getCurrentEnergy(), gathered);
}

TEST_F(Energy, LifeThatComesBackShowsNoNumberOverAHiddenHero) {
    Player& one = hero();
    one.attribute.set(Attr::hpRecovery, 5);
    const auto showsNumberSoon = [&] {
        for (int tenth = 0; tenth < 60; ++tenth) {
            pass(0.1);
            for (const auto& child : one.stage().getGround().children()) {
                const auto* number = dynamic_cast<const engine::DigitLabel*>(&*child);
                if (number != nullptr && number->isVisible()) return true;
            }
        }
        return false;
    };
    one.setAllVisible(false);
    EXPECT_FALSE(showsNumberSoon());
    one.setAllVisible(true);
    EXPECT_TRUE(showsNumberSoon());
}

TEST_F(Energy, IsCarriedToTheHerosNextFigureAndNotOverwrittenByTheOldOneLater) {
    EnergyEvent& old = *hero().energyEventInstance;
    old.setEnergyValue(30 - old.getCurrentEnergy());
    Player& next = hero();
    EXPECT_EQ(the<DTRole>().mMp, 30);

    next.energyEventInstance->setEnergyValue(-1000);
    the<DTRole>().mMp = 45;
    steps(2);
    next.reviseEnergy();
    EXPECT_EQ(next.energyEventInstance->getCurrentEnergy(), 45);

    next.energyEventInstance->setEnergyValue(5);
    stage->removeFromParent();
    EXPECT_EQ(the<DTRole>().mMp, 50);
    stage = scene->add(engine::make<TestStage>());
}

}  // namespace game

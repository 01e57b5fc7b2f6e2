#include "tests/world/role/Sparring.h"

namespace game {

class Reactions : public Sparring {
protected:
    Reactions() {
        skills(R"(
blow like a1
    beHitFellMove: 0.3, (50, 0)
    beHitFloatMove: 0.7, (0, 0, 100)
    beHitFlyMove: 1, (400, 0, 50)
    beHitFallMove: 1, (999, 0)
shove like a1
    beHitMove: 0.8, (80, 0)
endless like a1
    beHitMove: 7, (0, 0, 10)
fresh like blow
    appendTimeMoveSwitcher: 0, 0
hook like a1
    beHitFollow: 1000, (60, 10)
slack like a1
    beHitFollow: 0, (60, 10)
aimed like a1
    specialSkillType: reachInTime, 0.1
)");
    }
};

TEST_F(Reactions, AStaggerLastsUntilBothItsMovementAndItsWayHaveEnded) {
    Player& me = hero();
    for (const auto& [skill, seconds, way] :
         {std::tuple{"a1", 0.5, 20}, {"shove", 0.8, 80}, {"endless", 5.0, 0}}) {
        Monster& victim = monster();
        ASSERT_TRUE(knock(victim, me, skill));
        EXPECT_NEAR(secondsIn(victim), seconds, Steps) << skill;
        EXPECT_EQ(victim.state, "stand");
        EXPECT_NEAR(victim.x(), 940 + way, 0.1) << skill;
    }
}

TEST_F(Reactions, AFloatRisesHangsFallsAndGetsUpAgain) {
    Monster& victim = monster();
    knock(victim, hero(), "blow", BOX_ATTTYPE_FLOAT);
    std::vector<std::string> seen;
    float top = 0;
    passUntil([&] {
        if (seen.empty() || seen.back() != victim.getAction()) seen.push_back(victim.getAction());
        top = std::max(top, victim.getZPoint());
        return victim.state == "stand";
    });
    EXPECT_EQ(seen, (std::vector<std::string>{"behitup", "behithang", "behitdown", "bounce", "lay",
                                              "climbup", "stand"}));
    EXPECT_NEAR(top, 100.5, 10);
    EXPECT_EQ(victim.getZPoint(), 0);
}

TEST_F(Reactions, WhoeverIsKilledInTheAirFallsInHisOwnColour) {
    Player& me = hero();
    Monster& victim = monster();
    knock(victim, me, "blow", BOX_ATTTYPE_FLOAT);
    passUntil([&] { return victim.getZPoint() > 50; });
    me.skillData = {.skill = the<Tables>().TB_skilldata.find("blow")};
    victim.skillValidInstance.beHit(me, BOX_ATTTYPE_NORMAL, 0);
    ASSERT_EQ(victim.display().color(), colors::Red);
    victim.updateInfoInstance.updateHp(0);
    EXPECT_TRUE(victim.isDead());
    EXPECT_EQ(victim.display().color(), colors::White);
    // This figure dies quickly, and is taken away before he lies.
    const engine::Weak<Monster> body(&victim);
    float height = victim.getZPoint();
    passUntil([&] {
        if (body) height = body->getZPoint();
        return !body;
    });
    EXPECT_LT(height, 30);
}

TEST_F(Reactions, AFallGoesTheWayOfItsOwnFrames) {
    Monster& victim = monster();
    knock(victim, hero(), "blow", BOX_ATTTYPE_FALL);
    EXPECT_NEAR(secondsIn(victim), 0.5, Steps);
    EXPECT_EQ(victim.state, "lay");
    EXPECT_NEAR(victim.x(), 990, 0.1);
}

TEST_F(Reactions, AHitOnOneWhoFliesKeepsHimFlyingAndAddsWhatWasLeft) {
    Player& me = hero();
    Monster& victim = monster();
    knock(victim, me, "blow", BOX_ATTTYPE_FLY);
    pass(0.75);
    ASSERT_TRUE(knock(victim, me, "blow"));
    EXPECT_EQ(victim.state, "behitfly");
    EXPECT_NEAR(secondsIn(victim), 0.2 + 0.3, Steps);
    EXPECT_NEAR(victim.x(), 1340, 0.1);

    // Unless the skill's row says otherwise of its first hit.
    Monster& other = monster();
    knock(other, me, "blow", BOX_ATTTYPE_FLY);
    pass(0.5);
    const float reached = other.x();
    knock(other, me, "fresh");
    EXPECT_NEAR(secondsIn(other), 0.2, Steps);
    EXPECT_EQ(other.x(), reached);
}

TEST_F(Reactions, AreWhatTheArmatureAndTheRowAllow) {
    monsters("5 like 1\n    isBeHitMove: 0");
    Player& me = hero();
    Monster &stiff = monster(Stiff), &post = monster(Post), &rock = monster(5), &grunt = monster();
    EXPECT_TRUE(knock(stiff, me, "blow", BOX_ATTTYPE_FLY));
    EXPECT_EQ(stiff.state, "behit");
    EXPECT_FALSE(knock(post, me, "blow"));
    EXPECT_EQ(post.state, "stand");
    EXPECT_TRUE(knock(rock, me, "shove"));
    EXPECT_FALSE(knock(grunt, me, "a1", BOX_ATTTYPE_FLY));
    EXPECT_EQ(grunt.state, "stand");
    pass(1);
    EXPECT_NEAR(stiff.x(), 960, 0.1);
    EXPECT_EQ(rock.x(), 940);
}

TEST_F(Reactions, NeverCarryTheVictimOutOfThePicture) {
    stage->seen = {0, 0, 1136, 640};
    Monster& victim = monster();
    knock(victim, hero(), "blow", BOX_ATTTYPE_FLY);
    EXPECT_NEAR(secondsIn(victim), 1, Steps);
    EXPECT_NEAR(victim.x(), 1136, 0.1);
}

TEST_F(Reactions, APullBringsTheVictimBeforeTheAttackerFromEitherSide) {
    Player& me = hero();
    for (const engine::Point from : {engine::Point{700, 150}, {1300, 260}}) {
        Monster& victim = monster(Grunt, from);
        victim.showChangeInstance.updateDirectionWithHitEntity(me);
        knock(victim, me, "hook");
        secondsIn(victim);
        EXPECT_NEAR(victim.x(), 940, 0.1);
        EXPECT_NEAR(victim.y(), from.y < 200 ? 210 : 190, 0.1);
    }
    Monster& unmoved = monster();
    knock(unmoved, me, "slack");
    EXPECT_NEAR(secondsIn(unmoved), 0.5, Steps);
    EXPECT_EQ(unmoved.position(), (engine::Point{940, 200}));
}

TEST_F(Reactions, ABossWhoHasLostTooMuchWithinTenSecondsIsThrownClear) {
    Player& me = hero();
    Monster& boss = monster(Boss);
    EXPECT_FALSE(boss.isTriggerProtectByHurt(2000));
    clock->advance(12);
    EXPECT_FALSE(boss.isTriggerProtectByHurt(1500));
    EXPECT_FALSE(boss.isTriggerProtectByHurt(1500));
    EXPECT_TRUE(boss.isTriggerProtectByHurt(1));
    knock(boss, me, "a1");
    EXPECT_EQ(boss.state, "behitfly");
    EXPECT_FALSE(boss.behitProtectInstance.isTriggerProtect());
    EXPECT_NEAR(secondsIn(boss), 0.4, Steps);
    EXPECT_NEAR(boss.x(), 940 + 650, 0.1);

    EXPECT_FALSE(monster().isTriggerProtectByHurt(9000));
    EXPECT_TRUE(me.isTriggerProtectByHurt(9000));
}

TEST_F(Reactions, TheTwentyFirstFloatThrowsABossClear) {
    Player& me = hero();
    Monster& boss = monster(Boss);
    for (int floats = 1; floats <= 21; ++floats) {
        knock(boss, me, "blow", BOX_ATTTYPE_FLOAT);
        EXPECT_EQ(boss.state, floats <= 20 ? "behitfloat" : "behitfly");
    }
    EXPECT_NEAR(secondsIn(boss), 0.4, Steps);
    ASSERT_TRUE(passUntil([&] { return boss.state == "stand"; }));
    knock(boss, me, "blow", BOX_ATTTYPE_FLOAT);
    EXPECT_EQ(boss.state, "behitfloat");
}

TEST_F(Reactions, APlayerWhomHitsKeepInTheAirIsThrownClearAndAMonsterStaysThere) {
    Player& me = hero();
    Monster& foe = monster();
    const auto stateAfterJuggling = [&](Actor& victim, Actor& juggler) {
        knock(victim, juggler, "blow", BOX_ATTTYPE_FLOAT);
        for (int hit = 1; hit <= 11; ++hit) {
            pass(0.2);
            knock(victim, juggler, "a1");
        }
        return victim.state;
    };
    EXPECT_EQ(stateAfterJuggling(foe, me), "behitfloat");
    EXPECT_EQ(stateAfterJuggling(me, foe), "behitfly");
}

TEST_F(Reactions, ABossIsNotProtectedFromTheSkillThatIsAimedAtHim) {
    Player& me = hero();
    Monster &boss = monster(Boss, {500, 200}), &other = monster(Boss, {100, 100});
    me.skillActionSpecialInstance.enterToSkill("aimed", {&boss});
    EXPECT_FALSE(boss.isTriggerProtectByHurt(5000));
    EXPECT_TRUE(other.isTriggerProtectByHurt(5000));
    secondsIn(me);
    me.skillActionSpecialInstance.enterToSkill("a1", {&boss});
    EXPECT_TRUE(boss.behitProtectInstance.isTriggerProtect());
}

}  // namespace game

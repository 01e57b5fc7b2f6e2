/*
 * Checks how roles move from one state to the next: how they begin, what is refused, what a skill
 * sets and its end takes back, and how death comes about. The tests cast skills or deal hits
 * without boxes, let the clock run for steps or seconds, and then read the role, the stage and the
 * hud. Extra rows have to be read before the roles that use them are made. The moments checked
 * follow from the figures' frame counts, at 40 frames a second.
 */
#include "tests/support/HeardSounds.h"
#include "tests/world/role/Sparring.h"

namespace game {

using RoleStates = Sparring;

TEST_F(RoleStates, BeginAsleepOrWithTheHerosEntranceOrStanding) {
    EXPECT_EQ(monster(Post).state, "fun");
    EXPECT_EQ(monster().state, "stand");
    // The stiff figure has behit1 and behit3 but no behit2, and the gap ends the count at 1.
    EXPECT_EQ(monster(Stiff).beHitCount, 1);
    // Made without hero(), which would turn him to stand at once and so skip the entrance of 10
    // frames, or 0.25 seconds.
    Player& me = put(Player::create(*stage, playerRecord(1)));
    EXPECT_EQ(me.state, "show");
    EXPECT_NEAR(secondsIn(me), 0.25, Steps);
    EXPECT_EQ(me.state, "stand");

    stage->sceneType = SCENE_TYPE_TOWN;
    EXPECT_EQ(put(Player::create(*stage, playerRecord(1))).state, "stand");
}

TEST_F(RoleStates, AreRefusedWithoutAnyChange) {
    Player& me = hero();
    StateEvent& states = me.stateEventInstance;
    for (const char* state : {"skill", "behitfall", "behitrecline", "bounce", "lay"}) {
        EXPECT_FALSE(states.turnTo(state)) << state;
        EXPECT_EQ(me.state, "stand");
    }
    ASSERT_TRUE(cast(me, "a1"));
    // Even with the second argument set, standing does not break off a running skill.
    EXPECT_FALSE(states.turnTo("stand", true));
    EXPECT_EQ(me.skillId, "a1");
    EXPECT_THROW(states.turnToSkillWithData(nullptr), engine::Error);
}

TEST_F(RoleStates, FollowTheSkillThatBeginsAndForgetTheOneThatIsLeft) {
    skills(R"(
whirl like a1
    name: lunge
    stick: 1
    skillCDTime: 3
    damageCD: 0.2
    perDamageCount: 4
    weight: 700
)");
    Player& me = hero();
    ASSERT_TRUE(cast(me, "whirl"));
    EXPECT_TRUE(me.randomMove);
    EXPECT_FALSE(me.randomDirection);
    EXPECT_EQ(me.skillWeight, 700);
    EXPECT_EQ(me.isHitBack, false);
    EXPECT_EQ(me.hitRecordInstance.limits().perHitCount, 4);
    EXPECT_EQ(me.skillCDInstance.getCD("whirl"), 3);
    EXPECT_TRUE(me.damageCDInstance);
    // The lunge adds buff 1 in its frame 2, so three steps are enough to see it.
    steps(3);
    EXPECT_EQ(buffCount(me, Haste), 1);

    // The skill's fields go first, or all these would be set from them once more.
    hud->press(OPTIONTYPE::SKILL_A);
    // Emptied after the cast, so that an entry found later could only come from leaving the skill.
    hud->cooldowns.clear();
    ASSERT_TRUE(knock(me, monster(), "a1"));
    EXPECT_EQ(me.skillId, "");
    EXPECT_FALSE(me.randomMove);
    EXPECT_EQ(me.stateWeight, 100);
    EXPECT_EQ(me.isHitBack, std::nullopt);
    EXPECT_EQ(me.hitRecordInstance.limits().perHitCount, 0);
    EXPECT_TRUE(hud->cooldowns.empty());
    EXPECT_FALSE(me.damageCDInstance);
    EXPECT_FALSE(hud->pressed);
    // The buff has a duration of 60 and only a few steps have passed, so it is gone because the
    // skill was left, not because it ran out.
    EXPECT_EQ(buffCount(me, Haste), 0);
}

TEST_F(RoleStates, OfTheHeroAreHeardAsLongAsTheyLast) {
    rows(the<Tables>().TB_sound, "1\n    path: cry.ogg\n    loop: 1\n    probability: 100");
    rows(the<Tables>().TB_createRole, "2\n    armature: fighter\n    sound: 1");
    const HeardSounds& heard = HeardSounds::listen();
    Player& me = hero();
    // The hit begins a state whose sound loops, and secondsIn then waits for just that state to
    // end. With a probability of 100 the sound leaves nothing to chance.
    knock(me, monster(), "a1");
    EXPECT_EQ(heard.looping.size(), 1U);
    secondsIn(me);
    EXPECT_TRUE(heard.looping.empty());
}

TEST_F(RoleStates, LetASkillCutInByWeightOrAfterTheBlowByName) {
    skills(R"(
running like a1
    supportHitback: named
named like a1
heavy like a1
    isAddWeight: 1
jealous like a1
    ishitstop: 1
)");
    Player& me = hero();
    const auto mayStart = [&](const char* skillId) {
        return me.stateEventInstance.isTurnToSkillValid(skillId) != nullptr;
    };
    EXPECT_FALSE(mayStart("unknown"));
    ASSERT_TRUE(cast(me, "running"));
    EXPECT_FALSE(mayStart("named"));
    EXPECT_TRUE(mayStart("heavy"));
    // The cut says "hitback" in frame 10. From then on the skill named in supportHitback may
    // follow, while a1, which is not named, is still refused.
    steps(11);
    EXPECT_TRUE(mayStart("named"));
    EXPECT_FALSE(mayStart("a1"));

    secondsIn(me);
    // At 100 he stands 900 away from the hero, far beyond the reach of 100 that a cut has, so
    // neither disturbs the other's skill.
    Monster& other = monster(Grunt, {100, 100});
    ASSERT_TRUE(cast(me, "jealous") && cast(other, "jealous"));
    EXPECT_FALSE(cast(other, "heavy"));
    EXPECT_FALSE(mayStart("heavy"));
}

TEST_F(RoleStates, RefuseSkillsToTheStunnedAndSilencedButNothingInThePreview) {
    skills("dear like a1\n    skillConsume: combo, 50\n    skillCDTime: 9");
    for (const int buff : {Stun, Silence}) {
        Monster& victim = monster();
        victim.buffInfoInstance.addBuff({buff});
        EXPECT_FALSE(cast(victim, "a1"));
    }
    stage->sceneType = SCENE_TYPE_TOWN;
    stage->preview = true;
    hud->combo = 60;
    Player& model = hero();
    EXPECT_TRUE(cast(model, "dear"));
    // Two casts at 50 each would need a combo of 100, and the second falls within the 9 seconds of
    // cooldown. In the preview both succeed, and neither combo nor cooldowns change.
    EXPECT_TRUE(cast(model, "dear"));
    EXPECT_FALSE(cast(model, "unknown"));
    EXPECT_EQ(hud->combo, 60);
    EXPECT_TRUE(hud->cooldowns.empty());
}

TEST_F(RoleStates, EndInDeathForThoseWithoutHitPoints) {
    skills("fell like a1\n    beHitFellMove: 0.1, (10, 0)");
    Player& me = hero();
    Monster &staggering = monster(), &felled = monster();
    // The ids are copied because the monsters leave the stage during the test, after which only a
    // lookup by id may be used.
    const std::string staggeringId = staggering.entityId, felledId = felled.entityId;
    knock(staggering, me, "a1");
    knock(felled, me, "fell", BOX_ATTTYPE_FELL);
    knock(me, felled, "fell", BOX_ATTTYPE_FELL);
    // Set on the attribute directly, while the three are still staggering or falling. Death then
    // has to be noticed when those states end: the staggering one dies after his stagger, the hero
    // after climbing up.
    for (Entity* one : stage->getEntities()) one->attribute.set(Attr::hp, 0);

    secondsIn(staggering);
    EXPECT_EQ(staggering.state, "die");
    ASSERT_TRUE(passUntil([&] { return me.state == "climbup"; }));
    EXPECT_EQ(stage->getEntity(felledId), nullptr);
    pass(2);
    EXPECT_EQ(stage->getEntity(staggeringId), nullptr);
    EXPECT_EQ(me.state, "die");
    EXPECT_TRUE(me.isOnStage());

    const int movements = me.hitRecordInstance.actionCount();
    // Changing the AI of a dead hero must not start another movement, which the action count would
    // show.
    me.setAiValid(false);
    EXPECT_EQ(me.hitRecordInstance.actionCount(), movements) << "he does not fall a second time";
}

TEST_F(RoleStates, FadeWithNameAndBarBeforeTheDeadAreGone) {
    Monster& dying = monster();
    const std::string id = dying.entityId;
    dying.updateInfoInstance.updateHp(0);
    EXPECT_EQ(dying.opacity(), 255);
    int seen = 255;
    while (stage->getEntity(id) != nullptr) {
        // Read before each step, because the body may be gone after it. The value left at the end
        // is the last one seen, and without cascading it counts as 255, since name and bar would
        // not fade along.
        seen = dying.isCascading() ? dying.opacity() : 255;
        steps(1);
    }
    EXPECT_LT(seen, 60);
}

TEST_F(RoleStates, KeepTheBodyHiddenWhileAnEffectDiesInItsPlace) {
    monsters("5 like 1\n    dieEffect: puff, once");
    for (const int kind : {5, Grunt}) {
        Monster& dying = monster(kind);
        const std::string id = dying.entityId;
        std::vector<std::string> ended;
        dying.addAnimationCompleteHook(
            [&](const std::string& movement) { ended.push_back(movement); });
        dying.isPlayDieAction = false;
        dying.updateInfoInstance.updateHp(0);
        EXPECT_FALSE(dying.display().isVisible());
        // The effect "puff, once" has 8 frames, so the ninth step finds the body gone. Without an
        // effect one step is enough. In both cases the completion hook is called exactly once,
        // although no dying movement is played.
        steps(kind == Grunt ? 1 : 9);
        EXPECT_EQ(stage->getEntity(id), nullptr);
        EXPECT_EQ(ended.size(), 1U);
    }
}

TEST_F(RoleStates, GiveABodyThatHurtsItsOwnRowBackAfterASkill) {
    rows(the<Tables>().TB_flyprop, "7\n    damageCD: 0.5\n    weight: 600");
    monsters("5 like 1\n    flyPropId: 7");
    Monster& thorn = monster(5);
    EXPECT_EQ(thorn.skillWeight, 600);
    cast(thorn, "a1");
    // The plain cut brings a weight of 500 in place of the row's 600. When the skill ends, the
    // row's weight and its damage cooldown have to be back.
    EXPECT_EQ(thorn.skillWeight, 500);
    secondsIn(thorn);
    EXPECT_EQ(thorn.skillWeight, 600);
    EXPECT_TRUE(thorn.skillData.flyprop && thorn.damageCDInstance);
    thorn.updateInfoInstance.updateHp(0);
    EXPECT_FALSE(thorn.damageCDInstance);
}

}  // namespace game

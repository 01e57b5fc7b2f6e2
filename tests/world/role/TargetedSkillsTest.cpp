/*
 * Checks skills that are aimed at somebody: dashes towards the target, markers on it, warnings,
 * and follow-ups chosen by who stands ahead. Most rows derive from a spin of one second, and the
 * tests compare positions, markers or the running skill before and after such a part ends. Several
 * roles often act side by side, so that anything wrongly shared between them would show.
 */
#include "src/tables/Marks.h"
#include "tests/world/role/Sparring.h"

namespace game {

class TargetedSkills : public Sparring {
protected:
    // The rows are read here, before a test makes its roles. A row written "like" another takes
    // over its fields, so markedTwice has the marker of marked and adds a next part.
    TargetedSkills() {
        skills(R"(
base
    name: spin
    time: 1
inTime like base
    specialSkillType: reachInTime, 0.5
    move: 0.1, (-30, 0)
atSpeed like base
    specialSkillType: reachAtSpeed, 1000
atNoSpeed like base
    specialSkillType: reachAtSpeed, 0
leap like base
    specialSkillType: keptWay
crouch like base
    specialSkillType: keepInTime, 0.2
    nextPart: leap
marked like base
    tipsType: puff, loop, (2, 3)
markedTwice like marked
    nextPart: marked
flashed like base
    tipsType: puff, once
great like base
    name: great_fighter
near like base
far like base
b1 like crouch
choosing like base
    skillType: 2
    specialSkillType: kind: choose, choices: ((kind: enemyInArea, area: (100, 0, 200, 100), yes: 2, no: 3),
        (kind: skill, skill: near), (kind: skill, skill: far))
circling like choosing
    specialSkillType: kind: choose, choices: ((kind: enemyInArea, area: (0, 0, 0, 0), yes: 1, no: 1))
10030001 like base
    time: 5
)");
    }

    static bool aim(Actor& caster, const std::string& skillId, Entity& target) {
        return caster.skillActionSpecialInstance.enterToSkill(skillId, {&target});
    }
};

TEST_F(TargetedSkills, DashToTheFirstTargetInTheirTimeOrAtTheirSpeed) {
    Player& me = hero();
    Monster &timed = monster(Grunt, {600, 300}), &fast = monster(Grunt, {1200, 100}),
            &still = monster(Grunt, {1200, 100}), &aimless = monster(Grunt, {300, 100});
    aim(timed, "inTime", me);
    aim(fast, "atSpeed", me);
    aim(still, "atNoSpeed", me);
    aimless.skillActionSpecialInstance.enterToSkill("inTime");
    pass(0.25);
    // Halfway through the 0.5 seconds he has covered 200 of the 400 to the hero. The tolerance of
    // 25 allows for one step of 0.025 seconds, which is worth 20.
    EXPECT_NEAR(timed.x(), 800, 25);
    // The way is 200 across and 100 up, about 224 in all, which at a speed of 1000 takes less than
    // the 0.25 seconds passed.
    EXPECT_EQ(fast.position(), me.position());
    pass(0.3);
    EXPECT_EQ(timed.position(), me.position());
    EXPECT_EQ(still.position(), (engine::Point{1200, 100}));
    // Without a target the row's plain move applies, 30 to the left from 300.
    EXPECT_EQ(aimless.x(), 270);

    secondsIn(timed);
    aim(timed, "inTime", aimless);
    pass(0.55);
    EXPECT_EQ(timed.position(), aimless.position()) << "where his new target is";
}

TEST_F(TargetedSkills, KeepADashForALaterPartEachRoleItsOwn) {
    Player& me = hero();
    Monster &one = monster(Grunt, {600, 200}), &other = monster(Grunt, {200, 200});
    aim(one, "crouch", me);
    aim(other, "crouch", me);
    // The hero moves away after both have crouched. They still land at 1000, so the goal is the
    // one kept during the crouch, not his place when the leap begins.
    me.setX(1500);
    pass(0.9);
    EXPECT_EQ(one.x(), 600);
    pass(0.5);
    EXPECT_EQ(one.x(), 1000);
    EXPECT_EQ(other.x(), 1000);
}

TEST_F(TargetedSkills, MarkTheirTargetAndLeaveNoMarkerBehind) {
    Player& me = hero();
    Monster &first = monster(), &hit = monster(), &twice = monster(), &gone = monster(),
            &brief = monster();
    aim(first, "marked", me);
    ASSERT_EQ(onGround("puff").size(), 1U);
    EXPECT_EQ(onGround("puff")[0]->position(), me.position());
    EXPECT_EQ(onGround("puff")[0]->scaleY(), 3);
    EXPECT_FALSE(aim(first, "marked", me));
    aim(brief, "flashed", me);
    pass(0.5);
    aim(hit, "marked", me);
    aim(gone, "marked", me);
    aim(twice, "markedTwice", me);
    // This is 1.1 seconds after the first two casts. The first marker ended with its skill and the
    // flashed one after its 8 frames, which leaves those of hit, gone and twice.
    pass(0.6);
    EXPECT_EQ(onGround("puff").size(), 3U);

    knock(hit, me, "a1");
    stage->removeEntity(gone.entityId);
    pass(0.6);
    // Only twice still has a marker, that of its second part, which began 1.5 seconds into the
    // test and ends at 2.5.
    EXPECT_EQ(onGround("puff").size(), 1U);
    pass(1);
    EXPECT_TRUE(onGround("puff").empty());
}

TEST_F(TargetedSkills, WarnNoLongerOfABlowThatHasBeenStopped) {
    rows(the<Tables>().SkillsData,
         "fighter\n    great_fighter: roleAttr: (action: spin), 13030501: "
         "(startFrame: 1, action: round, isEffect: 1)");
    const auto marks = [this] {
        return std::ranges::count(stage->getElements(), Marks::Danger,
                                  [](const Element* one) { return one->getArmatureRes(); });
    };
    Monster& brute = monster();
    cast(brute, "great");
    pass(0.2);
    EXPECT_EQ(marks(), 1);
    knock(brute, hero(), "a1");
    EXPECT_EQ(marks(), 0);
}

TEST_F(TargetedSkills, LeaveNeitherTargetNorDashToThoseThatArePressedLater) {
    Player& me = hero();
    aim(me, "crouch", monster(Grunt, {1200, 200}));
    pass(2.5);
    EXPECT_EQ(me.x(), 1200);
    me.setX(1000);
    me.setDirection(-1);
    hud->press(OPTIONTYPE::SKILL_B);
    // The press gives no target. Had the earlier one been kept, the leap would turn him round and
    // draw him to 1200 again.
    me.skillOptionInstance.turnToSkillWithOptionList();
    ASSERT_TRUE(passUntil([&] { return me.skillId == "leap"; }));
    pass(0.5);
    EXPECT_FALSE(me.isReverseDirection());
    EXPECT_EQ(me.x(), 1000);
}

TEST_F(TargetedSkills, ChooseTheirFollowUpByWhoStandsAhead) {
    monsters("5 like 1\n    CBtnValid: 1");
    Player& me = hero();
    const auto after = [&](const char* skillId) {
        // Starts the row directly, even while the follow-up of the previous call is running. A
        // part lasts one second, so after 1.1 the skill id is that of the follow-up.
        me.stateEventInstance.turnToSkillWithData(the<Tables>().TB_skilldata.find(skillId));
        pass(1.1);
        return me.skillId;
    };
    // Choices count from one: yes leads to near, no to far. Facing left he has only this grunt
    // ahead, who does not count, and the answer is far. Turned right he meets the monster with
    // CBtnValid, and it is near.
    monster(Grunt, {900, 200});
    monster(5, {1100, 200});
    EXPECT_EQ(after("choosing"), "far");
    me.setDirection(1);
    EXPECT_EQ(after("choosing"), "near");
    // Both answers point back to the same choice, so no skill is ever reached, and the search has
    // to end without a follow-up.
    EXPECT_EQ(after("circling"), "");
}

TEST_F(TargetedSkills, LetAnotherKnifeChaseOnlyAsLongAsHisSkillLasts) {
    Player &me = hero(ROLE_PROFESSION_KNIFE), &rival = player(2, ROLE_PROFESSION_KNIFE);
    Monster& prey = monster(Grunt, {100, 200});
    aim(me, "10030001", prey);
    aim(rival, "10030001", prey);
    pass(1);
    EXPECT_EQ(me.x(), 1000);
    EXPECT_LT(rival.x(), 950);
    EXPECT_EQ(rival.state, "skill");

    knock(rival, prey, "a1");
    // The knock itself moves him for 0.1 seconds, so his place is noted after that. The skill
    // would have run for 5 seconds, and a chase that outlived it would still move him in the 2
    // that follow.
    pass(0.2);
    const float lies = rival.x();
    pass(2);
    EXPECT_EQ(rival.x(), lies);
}

}  // namespace game

/*
 * Checks the ultimates, which stop the world, hold back the damage of their blow and hand it out
 * later. The tests cast one, let the clock run to a moment between the blow, the pause and the
 * end, and look at the minds' hold, the foreground, the frozen roles and the lost hit points.
 * Whatever ends an ultimate, the world has to go on. The held damage has to arrive once, unless
 * the whole scene ends.
 */
#include "tests/world/role/Sparring.h"

namespace game {

/// Both kinds strike in frame 5 and say "pause" in frame 15; the second says "no1" in frame 25.
class Ultimates : public Sparring {
protected:
    Ultimates() {
        skills(R"(
1006001 like a1
    name: first
    other: ((0.2, (0, 0, 80)), (0.2, 90)), ((0.2, (30, 0, 80)), (0.2, 90)), ((2, (0, 0, 200)), (0.2, 90))
1006011 like a1
    name: second
2006011 like a1
    name: endless
)");
    }

    // Both signs are needed: somebody else holds on to the minds, and the foreground is hidden.
    // The negation alone would therefore accept a world that is only half released, which is why
    // expectTheWorldGoesOn checks each sign by itself.
    bool isWorldStopped() const { return minds->isHeld() && !stage->isForegroundShown; }
    void expectTheWorldGoesOn() const {
        EXPECT_FALSE(minds->isHeld());
        EXPECT_TRUE(stage->isForegroundShown);
        EXPECT_TRUE(onGround("13030076").empty() && onGround("13030077").empty());
        for (const Entity* one : stage->getEntities()) EXPECT_LT(one->zOrder(), 20000);
    }
    // Counts from the 10000 hit points of the test monsters, so it holds only for victims made
    // from those rows.
    static double lost(const Entity& victim) { return 10000 - victim.attribute[Attr::hp]; }
};

TEST_F(Ultimates, FreezeTheWorldThrowTheirVictimsAndHurtAtTheEnd) {
    Player& me = hero();
    Monster &victim = monster(), &stiff = monster(Stiff), &onlooker = monster(Grunt, {100, 100});
    cast(me, "1006001");
    // The pause in frame 15 comes after 0.375 seconds, so the world has just stopped. Victim and
    // stiff stood within the cut's reach, the onlooker 900 away did not, yet he is frozen too.
    pass(0.45);
    ASSERT_TRUE(isWorldStopped());
    EXPECT_TRUE(me.isFrozen() && onlooker.isFrozen());
    ASSERT_EQ(onGround("13030076").size(), 1U);
    EXPECT_EQ(onGround("13030076")[0]->position(), (engine::Point{2000, 320}));
    EXPECT_EQ(victim.zOrder(), 21100);

    pass(1.2);
    // The row has three throws that turn by 90 each, 270 in all. The victim hangs in the air by
    // now and still has lost nothing.
    EXPECT_NEAR(victim.display().rotation(), 270, 0.1);
    EXPECT_GT(victim.getZPoint(), 100);
    EXPECT_EQ(lost(victim), 0);

    // The last throw would rise for 2 seconds, but the world goes on before that is over, so the
    // victim is let go in mid-air and has to fall.
    ASSERT_TRUE(passUntil([&] { return !isWorldStopped(); }, 0.5));
    expectTheWorldGoesOn();
    EXPECT_FALSE(me.isFrozen() || onlooker.isFrozen());
    EXPECT_EQ(victim.state, "behitfloat");
    const double hurt = lost(victim);
    EXPECT_GT(hurt, 0);
    EXPECT_GT(lost(stiff), 0);

    pass(4);
    for (const Entity* one : stage->getEntities()) {
        EXPECT_EQ(one->state, "stand");
        EXPECT_EQ(one->getZPoint(), 0);
        EXPECT_EQ(one->display().rotation(), 0);
        EXPECT_EQ(one->display().anchor(), one->defaultAnchorPoint());
    }

    // Neither this one's end nor the next ultimate hands the hit out once more.
    victim.setX(100);
    // The first victim has been moved out of reach, so this newcomer takes the blow of the second
    // ultimate. Any further loss of the first would be old damage dealt again.
    monster();
    cast(me, "1006001");
    pass(4);
    EXPECT_EQ(lost(victim), hurt);
}

TEST_F(Ultimates, OfTheSecondKindLetTheCasterGoOnAndOutlastHisSkill) {
    for (const int casterId : {1, 2}) {
        Player& caster = player(casterId);
        Monster& victim = monster();
        cast(caster, "1006011");
        pass(0.45);
        EXPECT_TRUE(isWorldStopped() && victim.isFrozen() && !caster.isFrozen());
        // The movement of 40 frames is over after one second, so at 1.35 the caster stands again
        // while the world is still stopped.
        pass(0.9);
        EXPECT_EQ(caster.state, "stand");
        EXPECT_TRUE(isWorldStopped());
        EXPECT_EQ(lost(victim), 0);
        cast(caster, "a1");
        pass(0.2);
        EXPECT_TRUE(isWorldStopped());
        // The plain cut, begun at 1.35 seconds, has struck by 1.55. The ultimate's own damage
        // comes only when the world goes on, hence the greater loss at 1.75.
        const double hurt = lost(victim);
        EXPECT_GT(hurt, 0) << "the next plain blow does so at once";
        pass(0.2);
        expectTheWorldGoesOn();
        EXPECT_GT(lost(victim), hurt);
    }
}

TEST_F(Ultimates, ThatHitNobodyDoNotKeepTheWorldWaiting) {
    Player& me = hero();
    cast(me, "1006001");
    // The wait of 1.5 seconds outlasts the whole movement of one second, so without a victim the
    // first kind never stops the world at all.
    EXPECT_FALSE(passUntil([&] { return isWorldStopped(); }, 1.5));
    cast(me, "1006011");
    pass(0.5);
    EXPECT_TRUE(isWorldStopped());
    // The second kind does stop it in frame 15, at 0.375 seconds, but "no1" in frame 25, at 0.625,
    // finds no victim and lets go.
    pass(0.2);
    expectTheWorldGoesOn();
}

TEST_F(Ultimates, ThawTheWorldAndLoseNoHitHoweverTheyAreCutShort) {
    const auto goOnTo = [](const char* skill) {
        return [skill](Player& me, Monster&) {
            me.stateEventInstance.turnToSkillWithData(the<Tables>().TB_skilldata.find(skill));
        };
    };
    // The times pick the phase that is cut short: 0.25 lies after the blow but before the pause,
    // 0.5 between the pause and "no1", 0.8 and 1 after the throwing has begun.
    const struct {
        const char* skill;
        double after;
        std::function<void(Player&, Monster&)> cut;
    } cases[] = {
        {"1006001", 0.25, [](Player& me, Monster& foe) { knock(me, foe, "a1"); }},
        {"1006001", 0.25, goOnTo("a1")},
        {"1006001", 0.25, goOnTo("1006011")},
        {"1006011", 0.5, [](Player& me, Monster& foe) { knock(me, foe, "a1"); }},
        {"1006001", 1, [](Player& me, Monster&) { me.updateInfoInstance.updateHp(0); }},
        {"1006011", 0.8, [this](Player& me, Monster&) { stage->removeEntity(me.entityId); }},
    };
    for (const auto& [skill, after, cut] : cases) {
        Player& me = hero();
        Monster& victim = monster();
        cast(me, skill);
        pass(after);
        EXPECT_EQ(lost(victim), 0);
        cut(me, victim);
        // Checked without letting any time pass: the cut itself must release the world and deal
        // the held damage.
        expectTheWorldGoesOn();
        EXPECT_GT(lost(victim), 0) << skill << " after " << after;
        EXPECT_TRUE(passUntil([&] { return victim.state == "stand"; }));
        stage->removeEntity(victim.entityId);
    }
}

TEST_F(Ultimates, WithoutTheirArmatureStillHurt) {
    rows(the<Tables>().TB_armature,
         "fighter\n    armature: fighter\n    armatureFile: sparring.export");
    Player& me = hero();
    for (const char* skill : {"1006001", "1006011"}) {
        Monster& victim = monster();
        cast(me, skill);
        // Longer than the movement of one second, so by now each ultimate has ended without its
        // throwing figure.
        pass(1.2);
        expectTheWorldGoesOn();
        EXPECT_GT(lost(victim), 0);
    }
}

TEST_F(Ultimates, DoNotRaiseAVictimWhoHasDiedMeanwhile) {
    Player &me = hero(), &rival = player(2);
    // One assignment serves both sides: the rival joins the monsters' team, and that team becomes
    // the hero's enemy. A player is used because a dead one stays on the stage, so he can still be
    // looked at afterwards.
    me.enemyTeams.add(rival.team = ENTITYTEAM::MONSTER);
    rival.setX(940);
    cast(me, "1006001");
    // Waits until the throw has visibly turned him, so that he dies in the middle of it and
    // rotation, anchor and colour really need to be restored.
    ASSERT_TRUE(passUntil([&] { return rival.display().rotation() > 45; }));
    rival.updateInfoInstance.updateHp(0);
    EXPECT_FALSE(passUntil([&] { return !rival.isDead(); }, 3));
    expectTheWorldGoesOn();
    EXPECT_EQ(rival.display().rotation(), 0);
    EXPECT_EQ(rival.display().anchor(), rival.defaultAnchorPoint());
    EXPECT_EQ(rival.display().color(), rival.armatureColor);
}

TEST_F(Ultimates, LetGoOfTheMindsWhenTheirMovementNeverEndsOrTheSceneDoes) {
    cast(hero(), "2006011");
    pass(1);
    EXPECT_TRUE(isWorldStopped());
    // The looping movement never completes, so nothing but a limit of time can release the world.
    // It has to fall between 1 and 17 seconds after the cast.
    pass(16);
    expectTheWorldGoesOn();

    monster();
    cast(hero(), "1006001");
    pass(0.5);
    EXPECT_TRUE(isWorldStopped());
    stage->removeFromParent();
    EXPECT_FALSE(minds->isHeld());
    // The old stage has left the scene, so the fixture's pointer gets a new one.
    stage = scene->add(engine::make<TestStage>());
}

TEST_F(Ultimates, HurtNobodyWhenTheSceneEnds) {
    // The shared pointer keeps the victim alive after the stage is gone, so that his hit points
    // can still be read.
    const auto victim = std::static_pointer_cast<Monster>(monster().shared_from_this());
    cast(hero(), "1006001");
    pass(0.5);
    ASSERT_TRUE(isWorldStopped());
    stage->removeFromParent();
    EXPECT_EQ(lost(*victim), 0);
    stage = scene->add(engine::make<TestStage>());
}

}  // namespace game

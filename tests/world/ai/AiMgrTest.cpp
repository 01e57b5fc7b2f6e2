/*
 * Tests how minds are started, held, shared out over time and forgotten, and how a hero fights
 * when he is given one. Most tests put fighters on the stage, let time pass and read whom each has
 * as his target; a null target means that he has noticed nobody. Monsters get their minds from
 * their rows, while a hero needs bindClone with his list of skills.
 */
#include "src/world/ai/minds/AiRole.h"
#include "src/world/ai/nodes/BTDelay.h"
#include "tests/support/HeardLog.h"
#include "tests/world/ai/WithMinds.h"

namespace game {

using AiMgrTest = WithMinds;

TEST_F(AiMgrTest, NobodyThinksUntilTheLastHoldIsLetGo) {
    Monster& guard = monster(Brawler, 1000);
    Player& enemy = hero(700);
    Minds::Hold cutScene = minds.hold();
    Minds::Hold ultimate = minds.hold();
    // One of two holds is let go, and the other must still keep everybody from thinking, even
    // after start.
    ultimate.reset();
    minds.start();
    pass(2);
    EXPECT_FALSE(minds.getRunState());
    EXPECT_EQ(targetOf(guard), nullptr);

    cutScene.reset();
    pass(0.1);
    EXPECT_EQ(targetOf(guard), &enemy);
}

TEST_F(AiMgrTest, AHitIsAnsweredAtOnceEvenDuringAHoldButOnlyAnEnemys) {
    Monster& guard = monster(Brawler, 1000);
    const Minds::Hold hold = minds.hold();
    // A blow from a fellow monster gives the guard no target. The hero is put on the stage only
    // afterwards, so he cannot be the reason for a wrong one.
    announceHit(monster(Lump, 1100), guard);
    EXPECT_EQ(targetOf(guard), nullptr);
    Player& enemy = hero(3000);
    announceHit(enemy, guard);
    EXPECT_EQ(targetOf(guard), &enemy);
}

TEST_F(AiMgrTest, ACrowdThinksInTurnsAndNobodyIsLeftOut) {
    hero(800);
    std::vector<Monster*> crowd;
    while (crowd.size() < 40) crowd.push_back(&monster(Brawler, 1000));
    const auto alert = [&] {
        return std::ranges::count_if(crowd, [&](Monster* each) { return targetOf(*each); });
    };
    ASSERT_TRUE(passUntil([&] { return alert() > 0; }));
    // When the first of the 40 has a target, at most 5 may have one, which shows that the thinking
    // is spread over several steps. The rest must follow within 0.3 seconds.
    EXPECT_LE(alert(), 5);
    pass(0.3);
    EXPECT_EQ(alert(), 40);
}

TEST_F(AiMgrTest, TheDeadAndTheGoneAreForgotten) {
    Monster& guard = monster(Brawler, 1000);
    Monster& other = monster(Brawler, 1100);
    Player& enemy = hero(800);
    pass(1);
    ASSERT_EQ(targetOf(guard), &enemy);
    // Set by hand so that the death below has a reference to clear. No time passes before the
    // checks, so the forgetting must happen within dealDie itself.
    thoughtsOf(guard).cureTarget = &other;
    other.updateInfoInstance.dealDie();
    EXPECT_EQ(minds.find(other.entityId), nullptr);
    EXPECT_FALSE(thoughtsOf(guard).cureTarget);

    stage->removeEntity(enemy.entityId);
    pass(1);
    EXPECT_EQ(targetOf(guard), nullptr);
    const std::string id = guard.entityId;
    stage->removeEntity(id);
    pass(1);
    EXPECT_EQ(minds.find(id), nullptr);
}

TEST_F(AiMgrTest, ANewSceneBeginsWithoutMindsAndHolds) {
    Monster& guard = monster(Brawler, 1000);
    // This hold outlives destroy, and still must not keep the next start from running.
    const Minds::Hold forgotten = minds.hold();
    minds.destroy();
    EXPECT_FALSE(minds.isStarted());
    EXPECT_EQ(minds.find(guard.entityId), nullptr);
    minds.start();
    EXPECT_TRUE(minds.getRunState());
}

TEST_F(AiMgrTest, AMonsterWhoseRowMakesNoMindStandsStillAndIsToldOnce) {
    const HeardLog log;
    hero(900);
    for (const Kind kind : {Muddled, Muddled, Nameless}) {
        Monster& still = monster(kind, 1000);
        pass(1);
        EXPECT_EQ(minds.find(still.entityId), nullptr);
        EXPECT_EQ(still.x(), 1000);
    }
    const std::string told = log.text();
    const std::string muddled = "the monster 12 stands still: closePlayerChance:";
    EXPECT_NE(told.find(muddled), std::string::npos) << told;
    // The first and the last find agree only if the line stands there once, although two Muddled
    // monsters were made. The check before it is needed, since both would also agree on finding
    // nothing.
    EXPECT_EQ(told.find(muddled), told.rfind(muddled));
    EXPECT_NE(told.find("配置表找不到该怪要绑定的ai:13"), std::string::npos);
}

TEST_F(AiMgrTest, AWaitGoesByTheProcessClockAndOnThroughAStop) {
    BTDelay wait(2);
    EXPECT_EQ(wait.doAction(), BTree::RES_WAIT);
    // At a tenth of the speed the 2.1 seconds passed here would count as only 0.21 in scaled time,
    // and the wait of 2 would not end. Had stopAction begun it anew, only 1.1 would have counted.
    engine::the<engine::Director>().setTimeScale(0.1);
    pass(1);
    wait.stopAction();
    EXPECT_EQ(wait.doAction(), BTree::RES_WAIT);
    pass(1.1);
    EXPECT_EQ(wait.doAction(), BTree::RES_SUCCESS);
    EXPECT_EQ(BTDelay(0).doAction(), BTree::RES_SUCCESS);
}

TEST_F(AiMgrTest, AHeroHuntsWithTheSkillThatRestsLongestUnlessHeIsSwitchedOff) {
    Player& clone = hero(200);
    monster(Lump, 1500);
    clone.setAiValid(false);
    // Whoever drew lots would hardly begin with the lunge.
    minds.bindClone(clone, {"jab", "leap", "leap", "leap", "leap", "leap", "mend", "lunge"}, 2);
    pass(2);
    EXPECT_EQ(clone.x(), 200);

    clone.setAiValid(true);
    std::vector<std::string> cast;
    passUntil(
        [&] {
            // The condition is asked again and again while one skill lasts, so a skill is noted
            // only when it differs from the last one noted.
            if (clone.state == "skill" && (cast.empty() || cast.back() != clone.skillId))
                cast.push_back(clone.skillId);
            return cast.size() == 3;
        },
        30);
    EXPECT_EQ(cast, (std::vector<std::string>{"lunge", "leap", "jab"}));
}

TEST_F(AiMgrTest, AHeroLeavesWhoLiesAloneAndTurnsOnWhoHitsHimOutsideASkill) {
    Player& clone = hero(1000);
    Monster& lying = monster(Lump, 1050);
    pass(2);
    minds.unbindingAiByRole(&lying);
    lying.stateEventInstance.updateInfo("lay");
    minds.bindClone(clone, {"lunge"}, 1);
    EXPECT_FALSE(comesToCast(clone, "lunge", 2));
    // He began at 1000, so he has gone at least 150 to the left, away from the monster lying at
    // 1050.
    EXPECT_LE(clone.x(), 850);

    Monster& other = monster(Lump, 3000);
    announceHit(other, clone);
    EXPECT_EQ(targetOf(clone), &other);
    ASSERT_TRUE(comesToCast(clone, "lunge", 30));
    // This hit lands while he is casting, so he must keep the target he has.
    announceHit(lying, clone);
    EXPECT_EQ(targetOf(clone), &other);
}

TEST_F(AiMgrTest, AHeroWhoFightsByHimselfBeatsAPackOfWolves) {
    addRows(the<Tables>().TB_skilldata,
            "cut like 1001\n    skillBehaveType: attack\n    activeRange: 70, 0, 200, 70\n");
    Player& fighter = hero(300);
    minds.bindClone(fighter, {"cut"}, 1);
    for (const float x : {900.0f, 1000.0f, 1400.0f, 2200.0f}) monster(12001001, x, x / 10);
    // The fight is won when no enemy is left to him within 120 seconds, and he must also have
    // outlived it.
    EXPECT_TRUE(passUntil([&] { return getEnemysByEntity(fighter, true).empty(); }, 120));
    EXPECT_FALSE(fighter.isDead());
}

}  // namespace game

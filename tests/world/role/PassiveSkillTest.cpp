/*
 * Checks when passive skills start and what they do, then the clones that some of them make. The
 * tests write rows into the passive skill table, give them to a role by id and bring about the
 * start condition, either through play or by calling checkPassiveSkill directly. The results are
 * read as buff counts, hit points or new entities on the stage. Whether a role's hits count on
 * this side decides between real effects and faint ones for show. Buffs that belong to an ordinary
 * skill row follow a separate path through checkSkillTrigger.
 */
#include "src/world/role/Clones.h"
#include "tests/world/role/Sparring.h"

namespace game {

class Passives : public Sparring {
protected:
    /// Gives the role the passive skill with these fields.
    static void teach(Role& role, const std::string& fields) {
        // Uses the one id p, so it is meant for a single passive skill in a test; those that need
        // several write their own table.
        rows(the<Tables>().TB_passiveSkillData, "p\n    " + fields);
        role.passiveSkillInstance.add("p");
    }
};

TEST_F(Passives, ByTheClockWaitARestFirstUnlessTheyAreToActAtOnce) {
    rows(the<Tables>().TB_passiveSkillData, R"(
skillId | startCondition | skillCD | selfBuff | conditionType
late    | clock          | 2       | 6        | none
soon    | clock          | 2       | 6        | atOnce
always  | always         | 0       | 6        | none
)");
    monsters(
        "5 like 1\n    passiveSkillId: late, late, always, unknown\n6 like 1\n    passiveSkillId: "
        "soon");
    Monster &late = monster(5), &soon = monster(6);
    pass(1);
    EXPECT_EQ(buffCount(late, Mark), 0);
    EXPECT_EQ(buffCount(soon, Mark), 1);
    // After 4.5 s in all, late has acted at 2 and 4 s, soon at 0, 2 and 4 s.
    pass(3.5);
    EXPECT_EQ(buffCount(late, Mark), 2);
    EXPECT_EQ(buffCount(soon, Mark), 3);
}

TEST_F(Passives, ByHitPointsHoldOnceAsLongAsTheirConditionDoes) {
    Monster& cornered = monster();
    teach(cornered,
          "startCondition: hpChanges\n    conditionType: hpBelow\n    conditionParam: 30\n    "
          "selfBuff: 6");
    // Of 10000 hit points, 3000 is exactly 30 percent and does not count as below, 2999 does. A
    // further loss adds no second buff, recovery takes it away, and a new fall brings it back.
    for (const auto& [hp, count] : {std::pair{3000, 0}, {2999, 1}, {1000, 1}, {3000, 0}, {5, 1}}) {
        cornered.updateInfoInstance.updateHp(hp);
        EXPECT_EQ(buffCount(cornered, Mark), count) << hp;
    }
}

TEST_F(Passives, GiveBuffsToTheOtherPartyOfAHitWhereThatFits) {
    rows(the<Tables>().TB_passiveSkillData, R"(
skillId | startCondition | hitTriggerType | hitTriggerBuff | selfBuff | conditionType | conditionParam
venom   | hits           | enemy          | 2              |          | inState       | skill
thorns  | isHit          | striker        | 4              |          | none          |
misfit  | isHit          | enemy          | 5              | 6        | none          |
asleep  | isHit          | striker        | 3              |          | inState       | fun
)");
    // When hit, thorns answers the striker. Misfit names an enemy where only a striker fits, so
    // its own buff comes but not the other; asleep needs a state that he is not in.
    monsters("5 like 1\n    passiveSkillId: thorns, misfit, asleep");
    Player& me = hero();
    Monster& victim = monster(5);
    me.passiveSkillInstance.add("venom");
    cast(me, "a1");
    pass(0.25);
    ASSERT_EQ(buffCount(victim, Slow), 1);
    EXPECT_EQ(victim.buffInfoInstance.buffData().at(Slow).createEntityId, me.entityId);
    EXPECT_EQ(buffCount(victim, Mark), 1);
    EXPECT_EQ(buffCount(me, Root), 1);
    // The hero carries the root from thorns and nothing more, which rules out the buffs of misfit
    // and asleep.
    EXPECT_EQ(me.buffInfoInstance.buffData().size(), 1U);
}

// The draw has to be lower than the value: 1 can never be undercut, and 2 only by the lowest of a
// hundred draws. That makes about 30 in 3000, with a margin wide enough for chance.
TEST_F(Passives, WithAChanceNeedADrawBelowIt) {
    rows(the<Tables>().TB_passiveSkillData, R"(
skillId | startCondition | startProbability | selfBuff
never   | kills          | 1                | 1
rarely  | kills          | 2                | 6
)");
    monsters("5 like 1\n    passiveSkillId: never, rarely");
    Monster& gambler = monster(5);
    for (int i = 0; i < 3000; ++i) gambler.checkPassiveSkill(PASSIVE_SKILL_TYPE::KILL_MONSTER);
    EXPECT_EQ(buffCount(gambler, Haste), 0);
    EXPECT_NEAR(buffCount(gambler, Mark), 30, 14);
}

TEST_F(Passives, StrikeAnAreaOnlyWhereTheirOwnersHitsCount) {
    Player& me = hero();
    Monster &near = monster(Grunt, {1150, 200}), &far = monster(Grunt, {1250, 200});
    teach(me,
          "startCondition: startsSkill\n    actionType: strikeArea\n    actionParam: 200, 0.5, 1");
    me.attribute.set(Attr::physicalAttack, 300);
    me.attribute.set(Attr::allAttack, 1);
    cast(me, "a1");
    // Half of an attack of 300 is taken off: 10000 less 150. The second monster stands outside the
    // 200 of the area and loses nothing.
    EXPECT_EQ(near.attribute[Attr::hp], 9850);
    EXPECT_EQ(far.attribute[Attr::hp], 10000);

    me.isHurtEnemyValid = false;
    const std::size_t shown = stage->children().size();
    me.checkPassiveSkill(PASSIVE_SKILL_TYPE::SKILL);
    EXPECT_EQ(near.attribute[Attr::hp], 9850);
    // The strike is still shown, as one more child of the stage, but faintly and without damage.
    ASSERT_EQ(stage->children().size(), shown + 1);
    EXPECT_EQ(stage->children().back()->opacity(), OpacityOfOthers);
}

TEST_F(Passives, ThrowPropsEndRestsAndMakeClonesOfPlayersOnly) {
    rows(the<Tables>().TB_flyprop, "7\n    hurt_number: 1");
    rows(the<Tables>().TB_passiveSkillData, R"(
skillId | startCondition | actionType   | actionParam
throw   | kills          | throwProp    | puff#7@loop
fresh   | kills          | endCooldowns |
twins   | kills          | clones       | 2, 0.5, 8
)");
    const auto count = [&](ENTITYTYPE type) {
        return std::ranges::count(stage->getEntities(), type, &Entity::entityType);
    };
    for (Role* role : std::initializer_list<Role*>{&hero(), &monster()}) {
        for (const char* passive : {"throw", "fresh", "twins"})
            role->passiveSkillInstance.add(passive);
        // Sets a long cooldown first, so that its disappearance proves the effect.
        role->skillCDInstance.setCD("a1", false, 9);
        role->checkPassiveSkill(PASSIVE_SKILL_TYPE::KILL_MONSTER);
        EXPECT_LT(role->skillCDInstance.getCD("a1"), 0.02);
    }
    EXPECT_EQ(count(ENTITYTYPE::FLYPROP), 2);
    // The hero and his two clones; the monster has the same passive skill but gets no copy, while
    // both of them throw a prop.
    EXPECT_EQ(count(ENTITYTYPE::PLAYER), 3);
    EXPECT_EQ(count(ENTITYTYPE::MONSTER), 1);
}

TEST_F(Passives, MakeOnlyFaintThingsAndClonesForOtherPlayers) {
    rows(the<Tables>().TB_flyprop, "7\n    hurt_number: 1");
    rows(the<Tables>().TB_passiveSkillData, R"(
skillId | startCondition | actionType | actionParam
throw   | kills          | throwProp  | puff#7@loop
twins   | kills          | clones     | 1, 0.5, 8
)");
    const auto opacitiesOfWhatIsMadeBy = [this](Player& maker) {
        for (const char* passive : {"throw", "twins"}) maker.passiveSkillInstance.add(passive);
        const std::size_t before = stage->getEntities().size();
        maker.checkPassiveSkill(PASSIVE_SKILL_TYPE::KILL_MONSTER);
        std::vector<int> opacities;
        // New entities are appended to the stage's list, so whatever comes after the old size has
        // just been made. The result also gives their number: one prop and one clone.
        for (const Entity* made : stage->getEntities() | std::views::drop(before)) {
            opacities.push_back(made->opacity());
        }
        return opacities;
    };
    EXPECT_EQ(opacitiesOfWhatIsMadeBy(hero()), (std::vector{255, 255}));
    Player& mate = player(2);
    mate.isHurtEnemyValid = false;
    EXPECT_EQ(opacitiesOfWhatIsMadeBy(mate), (std::vector{OpacityOfOthers, OpacityOfOthers}));
}

TEST_F(Passives, MakeNoMoreClonesThanAStageTakes) {
    Player& me = hero();
    teach(me, "startCondition: startsSkill\n    actionType: clones\n    actionParam: 5000, 1, 8");
    me.checkPassiveSkill(PASSIVE_SKILL_TYPE::SKILL);
    // Of the 5000 that are asked for, so many are left out that the stage holds 51 at most, the
    // hero included.
    EXPECT_LE(stage->getEntities().size(), 51u);
}

// The limit of 2 applies within one use of the skill: to the user over all his hits, and to each
// victim for itself. Of three hits on the first monster two give a mark, and the second monster
// still gets his own. A mate is no enemy and gets none.
TEST_F(Passives, ASkillsOwnBuffsComeAsOftenAsItsRowAllowsInEachUse) {
    skills(R"(
flurry like a1
    useSelfBuff: 1
    hitSelfBuff: 6
    hitTriggerBuff: 6
    hitTriggerType: enemies
    takeEffectNumber: 2
gust like flurry
    hitTriggerType: anyone
)");
    Player &me = hero(), &mate = player(2);
    Monster &one = monster(Grunt, {100, 100}), &other = monster(Grunt, {100, 100});
    cast(me, "flurry");
    EXPECT_EQ(buffCount(me, Haste), 1);
    for (Entity* victim : std::initializer_list<Entity*>{&one, &one, &one, &other, &mate}) {
        me.checkSkillTrigger(SKILL_TRIGGER_TARGET::HIT, victim);
    }
    EXPECT_EQ(buffCount(me, Mark), 2);
    EXPECT_EQ(buffCount(one, Mark), 2);
    EXPECT_EQ(buffCount(other, Mark), 1);
    EXPECT_EQ(buffCount(mate, Mark), 0);

    // Lets the first use run out. The new cast starts the counting afresh, so the next hit on the
    // same monster works again.
    secondsIn(me);
    cast(me, "flurry");
    me.checkSkillTrigger(SKILL_TRIGGER_TARGET::HIT, &one);
    EXPECT_EQ(buffCount(one, Mark), 3);

    secondsIn(me);
    cast(me, "gust");
    me.checkSkillTrigger(SKILL_TRIGGER_TARGET::HIT, &mate);
    EXPECT_EQ(buffCount(mate, Mark), 1);
}

using Clones = Sparring;

TEST_F(Clones, HaveTheirMakersStrengthAndSideAndTheSkillsThatClonesMayUse) {
    skills("b1 like a1\nproud like a1\n    withoutInCloned: 1");
    stage->sceneType = SCENE_TYPE_MUTL;
    Player::Record record = playerRecord(1);
    record.level = 30;
    record.hp = 5;
    Player& me = put(Player::create(*stage, record));
    me.initiativeSkill = {"proud", "b1", "unknown"};
    // A clone without a lifetime is not made at all.
    EXPECT_EQ(createClonedPlayer(me, {.lifetime = 0}), nullptr);

    const Player* clone = createClonedPlayer(me, {.lifetime = 8, .hurtRatio = 0.3});
    ASSERT_NE(clone, nullptr);
    EXPECT_EQ(clone->hurtRatio, 0.3);
    EXPECT_TRUE(isLocalEntity(clone->id) && clone->iSCloned && clone->isHurtEnemyValid);
    EXPECT_EQ(clone->position(), me.position());
    // He starts with full life, although his maker came with 5 hit points.
    EXPECT_EQ(clone->attribute[Attr::hp], me.attribute[Attr::maxHp]);
    // The skill barred for clones and the one without a row are dropped; a1 follows although the
    // maker's list does not contain it.
    EXPECT_EQ(minds->cloneSkills, (std::vector<std::string>{"b1", "a1"}));

    Player& rival = player(2);
    rival.team = ENTITYTEAM::MONSTER;
    rival.enemyTeams = {ENTITYTEAM::PLAYER};
    const Player* his = createClonedPlayer(rival, {.lifetime = 8});
    // A clone's hits count here only if his maker's do, while his team and enemies are taken over,
    // so the hostility holds in both directions.
    EXPECT_FALSE(his->isHurtEnemyValid);
    EXPECT_TRUE(isEnemyEntity(*his, me) && isEnemyEntity(me, *his));
}

TEST_F(Clones, GoWhenTheirTimeIsUpOrTheirMakerLeaves) {
    Player& me = hero();
    // The ids are kept and not the pointers, since the clones are gone from the stage by the time
    // they are asked for.
    const std::string brief = createClonedPlayer(me, {.lifetime = 1})->entityId;
    const std::string lasting = createClonedPlayer(me, {.lifetime = 60})->entityId;
    pass(1.5);
    EXPECT_EQ(stage->getEntity(brief), nullptr);
    EXPECT_NE(stage->getEntity(lasting), nullptr);
    stage->removeEntity(me.entityId);
    // The second clone had nearly a minute left, so his going is due to his maker's leaving.
    pass(0.5);
    EXPECT_TRUE(stage->getEntities().empty());
}

}  // namespace game

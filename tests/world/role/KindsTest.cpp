/*
 * Checks how players, monsters and people come into being and what they do on their first seconds
 * on the stage. The fixtures write small table rows, the tests create roles from a record that
 * points to such a row, let time run and read position, state, scale and the list of minds that
 * were bound. An id without a row yields null from create, and an entrance must be over before a
 * monster can be hit or gets a mind. The scene type decides how much of another player is worked
 * out on this side.
 */
#include "src/state/growth/UIHaloMgr.h"
#include "src/world/entity/FightEvents.h"
#include "src/world/role/EffectPlot.h"
#include "src/world/role/Npc.h"
#include "tests/support/PlayedRole.h"
#include "tests/world/role/Sparring.h"

namespace game {

// Adds played records and a server to the sparring stage. The server is dropped before the base
// takes down the rest; for tests that never started one the reset does nothing.
class Players : public Sparring, public PlayedRole {
protected:
    void TearDown() override {
        server.reset();
        Sparring::TearDown();
    }
};

TEST_F(Players, AreMadeFromTheirRecordButTheHeroFromTheCaches) {
    stage->sceneType = SCENE_TYPE_MUTL;
    // The cache says 3 and the record says 7, so the level a player ends up with shows which of
    // the two he was made from. Player 1 is the hero here and reads the cache, player 2 his
    // record.
    the<UIHaloMgr>().haloData.lev = 3;
    Player::Record record = playerRecord(1);
    record.level = 33;
    record.haloData.lev = 7;
    record.hp = 40;
    const auto me = Player::create(*stage, record);
    record.id = 2;
    const auto mate = Player::create(*stage, record);
    EXPECT_EQ(me->haloData.lev, 3);
    EXPECT_EQ(mate->level, 33);
    EXPECT_EQ(mate->haloData.lev, 7);
    EXPECT_EQ(mate->attribute[Attr::hp], 40);
    EXPECT_TRUE(me->isCurrent && me->isChangeHpValid && me->isHurtEnemyValid);
    EXPECT_FALSE(mate->isCurrent);
    EXPECT_EQ(Player::create(*stage, playerRecord(3, 9)), nullptr);
}

// Where the other player has a client of his own, this side neither changes his hit points nor
// counts his hits, and he sounds quieter. In the arena nobody else speaks for him, so both are
// worked out here.
TEST_F(Players, AreSpokenForByTheirOwnClientsWhereSeveralMeet) {
    for (const auto& [scene, hasOwnClient] : {std::pair{SCENE_TYPE_TOWN, true},
                                              {SCENE_TYPE_MUTL, true},
                                              {SCENE_TYPE_WORLDBOSS, true},
                                              {SCENE_TYPE_SOCIATYFIGHT, true},
                                              {SCENE_TYPE_ARENA, false}}) {
        stage->sceneType = scene;
        const auto other = Player::create(*stage, playerRecord(2));
        EXPECT_EQ(other->isChangeHpValid, !hasOwnClient) << scene;
        EXPECT_EQ(other->isHurtEnemyValid, !hasOwnClient) << scene;
        EXPECT_EQ(other->volume() < 1, hasOwnClient) << scene;
    }
}

// The same player is made in a town and in a fight, and one message in all is expected: the town
// sends none. Of his skills 9 and 10 fit the condition and 11 does not.
TEST_F(Players, TellTheServerTheirHighestLifeSaverInAFight) {
    rows(the<Tables>().TB_passiveSkillData,
         "skillId | startCondition\n9 | aboutToDie\n10 | aboutToDie\n11 | kills");
    startServer();
    logIn("小梅");
    std::vector<Value> sent;
    // Keeps the payload of this one message and passes over whatever else the client sends.
    server->overhear([&](const practice::Request& request) {
        if (request.message == protocolno::COMMON_SCENE_PLAYER_PASSIVE_SKILL)
            sent.push_back(request.payload);
    });
    for (const SceneType type : {SCENE_TYPE_TOWN, SCENE_TYPE_ONE}) {
        stage->sceneType = type;
        // Made directly and not through create, so that the passive skills are in place before
        // init runs.
        const auto saved = engine::make<Player>(*stage, playerRecord(77));
        saved->passiveSkill = {"9", "10", "11"};
        saved->init({.armatureRes = "fighter", .position = {}});
    }
    settle();
    // The answer is 10. Compared as text, "9" would come out higher, so this also guards the order
    // of the ids.
    EXPECT_EQ(sent, std::vector{Value::list({Value::list({77, "10"})})});
}

// Each kind differs from the base row 1 in one respect. The giant is built on the walker, so he
// walks in too and shows how an entrance combines with a scale of his own.
class Monsters : public Sparring {
protected:
    static constexpr int Walker = 5, Riser = 6, Ally = 7, Smoky = 8, Giant = 9;

    Monsters() {
        // A walk lists its seconds and the point it starts from; modelScale is in hundredths, so
        // 150 makes a scale of 1.5.
        monsters(R"(
5 like 1
    appearAction: walk, (2, 100, 900)
6 like 1
    appearAction: 2, (1, 0, 0)
    modelScale: 150
7 like 1
    camp: friend
8 like 1
    appearEffectArmature: puff, loop, 2
9 like 5
    modelScale: 200
)");
    }
};

// The walker starts at the point in his row and not where he was put, at 0.7 of his size, and
// reaches his place after 2 s. The checks at 1.9 s and 2.1 s lie on either side of that moment; no
// mind is bound before it.
TEST_F(Monsters, WalkInUntouchedAndThinkOnceTheyHaveArrived) {
    Monster& walker = monster(Walker, {400, 300});
    EXPECT_EQ(walker.position(), (engine::Point{100, 900}));
    EXPECT_NEAR(walker.scaleX(), 0.7, 1e-6);
    pass(1.9);
    EXPECT_TRUE(walker.isAppear && walker.state == "run" && minds->bound.empty());
    pass(0.2);
    EXPECT_NEAR(walker.x(), 400, 0.1);
    EXPECT_NEAR(walker.y(), 300, 0.1);
    EXPECT_EQ(walker.scaleX(), 1);
    EXPECT_EQ(walker.state, "stand");
    EXPECT_FALSE(walker.isAppear);
    EXPECT_EQ(minds->bound, std::vector{walker.entityId});

    Monster& giant = monster(Giant, {400, 300});
    // The entrance factor multiplies his own scale: 0.7 times 2 is 1.4, and he ends at 2.
    EXPECT_NEAR(giant.scaleX(), 1.4, 1e-6);
    pass(2.1);
    EXPECT_EQ(giant.scaleX(), 2);
}

TEST_F(Monsters, CanBeHitAfterAnyEntranceAndOnlyTheLivingGetAMind) {
    Monster &riser = monster(Riser), &stopped = monster(Walker), &killed = monster(Riser),
            &removed = monster(Riser);
    EXPECT_TRUE(riser.isAppear);
    pass(0.9);
    // Three ways to break off an entrance: a change of state, death and removal. Only the first
    // leaves somebody who still needs a mind.
    stopped.turnTo(ROLESTATE_STAND);
    killed.updateInfoInstance.updateHp(0);
    stage->removeEntity(removed.entityId);
    // Brings the time to 2.1 s, past the end of the walk as well, so that a late binding for the
    // dead or the removed one would show up below.
    pass(1.2);
    EXPECT_FALSE(riser.isAppear || stopped.isAppear);
    EXPECT_EQ(riser.position(), (engine::Point{940, 200}));
    EXPECT_EQ(riser.scaleX(), 1.5);
    EXPECT_EQ(minds->bound, (std::vector{riser.entityId, stopped.entityId}));
}

// A record with no hit points left must lead through the ordinary death: it is announced once, the
// monster leaves within two steps, and no mind is bound to him.
TEST_F(Monsters, ThatComeDeadGoAtOnceAndUnknownOnesNeverCome) {
    listenTo(fight::Died);
    put(Monster::create(*stage, {.id = 12, .monsterId = Grunt, .position = {500, 100}, .hp = 0}));
    steps(2);
    EXPECT_EQ(heard[fight::Died].size(), 1U);
    EXPECT_TRUE(stage->getEntities().empty());
    EXPECT_TRUE(minds->bound.empty());
    EXPECT_EQ(Monster::create(*stage, {.id = 13, .monsterId = 99}), nullptr);
}

TEST_F(Monsters, OfTheFriendlyCampFightOnTheHerosSide) {
    Player& me = hero();
    Monster &ally = monster(Ally), &foe = monster();
    EXPECT_EQ(getEnemysByEntity(me), std::vector<Entity*>{&foe});
    EXPECT_EQ(getEnemysByEntity(ally), std::vector<Entity*>{&foe});
    // The list of friends includes the one who asks.
    EXPECT_EQ(getFriendsByEntity(ally), (std::vector<Entity*>{&me, &ally}));
}

// Three smoky monsters: one is hidden later, one at once, one never. The one hidden before the
// first step shows no puff, so two are counted; hiding the first takes his away, and the last ends
// by itself.
TEST_F(Monsters, ComeWithAnEffectThatEndsByItselfOrWhenTheyAreHidden) {
    Monster& hiddenLater = monster(Smoky);
    monster(Smoky).setAllVisible(false);
    monster(Smoky);
    steps(2);
    ASSERT_EQ(onGround("puff").size(), 2U);
    EXPECT_EQ(onGround("puff")[0]->position(), hiddenLater.position());
    hiddenLater.setAllVisible(false);
    EXPECT_EQ(onGround("puff").size(), 1U);
    pass(0.3);
    EXPECT_TRUE(onGround("puff").empty());
}

// Row 2 matches the profession that stands in for the hero below, row 11 starts out dead, and row
// 12 has an armature unlike the others.
class People : public Sparring {
protected:
    People() {
        rows(the<Tables>().TB_npc, R"(
npcId | npcname | armature | position | isReverse | defaultState
2     | 剑客    | fighter  | 100, 100 | 0         |
10    | 石伯    | fighter  | 300, 120 | 1         |
11    | 死者    | fighter  | 500, 120 | 0         | die
12    | 烟      | post     | 700, 120 | 0         |
)");
    }
};

TEST_F(People, StandWhereTheirRowSaysUnlessTheirRecordKnowsBetter) {
    const Npc& plain = put(Npc::create(*stage, {.id = 1, .npcId = 10}));
    EXPECT_EQ(plain.position(), (engine::Point{300, 120}));
    EXPECT_EQ(plain.direction(), ELEMENTDIRE::RIGHT);
    EXPECT_EQ(plain.shownName, "石伯");

    const Npc& moved =
        put(Npc::create(*stage, {.id = 2, .npcId = 10, .position = {{50, 60}}, .npcname = "老人"}));
    EXPECT_EQ(moved.position(), (engine::Point{50, 60}));
    // His row turns him to the right, yet with a position of his own in the record he faces left:
    // the row's direction goes with the row's place.
    EXPECT_EQ(moved.direction(), ELEMENTDIRE::LEFT);
    EXPECT_EQ(moved.shownName, "老人");

    the<DTRole>().profession = 2;
    // The id HERO has no row of its own; the profession picks one, here row 2 with its name.
    EXPECT_EQ(Npc::create(*stage, {.id = 3, .npcId = Npc::HERO})->shownName, "剑客");
    EXPECT_EQ(Npc::create(*stage, {.id = 4, .npcId = 99}), nullptr);
}

// Frame events of an animation have no effect on such a figure, so the lunge gives no haste. One
// who dies during play leaves the stage, while one whose row says die stays there as a body.
TEST_F(People, IgnoreWhatTheirFramesSayAndMayLieDeadForGood) {
    Npc& actor = put(Npc::create(*stage, {.id = 1, .npcId = 10}));
    put(Npc::create(*stage, {.id = 2, .npcId = 11}));
    actor.armature()->play("lunge");
    pass(0.2);
    EXPECT_EQ(buffCount(actor, Haste), 0);
    actor.turnTo(ROLESTATE_DIE);
    pass(1);
    EXPECT_EQ(stage->getEntity("npc1"), nullptr);
    ASSERT_NE(stage->getEntity("npc2"), nullptr);
    EXPECT_TRUE(stage->getEntity("npc2")->isDead());
}

TEST_F(People, OfACutSceneHaveNoStateUntilTheyAreGivenOne) {
    EffectPlot& effect = put(EffectPlot::create(*stage, {{.id = 5, .npcId = 10}, "spin"}));
    // The mixed case of the prefix is part of the id; a lookup spelled otherwise would not match.
    EXPECT_EQ(effect.entityId, "EFFECTPlOT5");
    EXPECT_EQ(effect.shadow(), nullptr);
    effect.armature()->play("show");
    pass(1);
    // Playing an animation on the armature does not touch the state; only turnTo does, and the fun
    // state then plays the action given at creation.
    EXPECT_EQ(effect.state, "");
    effect.turnTo(ROLESTATE_FUN);
    EXPECT_EQ(effect.getAction(), "spin");
    EXPECT_EQ(EffectPlot::create(*stage, {{.id = 6, .npcId = 12}, "stand"})->fun, "fun1");
}

}  // namespace game

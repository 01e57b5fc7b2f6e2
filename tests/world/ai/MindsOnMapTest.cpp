/*
 * Checks how minds behave on a whole map, where messages from the server decide as much as what
 * happens on the stage. A test shows a map, pushes news of a mate or of a monster's hp, lets time
 * pass and then asks the shared AiMgr who fights whom. The mate is player 101; he is drawn into a
 * fight by hp that others take from a monster, so the helpers pass time after each loss for him to
 * notice it.
 */
#include "src/state/attributes/PlayerSkills.h"
#include "src/state/skills/CacheSkillQuickSet.h"
#include "src/world/ai/AiMgr.h"
#include "src/world/ai/minds/AiEntity.h"
#include "src/world/role/Monster.h"
#include "tests/world/scene/OnMap.h"

namespace game {

namespace {

class MindsOnMapTest : public OnMap {
protected:
    MindsOnMapTest() { engine::Services::lend<Minds>(minds); }

    // Wolves on one map need different ids: the mind of the first is found as "monster1", and the
    // hp messages name a wolf by its id alone.
    Monster& wolfAt(float x, int id = 1) {
        const auto wolf =
            Monster::create(map().stage(), {.id = id, .monsterId = Wolf, .position = {x, 100}});
        map().stage().addEntity(wolf);
        return *wolf;
    }

    /// The map of a team of two.
    void showTeamMap() {
        showMap(the<Tables>().TB_teamdata.find(1)->levelID.front());
        sync("add_player", mate());
        pass(0.1);
    }
    // Field 12 holds the mate's skill ids. Left out, it gets a default Value, which is another
    // case than the empty list that one test sends.
    static Value mate(double hp = 1e6, const Value& skills = {}) {
        Value record = playerRecord(101, 500, 150, hp);
        record.set(12, skills);
        return record;
    }
    void sync(const char* what, const Value& news) {
        push(protocolno::COMMON_SYNC_DATA, Value::table({{what, Value::list({news})}}));
    }
    /// The server's word that a wolf has lost so much, and half a second for the mate to see it.
    void lose(const Monster& wolf, double hurt) {
        // The message carries what is left and not what was lost: a wolf at 1000 that loses 1 is
        // reported at 999.
        const double left = wolf.attribute[Attr::hp] - hurt;
        push(protocolno::COMMON_MONSTER_HP, Value::list({Value::list({wolf.id, left})}));
        pass(0.5);
    }
    /// As somebody does who is at it.
    void strikeElsewhere(const Monster& wolf, double hurt = 1) {
        // Two losses half a second apart, since a single small one does not draw the mate.
        lose(wolf, hurt);
        lose(wolf, hurt);
    }
    void reportMate(float x) { sync("move_player", Value::list({101, x, 150})); }
    /// Whom the mate fights; none without a mind.
    Entity* foe() {
        const auto mind = minds.find("player101");
        return mind && mind->isFighting() ? mind->blackboard.target.get() : nullptr;
    }

    AiMgr& minds = the<AiMgr>();
};

}  // namespace

TEST_F(MindsOnMapTest, MindsLiveAsLongAsTheirMapAndAWorldBossWaitsForItsStart) {
    showMap(Bamboo);
    wolfAt(600);
    pass(8);
    EXPECT_FALSE(sentOf(protocolno::COMMON_PLAYER_HURT).empty());

    the<SceneMgr>().endFightManagers();
    EXPECT_EQ(minds.find("monster1"), nullptr);
    EXPECT_FALSE(minds.isStarted());
    showMap(the<Tables>().TB_worldboss.find(1)->mapID);
    // Showing the boss's map does not start the minds by itself, unlike the first map, where the
    // wolf struck without further ado.
    EXPECT_FALSE(minds.isStarted());
}

TEST_F(MindsOnMapTest, TheOwnHeroFightsByHimselfWithHisBlowsAndHisButtons) {
    showMap(Bamboo);
    ASSERT_TRUE(minds.bindingAiToPlayer(map().stage()));
    // The order counts in the comparison below: first the blows of the profession, then the skills
    // of the quick set without 1011.
    std::vector<std::string> expected = the<Tables>().TB_createRole.find(1)->normalattackA;
    for (const std::string& id : the<CacheSkillQuickSet>().getNormalSkill()) {
        if (id != "1011") expected.push_back(id);
    }
    const auto mind = minds.find(hero().entityId);
    std::vector<std::string> known;
    for (const SkilldataRow* skill : mind->skills()) known.push_back(skill->skillId);
    EXPECT_EQ(known, expected);

    minds.bindingAiToPlayer(map().stage());
    EXPECT_EQ(minds.find(hero().entityId), mind) << "a second mind is refused";
    const Monster& wolf = wolfAt(1400);
    pass(2);
    EXPECT_EQ(mind->blackboard.target.get(), &wolf);
    EXPECT_GT(hero().x(), 400);
}

TEST_F(MindsOnMapTest, AMateFightsWheneverHeIsUpWhateverTheServerSaysOfHim) {
    showTeamMap();
    const EnergyEvent& energy = *static_cast<Player*>(find("player101"))->energyEventInstance;
    EXPECT_EQ(energy.getCurrentEnergy(), energy.maxEnergy());
    const Monster& wolf = wolfAt(700);
    // Removed first, so that he is made anew from the record; the case "he comes again" adds him
    // while he is still there.
    const auto comeBackWith = [this](const Value& record) {
        sync("del_player", 101);
        sync("add_player", record);
    };
    // Ends as the last id in the table that leads to an active skill, to stand among unknown ones
    // in the final case.
    int known = 0;
    for (const SkillLevRow& row : the<Tables>().TB_skill_lev) {
        if (!getInitiativeSkillWithArray({row.id}).empty()) known = row.id;
    }
    struct Case {
        const char* what;
        std::function<void()> say;
        bool fights;
    };
    // The cases run on one and the same mate and build on each other: "he rises" needs the fall
    // before it, so their order must stay.
    for (const Case& news : std::initializer_list<Case>{
             {"he is there", [] {}, true},
             {"he comes again", [&] { sync("add_player", mate()); }, true},
             {"he rises without having fallen",
              [&] { push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, mate()); }, true},
             {"he falls",
              [&] {
                  push(protocolno::COMMON_PLAYER_HP, Value::list({Value::list({101, 0})}));
              },
              false},
             {"he rises", [&] { push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, mate()); }, true},
             {"he comes back dead", [&] { comeBackWith(mate(0)); }, false},
             {"he comes back without skills", [&] { comeBackWith(mate(1e6, Value::list({}))); },
              true},
             {"he comes back with unknown ones",
              [&] {
                  comeBackWith(mate(1e6, Value::list({-1, 999'999'999, "?", known})));
              },
              true},
         }) {
        news.say();
        pass(0.5);
        strikeElsewhere(wolf);
        EXPECT_EQ(foe() == &wolf, news.fights) << news.what;
        EXPECT_EQ(find("player101")->isDead(), !news.fights) << news.what;
    }
    // After the last case the mate's record listed -1, 999999999, "?" and the known id. That his
    // last skill comes from the known one shows that the others were skipped.
    EXPECT_EQ(minds.find("player101")->skills().back()->skillId,
              getInitiativeSkillWithArray({known})[0]);
}

TEST_F(MindsOnMapTest, AMateGoesForWhoeverOthersStrikeAndElseStaysWhereHisOwnClientHasHim) {
    showTeamMap();
    Monster& far = wolfAt(1100, 2);
    Monster& farthest = wolfAt(1700, 3);
    // Without minds the wolves neither come nor strike, so that only the reported losses can draw
    // the mate.
    for (const Monster* wolf : {&far, &farthest}) minds.unbindingAiByRole(wolf);
    pass(2);
    // He stands at 500: a wolf struck 1200 away leaves him cold, one struck 600 away does not.
    strikeElsewhere(farthest);
    EXPECT_EQ(foe(), nullptr);
    strikeElsewhere(far);
    EXPECT_EQ(foe(), &far);

    pass(6);
    EXPECT_EQ(foe(), nullptr);
    EXPECT_EQ(find("player101")->x(), 500) << "where he came";
    reportMate(520);
    pass(1);
    EXPECT_EQ(find("player101")->x(), 520);
    // The own hero has dealt 5.5 and the server reports 6. The half point between them is rounding
    // and must not pass for a blow by somebody else.
    far.updateInfoInstance.addHurt(5.5);
    pass(0.5);
    lose(far, 6);
    EXPECT_EQ(foe(), nullptr) << "whom only the own hero strikes, and the server counts in wholes";
    // From here the farthest wolf is beside him, and the same two losses that he ignored before
    // now draw him.
    reportMate(1700);
    strikeElsewhere(farthest);
    EXPECT_EQ(foe(), &farthest);
}

TEST_F(MindsOnMapTest, AMateStandsAmongFoesWhoLoseNothingByHim) {
    showTeamMap();
    const Monster& near = wolfAt(700);
    const Monster& farthest = wolfAt(1700, 2);
    for (const Monster* wolf : {&near, &farthest}) minds.unbindingAiByRole(wolf);
    // Losses of one point, several seconds apart, do not add up to somebody who is at it.
    for (const double interval : {3.0, 6.0}) {
        pass(interval);
        lose(near, 1);
        EXPECT_EQ(foe(), nullptr) << "as a passive skill strikes";
        EXPECT_EQ(find("player101")->x(), 500);
    }
    strikeElsewhere(farthest);
    EXPECT_EQ(foe(), &near) << "he may be the one who struck";
    pass(5);
    EXPECT_EQ(foe(), nullptr);
    // Reported with nothing left, so one message is enough here, where a single lost point was
    // not.
    lose(farthest, farthest.attribute[Attr::hp]);
    EXPECT_EQ(foe(), &near) << "the strong need one blow for each";
}

TEST_F(MindsOnMapTest, HeroesLeaveOffWithTheResultUntilTheBossIsBack) {
    showTeamMap();
    minds.bindingAiToPlayer(map().stage());
    Monster& wolf = wolfAt(700);
    // Enough for the three rounds, which take 2,000,000 each, so that the wolf cannot fall and end
    // the fight for another reason.
    wolf.attribute.set(Attr::hp, 1e9);
    for (const bool isOver : {false, true, false}) {
        map().ectypeResult = isOver;
        pass(0.5);
        strikeElsewhere(wolf, 1e6);
        EXPECT_EQ(foe() == nullptr, isOver);
        EXPECT_EQ(minds.isFighting(hero()), !isOver);
    }
}

}  // namespace game

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Clock.h"
#include "engine/scene/Director.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/challenges/CacheDailyChallenge.h"
#include "src/state/copies/CacheClearanceDesc.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/state/role/CacheBuff.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"
#include "tests/support/StepUntil.h"

namespace game {

namespace {

constexpr const char* Levels = R"(
18010001
    belongChapterId: 18000001
18010002
    belongChapterId: 18000001
    precondition: 18010001
18010003
    belongChapterId: 18000002
    precondition: 18010002
)";
constexpr const char* Chapters = R"(
18000001
    charpterLevelID: 18010001, 18010002
18000002
    charpterLevelID: 18010003
)";
constexpr const char* Bosses = R"(
id | mapID
1  | 101
2  | 102
3  | 103
4  | 104
)";

Value passed(int level, int stars) {
    return Value::table({{"scene_type_one", Value::table({{level, Value::list({1, stars})}})}});
}

}  // namespace

class CopiesTest : public Played {
protected:
    CopiesTest() {
        auto& tables = the<Tables>();
        tables.TB_gamelevel.read(Levels);
        tables.TB_gamecharpter.read(Chapters);
        tables.TB_worldboss.read(Bosses);
        the<engine::Director>().show(std::make_shared<engine::Scene>());
        the<engine::Director>().step();
    }
    void finish(const Value& result) { push(protocolno::COMMON_ECTYPE_RESULT, result); }
    void wait(double seconds) { the<engine::Director>().run(seconds); }
};

TEST_F(CopiesTest, PassedLevelsOpenTheNextChapter) {
    const CacheFuben& copies = the<CacheFuben>();
    EXPECT_TRUE(copies.isOpen(18010002));
    EXPECT_FALSE(copies.isOpen(18010003));
    EXPECT_FALSE(copies.isOpen(7));
    push(protocolno::SCENE_STATISTICS_UPDATE, passed(18010001, 2));
    push(protocolno::SCENE_STATISTICS_UPDATE, passed(18010002, 3));
    push(protocolno::SCENE_STATISTICS_UPDATE, passed(18010003, 1), msgno::FAILED);
    EXPECT_EQ(copies.getFubenStar(18010001), 2);
    EXPECT_EQ(copies.getFubenStar(18010002), 3);
    EXPECT_EQ(copies.getFubenStar(18010003), 0);
    EXPECT_TRUE(copies.isOpen(18010003));
    EXPECT_EQ(the<CacheDailyChallenge>().eliteLeftTimes, 5);
    cleanStateAtLogout();
    EXPECT_TRUE(copies.getPassedFubenIdTable().empty());
}

TEST_F(CopiesTest, TheResultComesAfterTheLastBlow) {
    TestScene scene(SCENE_TYPE_ONE);
    Heard cleared(CacheLevelClearing::WON);
    finish(Value::table({{"map_id", 5}, {"expGain", 70}, {"dieCount", 1}}));
    EXPECT_TRUE(scene.isOver);
    EXPECT_EQ(scene.slowPlays, 1);
    EXPECT_EQ(cleared.times, 1);
    wait(1.9);
    EXPECT_TRUE(screens->opened.empty());
    wait(0.2);
    ASSERT_EQ(screens->opened.size(), 1u);
    EXPECT_EQ(screens->opened.back().first, "UILevelClearing");
    EXPECT_EQ(the<CacheLevelClearing>().getLevelClearingTable()->expGain, 70);
    stepUntil([&] { return !scene.victory.empty(); });
    EXPECT_EQ(scene.victory, "victoryaction1");
}

TEST_F(CopiesTest, NoFigureIsLookedForOfAnUnknownProfession) {
    TestScene scene(SCENE_TYPE_ONE);
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"profession", 9}}));
    finish(Value::table({{"map_id", 5}}));
    wait(2.1);
    EXPECT_EQ(screens->opened.size(), 1u);
    // Figures come in the order in which they were asked for.
    bool isNextThere = false;
    the<engine::ArmatureCache>().addInBackground(
        "res/role/victory/victoryaction1/victoryaction1.export", [&] { isNextThere = true; });
    stepUntil([&] { return isNextThere; });
    EXPECT_EQ(scene.victory, "");
}

TEST_F(CopiesTest, NothingIsShownOfACopyThatWasLeftOrEndsWithAScene) {
    TestScene scene(SCENE_TYPE_ONE);
    finish(Value::table({{"map_id", 5}}));
    the<engine::Director>().show(std::make_shared<engine::Scene>());
    wait(3);
    EXPECT_TRUE(screens->opened.empty());
    scene.hasClosingPlot = true;
    finish(Value::table({{"map_id", 6}}));
    wait(3);
    EXPECT_TRUE(screens->opened.empty());
    EXPECT_EQ(the<CacheLevelClearing>().getLevelClearingTable()->map_id, 6);
}

TEST_F(CopiesTest, AResultThatIsToldTwiceWaitsForTheClosingSceneAllTheSame) {
    TestScene scene(SCENE_TYPE_ONE);
    scene.hasClosingPlot = true;
    finish(Value::table({{"map_id", 6}}));
    wait(1);
    finish(Value::table({{"map_id", 6}}));
    wait(1.5);
    // It plays, and is played only once.
    scene.hasClosingPlot = false;
    wait(2);
    EXPECT_TRUE(screens->opened.empty());
    the<CacheLevelClearing>().showResult();
    EXPECT_EQ(screens->opened.size(), 1u);
}

TEST_F(CopiesTest, WorldBossesAreToldInWords) {
    TestScene scene(SCENE_TYPE_WORLDBOSS);
    finish(Value::table(
        {{"map_id", 101}, {"expGain", 500}, {"SP", 20}, {"laster_kill_player_name", "阿青"}}));
    wait(2.1);
    EXPECT_EQ(screens->asked,
              std::vector<std::string>{"世界boss被阿青击杀! 您获得了500经验20真气"});
    EXPECT_TRUE(screens->opened.empty());

    // The last boss comes back: its reward is told at once and again, and the fight goes on.
    screens->asked.clear();
    finish(Value::table(
        {{"map_id", 104},
         {"laster_kill_player_name", "阿青"},
         {"rewardsTable", Value::list({Value::list({14010001, 2}), Value::list({99, 1})})}}));
    EXPECT_FALSE(scene.isOver);
    const std::string text = "世界boss被阿青击杀!您获得了2" + ItemCatalogue().getName(14010001);
    EXPECT_EQ(screens->asked, std::vector<std::string>{text});
    wait(2.1);
    EXPECT_EQ(screens->asked, (std::vector<std::string>{text, text}));
    finish(Value::table({{"map_id", 104}}));
    EXPECT_EQ(screens->asked.back(), "活动已结束,返回主城！");
}

TEST_F(CopiesTest, TheTimeLimitStandsUntilTheNextOne) {
    engine::Services::provide<engine::Clock>(std::make_unique<engine::ManualClock>());
    Heard conditions(CacheClearanceDesc::TOLD);
    push(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", 300}}));
    push(protocolno::COMMON_ECTYPE_OVER_TYPE, {}, msgno::FAILED);
    EXPECT_EQ(the<CacheClearanceDesc>().getClearanceDesc()->limit_time, 300);
    EXPECT_EQ(conditions.times, 1);
}

TEST_F(CopiesTest, BuffsRunOutAndWaitForTheServer) {
    TestScene scene(SCENE_TYPE_ONE);
    Heard seconds(CacheBuff::COUNTED);
    CacheBuff& buffs = the<CacheBuff>();
    const auto change = [&](int buff, double time) {
        const Value values = Value::table({{"time", time}, {"count", 1}});
        push(protocolno::BUFF_CHANGE_INFOR,
             Value::table({{playerId, Value::table({{buff, values}})}}));
    };
    change(7, 2);
    change(8, 90);
    EXPECT_EQ(scene.buffs.size(), 2u);
    for (int second = 0; second < 3; ++second) the<engine::Scheduler>().step(1);
    EXPECT_EQ(buffs.getBuffsByPlayerId(playerId), (std::vector<ServerBuff>{{7, 0, 1}, {8, 87, 1}}));
    EXPECT_EQ(seconds.times, 3);
    push(protocolno::BUFF_REMOVE_INFOR, Value::table({{playerId, Value::list({7, 8, 9})}}));
    EXPECT_TRUE(buffs.getBuffsByPlayerId(playerId).empty());
    EXPECT_TRUE(scene.buffs.empty());
    change(7, 2);
    cleanStateAtLogout();
    EXPECT_TRUE(buffs.getBuffsByPlayerId(playerId).empty());
}

}  // namespace game

/*
 * Follows the end of a copy from the server's result to what the player sees. An ordinary result
 * starts the slow motion, opens the clearing screen about two scene seconds later and then brings
 * a victory figure; a world boss is told in a message instead. Leaving the map, a closing scene
 * still due or a result ahead of its map changes that course. The tests push the result and read
 * which screens were opened or asked.
 */
#include "engine/armature/ArmatureCache.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/copies/CacheLevelClearing.h"
#include "src/world/role/Clones.h"
#include "tests/support/StepUntil.h"
#include "tests/world/scene/OnMap.h"

namespace game {
namespace {

class CopyEndTest : public OnMap {
protected:
    void finish(const Value& result) { push(protocolno::COMMON_ECTYPE_RESULT, result); }
    /// Seconds of the scene, which the slow motion makes longer.
    static void wait(double seconds) {
        // Stopped first, so that the seconds given to the director are not scaled down.
        map().slowMotion().stop();
        the<engine::Director>().run(seconds);
    }
    using Opened = std::vector<std::pair<std::string, Value>>;
    const Opened result = {{"UILevelClearing", {}}};
};

TEST_F(CopyEndTest, TheResultComesAfterTheLastBlow) {
    showMap(Bamboo);
    finish(Value::table({{"map_id", Bamboo}, {"expGain", 70}, {"dieCount", 1}}));
    EXPECT_TRUE(map().ectypeResult);
    EXPECT_TRUE(map().slowMotion().isInSlowCamera());
    // The two waits close in on the delay: nothing at 1.9 seconds, the screen by 2.1.
    wait(1.9);
    EXPECT_EQ(screens->opened, Opened());
    wait(0.2);
    EXPECT_EQ(screens->opened, result);
    EXPECT_EQ(the<CacheLevelClearing>().getLevelClearingTable()->expGain, 70);
    stepUntil([] { return static_cast<bool>(map().victioryArmature); });
}

TEST_F(CopyEndTest, NobodyWhoOutlivesItStandsBeforeTheVictory) {
    showMap(Bamboo);
    push(protocolno::COMMON_FLASH_MONSTER,
         Value::table({{"monster", Value::list({monsterRecord(1)})}, {"monster_count", 1}}));
    steps(4);
    const Entity* const wolf = find(entityIdOf(ENTITYTYPE::MONSTER, 1));
    // The clone would live for 60 seconds, so it cannot be gone by its own end when the victory
    // comes. Both are hidden, not removed, which is why the pointers are still read below.
    const Entity* const shadow = createClonedPlayer(hero(), {.lifetime = 60});
    ASSERT_TRUE(wolf && wolf->isVisible() && shadow && shadow->isVisible());
    finish(Value::table({{"map_id", Bamboo}}));
    stepUntil([] { return static_cast<bool>(map().victioryArmature); });
    EXPECT_FALSE(wolf->isVisible() || shadow->isVisible());
}

TEST_F(CopyEndTest, NoFigureIsLookedForOfAnUnknownProfession) {
    showMap(Bamboo);
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"profession", 9}}));
    finish(Value::table({{"map_id", Bamboo}}));
    wait(2.1);
    EXPECT_EQ(screens->opened, result);
    // Figures come in the order in which they were asked for.
    bool isNextThere = false;
    // This figure is asked for last, so once it is there, one asked for earlier would have arrived
    // as well.
    the<engine::ArmatureCache>().addInBackground(
        "res/role/victory/victoryaction1/victoryaction1.export", [&] { isNextThere = true; });
    stepUntil([&] { return isNextThere; });
    EXPECT_FALSE(map().victioryArmature);
}

TEST_F(CopyEndTest, NothingIsShownOfACopyThatWasLeft) {
    showMap(Bamboo);
    finish(Value::table({{"map_id", Bamboo}}));
    // The change comes before the two seconds are over, so the screen that was due must be dropped
    // with the map.
    showMap(Town);
    wait(3);
    EXPECT_EQ(screens->opened, Opened());
}

TEST_F(CopyEndTest, AResultThatComesAheadOfItsMapWaitsForThatOneAlone) {
    // The result arrives while no map is shown. It is kept and applied to Bamboo when that map
    // comes, unless endFightManagers clears it in between.
    const auto isWonAtOnce = [&](bool leaves) {
        the<SceneMgr>().runEmptyScene();
        finish(Value::table({{"map_id", Bamboo}}));
        if (leaves) the<SceneMgr>().endFightManagers();
        return showMap(Bamboo).ectypeResult;
    };
    EXPECT_TRUE(isWonAtOnce(false));
    EXPECT_FALSE(isWonAtOnce(true)) << "the next role of this client begins its own fight";
}

TEST_F(CopyEndTest, AResultThatIsToldTwiceWaitsForTheClosingSceneAllTheSame) {
    showMap(Bamboo);
    guests.duePlots = {Plots::END};
    finish(Value::table({{"map_id", Bamboo}}));
    // The second result comes one second after the first, and the waits outlast the delay of both.
    // Only the end of the closing scene may open the screen, and only once.
    wait(1);
    finish(Value::table({{"map_id", Bamboo}}));
    wait(3.5);
    EXPECT_EQ(screens->opened, Opened());
    the<SceneMgr>().plotEndPlayCallback(Plots::END);
    EXPECT_EQ(screens->opened, result);
}

TEST_F(CopyEndTest, WorldBossesAreToldInWords) {
    const auto bosses = the<Tables>().TB_worldboss.inOrder();
    const int first = bosses.front()->mapID;
    const int returning = bosses.back()->mapID;
    // Item 99 does not appear in the expected text, so a reward list may hold entries that are
    // left out of the message.
    const auto reward = Value::list({Value::list({14010001, 2}), Value::list({99, 1})});
    listenTo(CopyEnd::BOSS_RETURNS);

    showMap(first);
    finish(Value::table({{"map_id", first},
                         {"money", 30},
                         {"expGain", 500},
                         {"SP", 20},
                         {"laster_kill_player_name", "阿青"}}));
    wait(2.1);
    EXPECT_EQ(screens->asked,
              std::vector<std::string>{"世界boss被阿青击杀! 您获得了30金币500经验20真气"});
    EXPECT_EQ(screens->opened, Opened());

    // The last boss comes back: its reward is told at once and again, and the fight goes on.
    screens->asked.clear();
    showMap(returning);
    finish(Value::table(
        {{"map_id", returning}, {"laster_kill_player_name", "阿青"}, {"rewardsTable", reward}}));
    EXPECT_FALSE(map().ectypeResult);
    EXPECT_EQ(guests.timesTold(CopyEnd::BOSS_RETURNS), 1);
    const std::string text = "世界boss被阿青击杀!您获得了2" + ItemCatalogue().getName(14010001);
    EXPECT_EQ(screens->asked, std::vector<std::string>{text});
    // The same text comes again after the usual two seconds, although no result was set on the
    // map.
    wait(2.1);
    EXPECT_EQ(screens->asked, (std::vector<std::string>{text, text}));
    finish(Value::table({{"map_id", returning},
                         {"laster_kill_player_name", "阿青"},
                         {"rewardsTable", Value::list({})}}));
    EXPECT_EQ(screens->asked.back(), "世界boss被阿青击杀!") << "he has only looked on";
    // With neither a killer nor rewards in the result, only the notice that the event is over is
    // left.
    finish(Value::table({{"map_id", returning}}));
    EXPECT_EQ(screens->asked.back(), "活动已结束,返回主城！");
}

}  // namespace
}  // namespace game

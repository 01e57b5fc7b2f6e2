/*
 * Drives the scene manager from outside, the way the game does: a test brings up a map with
 * showMap or by setting aimSceneId and pushing the first-in-scene message, pushes further protocol
 * messages, lets time pass and then looks at the manager, the map and what was sent back. What
 * other parts of the game are told collects as strings in guests.told, so the order of events can
 * be compared as one list. The singletons reached through the<...>() are shared state, and several
 * tests rewrite their tables before a map is shown. Such changes must come before showMap, because
 * the map is built from them.
 */
#include <map>
#include <regex>

#include "src/base/config.h"
#include "src/net/htHelper.h"
#include "src/state/attributes/PlayerAttributes.h"
#include "src/state/copies/CacheClearanceDesc.h"
#include "tests/support/HeardLog.h"
#include "tests/support/HeldHttp.h"
#include "tests/support/StepUntil.h"
#include "tests/world/scene/OnMap.h"

namespace game {
namespace {

using SceneMgrTest = OnMap;
using Told = std::vector<std::string>;

TEST_F(SceneMgrTest, TheServersWordEndsTheMapAndLoadsTheNext) {
    const HeldHttp& office = HeldHttp::provide();
    the<Config>().backOfficeRoot = "https://office.example";
    server->refuse(protocolno::COMMON_SCENE_COMPLETE, msgno::SUCCESS);
    showMap(Town);
    const Value word = Value::table({{"map_id", Bamboo}, {"monster", Value::list({404, Wolf})}});
    // An enter-game message with a failure code must leave the running map alone, so the scene id
    // is still Town afterwards.
    push(protocolno::COMMON_ENTER_GAME, word, msgno::FAILED);
    EXPECT_EQ(the<SceneMgr>().getSceneId(), Town);

    guests.told.clear();
    push(protocolno::COMMON_ENTER_GAME, word);
    pass(0.45);
    EXPECT_EQ(guests.told, (Told{"arena ends", "guide leaves", "keyboard", "loading"}));
    // Between two maps the manager has no scene at all: the id is -1, the type is empty and there
    // is no player. Callers that ask during loading have to cope with all three.
    EXPECT_EQ(the<SceneMgr>().getSceneId(), -1);
    EXPECT_EQ(the<SceneMgr>().getSceneType(), std::nullopt);
    EXPECT_FALSE(the<SceneMgr>().isFightType());
    EXPECT_EQ(the<SceneMgr>().getCurrentPlayer(), nullptr);

    // Once more in the middle of it, which must not be reported twice.
    pass(0.1);
    push(protocolno::COMMON_ENTER_GAME, word);
    // The server is stepped by hand inside the loop so that loading can go on. The loop also ends
    // on the first error, which keeps a failed load from waiting for a "loaded 100" that will not
    // come.
    stepUntil([this] {
        server->step(0);
        return guests.timesTold("loaded 100") > 0 || !errors.empty();
    });
    pass(1);
    // Both counts cover the repeated message as well: two enter-game pushes lead to one completion
    // message to the server and one step report to the back office.
    EXPECT_EQ(sentOf(protocolno::COMMON_SCENE_COMPLETE).size(), 1u);
    EXPECT_EQ(office.asked("step=" + std::to_string(ROLEACTION_SUCCESSSCENE)), 1);
    EXPECT_NE(static_cast<engine::SilentPlayer&>(the<engine::AudioPlayer>()).music(), "");

    guests.told.clear();
    // Unlike the enter-game message, this one is acted on even with a failure code: the list below
    // shows the whole start of play, and a hero exists afterwards.
    push(protocolno::COMMON_FIRST_IN_SCENE, playerRecord(playerId, 1000), msgno::FAILED);
    EXPECT_EQ(guests.told, (Told{"keyboard", "auto-fight anew", "auto-fight", "barrage", "guide",
                                 "guide before", "ready screens"}));
    ASSERT_TRUE(the<SceneMgr>().isFightType());
    EXPECT_EQ(hero().armatureId(), the<Tables>().TB_createRole.find(1)->armatureFight);
    // The hero stands at x 1000 and the view's left edge lies 568 before him, so it is expected at
    // 432.
    EXPECT_EQ(map().camera().view().x, 1000 - 568);
}

TEST_F(SceneMgrTest, AHeroWhoIsSentTwiceKeepsHisMap) {
    // The pointer is weak on purpose. Had the second message replaced the map, first would be
    // empty and the comparison with the new map would fail.
    const engine::Weak<MapScene> first = &showMap(Slope);
    push(protocolno::COMMON_FIRST_IN_SCENE, playerRecord(playerId));
    EXPECT_EQ(the<SceneMgr>().getMap(), first.get());
}

TEST_F(SceneMgrTest, TheConditionsOfAFightHoldOnAllItsMapsAndNotInTheNext) {
    const auto areKnown = [] { return the<CacheClearanceDesc>().getClearanceDesc().has_value(); };
    showMap(Slope);
    // The conditions arrive while Slope is up and must outlive the enter-game message that leads
    // on to SlopeTop. Showing Town is what clears them.
    push(protocolno::COMMON_ECTYPE_OVER_TYPE, Value::table({{"limit_time", 300}}));
    push(protocolno::COMMON_ENTER_GAME, Value::table({{"map_id", SlopeTop}}));
    EXPECT_TRUE(areKnown());
    // He is sent home before that map is there.
    showMap(Town);
    EXPECT_FALSE(areKnown());
}

TEST_F(SceneMgrTest, WhoeverGetsNoFurtherIsAskedOnceWhetherToGoAndNobodyElseIs) {
    // Counts the questions of the next 31 seconds alone, because the list is emptied first. Each
    // call therefore also moves the clock on by 31 seconds for whatever follows.
    const auto timesAsked = [this] {
        screens->asked.clear();
        pass(31);
        return screens->asked.size();
    };
    const auto change = [this](int answer) {
        server->refuse(protocolno::COMMON_SCENE_CHANGE, answer);
        the<SceneMgr>().switchTo(Town);
        pass(0.1);
    };
    // An empty first-in-scene message brings the map without a hero. In that state a refused
    // change must lead to a question, since the player has nothing to go on with.
    the<SceneMgr>().aimSceneId = Town;
    push(protocolno::COMMON_FIRST_IN_SCENE, {});
    change(msgno::FAILED);
    EXPECT_EQ(timesAsked(), 1u) << "his map has come without him";

    showMap(Bamboo);
    change(msgno::FAILED);
    EXPECT_EQ(timesAsked(), 0u) << "he may fight on";
    // Two granted changes with no enter-game message after them leave the hero waiting. However
    // many were granted, one question is due.
    change(msgno::SUCCESS);
    change(msgno::SUCCESS);
    EXPECT_EQ(timesAsked(), 1u);
    push(protocolno::COMMON_ENTER_GAME, {}, msgno::FAILED);
    EXPECT_EQ(timesAsked(), 0u);
}

TEST_F(SceneMgrTest, WhatNobodyCanBreakStandsWhereItsMapHasIt) {
    constexpr int Harbour = 18020007;
    const Tables& tables = the<Tables>();
    const TileHandler& tiles = showMap(Harbour).stage().ground().tiles();
    std::vector<engine::Point> standing, planned;
    for (const Entity* one : the<SceneMgr>().getEntitiesByType(ENTITYTYPE::BARRIER)) {
        standing.push_back(one->position());
    }
    // The expected places are worked out from the map's own table: each planned barrier whose row
    // is not destructible stands at the RIGHTUP point of its tile. Destructible ones are left out,
    // as this test sends no message for them.
    for (const auto& [tile, place] :
         tables.ScenesGridAndDistributeData.find(Harbour)->barrierDistributeData) {
        if (!tables.TB_barrier.find(place.id)->isCanBeDestroy)
            planned.push_back(tiles.getPoint(tile, POINTTYPE::RIGHTUP));
    }
    // Without this check two empty lists would count as permutations of each other and the test
    // would prove nothing.
    EXPECT_FALSE(planned.empty());
    EXPECT_TRUE(std::ranges::is_permutation(standing, planned));
}

TEST_F(SceneMgrTest, AMapMayEndBeforeItsFirstStep) {
    // No time passes between these messages, so hero, barrier and change of map all fall before
    // the first step of Slope. The weak pointer then shows that the player really goes away with
    // his map.
    the<SceneMgr>().aimSceneId = Slope;
    push(protocolno::COMMON_FIRST_IN_SCENE, playerRecord(playerId));
    push(protocolno::COMMON_FLASH_BARRIER, Value::list({Value::list({7, Jar, 0, 30, 5, 0})}));
    const engine::Weak<Player> shortLived = &hero();
    push(protocolno::COMMON_ENTER_GAME, Value::table({{"map_id", Town}}));
    pass(0.4);
    EXPECT_FALSE(shortLived);
}

TEST_F(SceneMgrTest, ADamagedMapOfAnUpdateGivesWayToThePackagedOne) {
    // Three kinds of damage are tried: well-formed text of the wrong shape, text that breaks off,
    // and a bare nil. The file is named after the mapId of the scene's row, not after the scene
    // id.
    for (const auto& [sceneId, content] : std::map<int, std::string>{
             {Bamboo, "{layers = {{mapScene = 3}}}"}, {SlopeTop, "{layers = {"}, {Town, "nil"}}) {
        const int mapId = the<Tables>().ScenesGridAndDistributeData.find(sceneId)->mapId;
        folder.write("own/download/res/json/map/map_" + std::to_string(mapId) + ".table", content);
        showMap(sceneId);
    }
}

TEST_F(SceneMgrTest, WithoutItsMapASceneIsToldOfOnceAndTheTownIsAskedForOnce) {
    auto& grounds = the<Tables>().ScenesGridAndDistributeData;
    std::string written = the<engine::Files>().read(grounds.path());
    for (const int sceneId : {Bamboo, SlopeTop, Town}) {
        // The word boundary keeps a short mapId from matching the beginning of a longer one, which
        // would damage rows that are meant to stay whole.
        const std::regex map("mapId: " + std::to_string(grounds.find(sceneId)->mapId) + "\\b");
        written = std::regex_replace(written, map, "mapId: 9");
    }
    grounds.read(written);
    const HeardLog log;
    std::size_t times = 0;
    for (const int sceneId : {404, Bamboo, SlopeTop, Town}) {
        // Three failing scenes are aimed at in a row, yet a round may add one change request and
        // no more. After the four rounds the total is therefore four, not twelve.
        for (const int next : {sceneId, Town, 404}) {
            the<SceneMgr>().aimSceneId = next;
            push(protocolno::COMMON_FIRST_IN_SCENE, playerRecord(playerId));
            EXPECT_EQ(the<SceneMgr>().getMap(), nullptr);
        }
        EXPECT_EQ(sentOf(protocolno::COMMON_SCENE_CHANGE), std::vector<Value>(++times));
        // Arena keeps its map, so showing it succeeds and ends the run of failures. Without that
        // the next round would not ask for the town again.
        showMap(Arena);
        the<SceneMgr>().runEmptyScene();
    }
    const std::string lines = log.text();
    EXPECT_NE(lines.find("Scene 404"), lines.npos);
    // The first and the last find agree just when the text occurs once. Scene 404 has been aimed
    // at five times by then: twice in the first round and once in each of the other three.
    EXPECT_EQ(lines.find("Scene 404"), lines.rfind("Scene 404"));
}

TEST_F(SceneMgrTest, PeopleAndGuideWaitForTheOpeningCutScene) {
    guests.duePlots = {Plots::BEGIN};
    showMap(Town);
    the<SceneMgr>().plotStartPlayCallback();
    push(protocolno::COMMON_FLASH_NPC, Value::list({Value::list({1, Carver})}));
    EXPECT_FALSE(map().uiMain->isVisible());
    EXPECT_EQ(the<SceneMgr>().getNpcById(Carver), nullptr);
    EXPECT_EQ(guests.timesTold("guide before"), 0);

    // The flag has to be down before the end callback is called, as it stands for a cut-scene
    // still running. The callback then makes the people who were held back and lets the guide
    // begin, in that order.
    guests.isPlaying = false;
    guests.told.clear();
    the<SceneMgr>().plotEndPlayCallback(Plots::BEGIN);
    EXPECT_NE(the<SceneMgr>().getNpcById(Carver), nullptr);
    EXPECT_EQ(guests.told, (Told{"way on", "guide before"}));
    EXPECT_TRUE(map().uiMain->isVisible());

    guests.isPlaying = true;
    push(protocolno::COMMON_FLASH_NPC, Value::list({Value::list({2, Carver + 1})}));
    guests.isPlaying = false;
    the<SceneMgr>().plotEndPlayCallback(Plots::PROCESS);
    EXPECT_NE(the<SceneMgr>().getNpcById(Carver + 1), nullptr);

    the<SceneMgr>().plotEndPlayCallback(Plots::END);
    EXPECT_EQ(screens->opened.back().first, "UILevelClearing");
}

TEST_F(SceneMgrTest, WhoeverCantBeMadeKeepsNobodyElseAway) {
    // Reads the table's file again with one row added, so the existing rows stay usable. An empty
    // result means the table had no complaint: the rows are valid as text, and what they name
    // fails later, when the thing is to be made.
    const auto addRow = [](auto& table, const std::string& row) {
        const std::string others = the<engine::Files>().read(table.path());
        EXPECT_EQ(table.read(others + "\n" + row), Told());
    };
    Tables& tables = the<Tables>();
    addRow(tables.TB_armature, "missing like 26000100\n    armatureFile: res/missing.export\n");
    addRow(tables.TB_npc, "8 like 11000001\n    armature: missing\n\n9 like 8\n    armature:\n");
    addRow(tables.TB_monster, "3 like 12001001\n    armature: missing\n");
    tables.TB_door.read(std::to_string(SlopeDoor) + "\n    armatureId: missing\n");
    addRow(tables.TB_createRole, "9 like 1\n    armature: nobody\n");

    showMap(Slope);
    EXPECT_EQ(guests.timesTold("ready screens"), 1);
    // Person 8 names an armature whose file is missing and person 9 has none at all. Carver comes
    // last, so he appears only if neither of them breaks off the loop.
    push(protocolno::COMMON_FLASH_NPC,
         Value::list({Value::list({1, 8}), Value::list({2, 9}), Value::list({3, Carver})}));
    EXPECT_NE(the<SceneMgr>().getNpcById(Carver), nullptr);
    EXPECT_EQ(guests.timesTold("way on"), 1);
    push(protocolno::COMMON_FLASH_MONSTER,
         Value::table({{"monster", Value::list({monsterRecord(1), monsterRecord(2, 3)})},
                       {"monster_count", 1}}));
    pass(1);
    EXPECT_NE(find("monster1"), nullptr);
    EXPECT_EQ(guests.timesTold("wave 1"), 1);
    // Four things could not be made so far: the door, persons 8 and 9, and the monster of kind 3.
    // Exchanging the list also empties it.
    EXPECT_EQ(std::exchange(errors, {}).size(), 4u) << "each is told";

    showMap(Town);
    const Value nobody = Value::list({101, "过客", 9, 5, 0, 300, 100});
    push(protocolno::COMMON_SYNC_DATA,
         Value::table({{"add_player", Value::list({nobody, playerRecord(102)})}}));
    pass(0.5);
    EXPECT_NE(find("player102"), nullptr);
}

TEST_F(SceneMgrTest, TheHeroFollowsWhatTheCachesHear) {
    constexpr int Silence = 30000004;
    showMap(Town);
    const double life = hero().attribute[Attr::maxHp];
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"exp", 500000}}));
    const double more = hero().attribute[Attr::maxHp];
    EXPECT_GT(more, life);
    // A buff makes the attributes be looked at again. The life gained by experience must survive
    // that and not fall back to the figure the hero came with.
    hero().buffInfoInstance.addBuff({.buffId = Silence});
    EXPECT_EQ(hero().attribute[Attr::maxHp], more);
    EXPECT_EQ(the<DTRole>().mFight, getCurrentFighting());
    // With no map there is no hero to carry the change, yet the stored fighting strength must
    // still follow the new experience.
    the<SceneMgr>().runEmptyScene();
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"exp", 900000}}));
    EXPECT_EQ(the<DTRole>().mFight, getCurrentFighting()) << "he has risen on his way";

    showMap(Town);
    EXPECT_TRUE(the<RunningScene>().addSkillRemind());
    EXPECT_TRUE(the<RunningScene>().addSkillRemind());
    EXPECT_EQ(guests.timesTold("new skill"), 1);

    showMap(Bamboo);
    push(protocolno::COMMON_ECTYPE_RESULT, Value::table({{"map_id", Bamboo}}));
    EXPECT_TRUE(map().stage().hasEctypeResult());
    EXPECT_TRUE(map().slowMotion().isInSlowCamera());
    stepUntil([] { return static_cast<bool>(map().victioryArmature); });
    EXPECT_EQ(map().victioryArmature->currentMovement(), "victory");
    EXPECT_EQ(map().victioryArmature->scaleX(), -1);
    EXPECT_FALSE(hero().isVisible());
    // Glides to the part of the picture that the result leaves free.
    EXPECT_NEAR(map().victioryArmature->x() - map().camera().view().x, 568, 20);
    pass(0.5);
    EXPECT_EQ(map().victioryArmature->x() - map().camera().view().x, 400);

    // A closing cut-scene looks where it wants.
    guests.isPlaying = true;
    map().camera().bindViewToPoint({1000, 100});
    map().addVictoryEntity("victoryaction1");
    steps(1);
    EXPECT_EQ(map().camera().view().x, 1000 - 568);
    // When it is over, the view is with the hero at once.
    map().bindViewToCurrentPlayer();
    // One step is enough to reach 400 here, whereas the first time the view glided there. A glide
    // after the cut-scene would fail this check.
    steps(1);
    EXPECT_EQ(map().victioryArmature->x() - map().camera().view().x, 400);
}

}  // namespace
}  // namespace game

/*
 * Checks how doors, traps and people on a map answer to the hero. A door has to be opened by the
 * server; while the hero stands in it he fades, and then the change of map is asked for or a town
 * screen opens. Death, an open screen or a cut-scene that is due holds this up, and stepping out
 * makes the door ready again. Further tests cover the arrow that shows the way, traps, taps on
 * people and walking to somebody who arrives late. The tests push server messages, move the hero
 * and count requests and screens.
 */
#include "src/world/entity/FightEvents.h"
#include "src/world/story/ClickEntityMgr.h"
#include "src/world/story/FindWay.h"
#include "src/world/story/FindWayMgr.h"
#include "tests/support/StepUntil.h"
#include "tests/world/scene/OnMap.h"

namespace game {
namespace {

using engine::Point;

class DoorsTest : public OnMap {
protected:
    static constexpr int ChapterDoor = 18030001;
    static constexpr int WorldMapDoor = 18030003;

    void open(int door) { push(protocolno::COMMON_ACTIVE_DOOR, Value::list({door})); }
    // Three seconds are enough for an open door to fade him and send its request. The door must
    // belong to the map shown, since its point is taken without a check.
    void standIn(int door) {
        hero().setPosition(the<SceneMgr>().getPointByDoorId(door).value());
        pass(3);
    }
    // Leaves the door for 0.6 seconds, long enough for it to notice and be ready for another
    // visit.
    void stepOut() {
        hero().setPosition({1000, 100});
        pass(0.6);
    }
    std::vector<Value> changes() { return sentOf(protocolno::COMMON_SCENE_CHANGE); }
};

TEST_F(DoorsTest, AnOpenDoorFadesTheHeroAndAsksForItsMapOnce) {
    showMap(Slope);
    listenTo(fight::DoorEntered);
    standIn(SlopeDoor);
    EXPECT_EQ(guests.timesTold(fight::DoorEntered), 0);

    open(SlopeDoor);
    while (guests.timesTold(fight::DoorEntered) == 0) steps(1);
    EXPECT_EQ(guests.timesTold("stick"), 1);
    // He has faded out by now, but the request is still to come. Stepping out here calls it off,
    // so the second visit sends the only one.
    pass(1);
    EXPECT_EQ(hero().display().opacity(), 0);
    EXPECT_EQ(hero().shadow()->opacity(), 0);
    EXPECT_TRUE(changes().empty());
    stepOut();
    standIn(SlopeDoor);
    EXPECT_EQ(changes(), std::vector{Value::table({{"map_id", SlopeTop}})});
    EXPECT_EQ(hero().display().opacity(), 255);
    stepUntil([] { return !map().uiMain->children().empty(); });
}

TEST_F(DoorsTest, WhoIsThrownBackOutOfADoorIsSeen) {
    showMap(Slope);
    open(SlopeDoor);
    hero().setPosition(the<SceneMgr>().getPointByDoorId(SlopeDoor).value());
    pass(1);
    EXPECT_EQ(hero().display().opacity(), 0);
    // As a blow does.
    hero().stopDisplay();
    // He is visible again at once, with no step in between, so the opacity has to be restored by
    // stopDisplay itself.
    EXPECT_EQ(hero().display().opacity(), 255);
}

TEST_F(DoorsTest, WhoFallsInADoorGoesThroughWhenHeHasRisen) {
    const auto fall = [this] {
        push(protocolno::COMMON_PLAYER_HP, Value::list({Value::list({playerId, 0})}));
    };
    const auto rise = [this] {
        // Read when he rises, so the record brings him back on the spot where he fell, inside the
        // door.
        const Point place = hero().position();
        push(protocolno::COMMON_SCENE_REBIRTH_PLAYER, playerRecord(playerId, place.x, place.y));
    };
    for (const bool isOpenBefore : {false, true}) {
        SCOPED_TRACE(isOpenBefore);
        // Both rounds share one log of requests, so that of the first is emptied before the second
        // counts.
        sent.clear();
        showMap(Slope);
        hero().setPosition(the<SceneMgr>().getPointByDoorId(SlopeDoor).value());
        if (isOpenBefore) open(SlopeDoor);
        pass(0.5);
        fall();
        if (!isOpenBefore) open(SlopeDoor);
        pass(5);
        EXPECT_TRUE(changes().empty());
        rise();
        pass(3);
        EXPECT_EQ(changes().size(), 1u);
    }
}

TEST_F(DoorsTest, ADoorWhoseChangeWasRefusedCanBeTriedAgain) {
    server->refuse(protocolno::COMMON_SCENE_CHANGE, msgno::FAILED);
    showMap(Slope);
    open(SlopeDoor);
    standIn(SlopeDoor);
    // He has not left the door in between, so being put there again is no new visit.
    standIn(SlopeDoor);
    EXPECT_EQ(changes().size(), 1u);
    stepOut();
    standIn(SlopeDoor);
    EXPECT_EQ(changes().size(), 2u);
    // Who fights by himself does not think of stepping out.
    pass(10);
    EXPECT_EQ(changes().size(), 3u);

    server->refuse(protocolno::COMMON_SCENE_CHANGE, msgno::SUCCESS);
    stepOut();
    standIn(SlopeDoor);
    // The change was accepted this time but entering the map failed. That too must make the door
    // ready: the visit before brought the fourth request, the next brings the fifth.
    push(protocolno::COMMON_ENTER_GAME, {}, msgno::FAILED);
    stepOut();
    standIn(SlopeDoor);
    EXPECT_EQ(changes().size(), 5u);
}

TEST_F(DoorsTest, ADoorOpensOnceForWhoeverComesThroughItAtWhateverSpeed) {
    showMap(Town);
    open(WorldMapDoor);
    const auto goTo = [this](float goal, float stride) {
        while (hero().x() != goal) {
            const float left = goal - hero().x();
            // The last stride is cut to what is left, so he lands exactly on the goal and the loop
            // ends. From 900 to 20 at 30 a step that is 29 full strides and one of 10.
            hero().setX(hero().x() + std::clamp(left, -stride, stride));
            steps(1);
        }
        pass(3);
    };
    std::size_t times = 0;
    // The slowest pace takes hundreds of steps, and at 900 a step he crosses the 880 points at
    // once. Each arrival opens one screen, and each way back opens none.
    for (const float pointsAStep : {2.0f, 7.0f, 30.0f, 170.0f, 900.0f}) {
        goTo(20, pointsAStep);
        EXPECT_EQ(screens->opened.size(), ++times) << pointsAStep;
        goTo(900, pointsAStep);
        EXPECT_EQ(screens->opened.size(), times) << pointsAStep;
    }
    // In, out and in again with only five steps at each place must count as one visit.
    for (const float place : {20.0f, 900.0f, 20.0f}) {
        hero().setX(place);
        steps(5);
    }
    pass(5);
    EXPECT_EQ(screens->opened.size(), ++times);
}

TEST_F(DoorsTest, TheArrowLeadsToTheDoorFromEitherSideAndPointsAtItInTheEnd) {
    showMap(Slope);
    open(SlopeDoor);
    // The door is told to be open twice, yet only one arrow may appear.
    open(SlopeDoor);
    const engine::Node& hud = *map().uiMain.get();
    stepUntil([&] { return !hud.children().empty(); });
    ASSERT_EQ(hud.children().size(), 1u);
    const engine::Node& arrow = *hud.children()[0];
    // Moves the camera and leaves the hero where he is, so the arrow is judged by what is in view.
    const auto lookFrom = [&](float x) {
        map().camera().bindViewToPoint({x, 100});
        steps(1);
    };
    // It is drawn pointing to the left. The door stands at 2200.
    lookFrom(1000);
    EXPECT_GT(arrow.x(), 900);
    EXPECT_EQ(arrow.scaleX(), -1);
    // The door at 2200 is now in view, 300 to the right of the middle, so the arrow stands at its
    // x and is turned by 90 degrees.
    lookFrom(1900);
    EXPECT_EQ(arrow.x(), 568 + 300);
    EXPECT_EQ(arrow.rotation(), -90);
    // Moves the layers directly. The door is then at 2200 - 2600 = -400, beyond the left edge.
    map().layers().setX(-2600);
    steps(1);
    EXPECT_LT(arrow.x(), 200);
    EXPECT_EQ(arrow.scaleX(), 1);
}

// Guards the tables, not the code: a scene outside the town with a door to another scene must have
// its arrow set.
TEST_F(DoorsTest, EveryFightThatGoesOnBehindADoorHasAnArrowToIt) {
    const Tables& tables = the<Tables>();
    for (const auto& grounds : tables.ScenesGridAndDistributeData) {
        const SceneRow& scene = *tables.TB_scene.find(grounds.id);
        for (const auto& door : grounds.doorDistributeData) {
            const bool leadsOn =
                tables.TB_door.find(door.id)->doorType == DoorRow::DoorTypeIs::scene;
            if (leadsOn && scene.scene_type != SCENE_TYPE_TOWN)
                EXPECT_TRUE(scene.arrow) << scene.id;
        }
    }
}

TEST_F(DoorsTest, WhoHasNoEnemyInSightForLongIsShownWhereTheNearestIs) {
    showMap(Bamboo);
    push(protocolno::COMMON_FLASH_BARRIER, Value::list({Value::list({7, Jar, 0, 30, 5, 0})}));
    hero().setX(2400);
    pass(6);
    EXPECT_TRUE(map().uiMain->children().empty()) << "nobody has to look for a jar";
    push(protocolno::COMMON_FLASH_MONSTER,
         Value::table({{"monster", Value::list({monsterRecord(1)})}}));
    hero().setX(2400);
    // The arrow is not shown at once: after three seconds without an enemy in sight there is still
    // none.
    pass(3);
    const engine::Node& hud = *map().uiMain.get();
    EXPECT_TRUE(hud.children().empty());
    stepUntil([&] { return !hud.children().empty(); });
    const engine::Node& arrow = *hud.children()[0];
    steps(1);
    EXPECT_LT(arrow.x(), 200);
    // With the wolf 200 points away the arrow is hidden but stays a child of the hud, so the
    // reference remains good.
    hero().setX(find("monster1")->x() + 200);
    steps(2);
    EXPECT_FALSE(arrow.isVisible());
}

TEST_F(DoorsTest, TownDoorsOpenTheirScreenOnceAVisitOrLeadOnTheWayToAGoal) {
    showMap(Town);
    open(ChapterDoor);
    open(WorldMapDoor);
    // Each visit opens the door's screen anew, so the chapter door entered twice opens it twice.
    for (const int door : {ChapterDoor, ChapterDoor, WorldMapDoor}) {
        standIn(door);
        stepOut();
    }
    const std::pair<std::string, Value> chapter{
        "UITollgate", Value::table({{"chapters", Value::list({18000001})}})};
    EXPECT_EQ(screens->opened, (std::vector{chapter, chapter, {"UIWorldMap", {}}}));

    // The goal is here, but he steers onto the pier.
    guests.goal = Town;
    standIn(WorldMapDoor);
    stepOut();
    EXPECT_TRUE(changes().empty());
    EXPECT_EQ(screens->opened.size(), 4u);

    // With a goal on another map neither door opens a screen, and the count stays at four. The way
    // to the chapter is told, and the goal's map is asked for.
    guests.goal = 18029001;
    standIn(ChapterDoor);
    stepOut();
    standIn(WorldMapDoor);
    EXPECT_EQ(guests.timesTold("way to 18000001"), 1);
    EXPECT_EQ(changes(), std::vector{Value::table({{"map_id", 18029001}})});
    EXPECT_EQ(screens->opened.size(), 4u);
}

TEST_F(DoorsTest, ADoorWaitsUntilTheScreenThatIsOpenHasBeenRead) {
    showMap(Slope);
    open(SlopeDoor);
    screens->show<engine::Node>("UIBag");
    standIn(SlopeDoor);
    EXPECT_EQ(hero().display().opacity(), 255);
    screens->closeAll();
    pass(0.5);
    EXPECT_LT(hero().display().opacity(), 255);
    // A screen that opens during the fade holds back the request as well. It goes out once the
    // screen is closed.
    screens->show<engine::Node>("UIBag");
    pass(5);
    EXPECT_TRUE(changes().empty());
    screens->closeAll();
    pass(3);
    EXPECT_EQ(changes().size(), 1u);
}

TEST_F(DoorsTest, DoorsWaitForTheCutSceneThatIsDue) {
    showMap(Slope);
    guests.duePlots = {Plots::PROCESS};
    open(SlopeDoor);
    // The reference is good only until the next map is shown, which is why nothing reads it after
    // that.
    const auto& door = static_cast<Door&>(*find("door18030103"));
    EXPECT_FALSE(door.isActive());
    guests.onPlotEnd();
    EXPECT_TRUE(door.isActive());
    showMap(Town);
    // The end of a cut-scene is told here when the map with the waiting door has already been
    // left.
    guests.onPlotEnd();
}

TEST_F(OnMap, TrapsSpringUpWhileTheHeroIsInTheirArea) {
    const auto& grounds = the<Tables>().ScenesGridAndDistributeData;
    // The search does not test for the end, so at least one ground in the tables must have this
    // trap.
    auto trapped = grounds.begin();
    while (!(*trapped).gridEventData.contains("13060011")) ++trapped;
    const TileHandler& tiles = showMap((*trapped).id).stage().ground().tiles();
    const auto barriers = countOf(ENTITYTYPE::BARRIER);
    listenTo(fight::TrapEntered);
    listenTo(fight::TrapLeft);

    const Point outside = hero().position();
    const Point inside =
        tiles.getPoint((*trapped).gridEventData.at("13060011")[0], POINTTYPE::CENTER);
    hero().setPosition(inside);
    // The trap's interval and a little more, after which exactly one new barrier must be there.
    pass(the<Tables>().TB_barrier.find(13060011)->attackInterval + 0.7);
    EXPECT_EQ(countOf(ENTITYTYPE::BARRIER), barriers + 1);
    // He still stands in the area, but a hidden hero no longer sets off the trap, and its barrier
    // goes.
    hero().setAllVisible(false);
    pass(4);
    EXPECT_EQ(countOf(ENTITYTYPE::BARRIER), barriers) << "in the middle of a cut-scene";
    hero().setPosition(outside);
    pass(1.1);
    // Told once each for the whole visit, with the trap's id after the name of the event.
    EXPECT_EQ(guests.timesTold(fight::TrapEntered + std::string(" 13060011")), 1);
    EXPECT_EQ(guests.timesTold(fight::TrapLeft + std::string(" 13060011")), 1);
}

TEST_F(OnMap, ATapAsksWhatSomebodyHasToSayWhenItBeginsAndEndsOnHim) {
    showMap(Town);
    push(protocolno::COMMON_FLASH_NPC,
         Value::list({Value::list({1, Carver}), Value::list({2, Carver + 1})}));
    hero().setX(1000);
    steps(2);
    const Npc& carver = *the<SceneMgr>().getNpcById(Carver);
    // A point 60 above his own origin, so that the tap lands on his body. It is reckoned once, so
    // neither he nor the view may move afterwards.
    const Point onCarver = carver.toWorld({0, 60});
    const Point onOther = find("npc2")->toWorld({0, 60});
    const Point sky{568, 600};
    ClickEntityMgr& picker = the<ClickEntityMgr>();

    // A touch that begins on nobody is not taken, and ending it on the carver does not count as a
    // tap on him.
    EXPECT_FALSE(picker.onTouchBegan(sky));
    EXPECT_FALSE(picker.onTouchEnded(onCarver));
    // The tap that counts comes last, so the check at the top of the loop shows that the first two
    // endings sent nothing.
    for (const Point end : {onOther, sky, onCarver}) {
        EXPECT_TRUE(sentOf(protocolno::COMMON_SCENE_QUERY_NPC).empty());
        EXPECT_TRUE(picker.onTouchBegan(onCarver));
        EXPECT_EQ(carver.display().color(), (engine::Color{180, 180, 180}));
        EXPECT_TRUE(picker.onTouchMoved(end));
        // He is white just when the finger is off him, and darkened again when it comes back.
        EXPECT_EQ(carver.display().color() == colors::White, end != onCarver);
        EXPECT_TRUE(picker.onTouchEnded(end));
        EXPECT_EQ(carver.display().color(), colors::White);
    }
    EXPECT_EQ(sentOf(protocolno::COMMON_SCENE_QUERY_NPC),
              std::vector{Value::table({{"npc_id", Carver}, {"open_ui", 1}})});

    EXPECT_TRUE(picker.onTouchBegan(onCarver));
    // From here on the carver's reference must not be used. The picker still takes the end of the
    // touch but sends no second request.
    map().stage().removeEntity(carver.entityId);
    EXPECT_TRUE(picker.onTouchEnded(onCarver)) << "he has gone meanwhile";
    EXPECT_EQ(sentOf(protocolno::COMMON_SCENE_QUERY_NPC).size(), 1u);
}

TEST_F(OnMap, WhoeverSetsOutToSomebodyWhoHasNotComeYetMeetsHim) {
    // This test needs the real way finder, so it is lent as the service before the map is shown.
    engine::Services::lend<WayFinder>(the<FindWayMgr>());
    showMap(Town);
    the<FindWayMgr>().setFindWayData(
        {.targetType = TaskWayData::Type::Npc, .targetSceneId = Town, .npcId = Carver});
    FindWay::toFindTargetAction();
    // There is nobody to walk to yet, so the hero stays where he is, and the goal is kept until
    // the carver appears.
    EXPECT_EQ(hero().state, ROLESTATE_STAND);
    push(protocolno::COMMON_FLASH_NPC, Value::list({Value::list({1, Carver})}));
    pass(20);
    ASSERT_FALSE(screens->opened.empty());
    EXPECT_EQ(screens->opened[0].first, "UIFindNpc");
}

}  // namespace
}  // namespace game

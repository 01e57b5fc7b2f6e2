/*
 * Plays fights, town visits and duels while chosen server messages are dropped, changed or held
 * back, and checks that the player still finds a way on. A test logs in, gives the practice server
 * a courier that decides what is delivered, brings about the moment at which the message would
 * matter, and then drives the screens by script. The courier stays in force until another is set,
 * so lose({}) marks the point from which the server is heard again.
 */
#include <set>

#include "tests/ui/guide/Guided.h"

namespace game {
namespace {

using namespace protocolno;

class DeadEndLongTest : public Guided {
protected:
    static constexpr int FirstFight = 18110001;

    /// Up to where the thieves have come.
    void beginFirstFight() {
        logInBeforeFirstFight();
        enterLevel(FirstFight);
        followFirstSteps();
    }

    void followFirstSteps() {
        // The last line fixes where the tests start from: the fight is under way and still shows
        // no btnBack, so a way out has to turn up later.
        play(R"(
            wait for text 按住摇杆
            hold d 1.4
            wait for text 按 A 出手
            tap buttonA
            wait for text 连按四下
            wait 3
            expect no btnBack)");
    }

    // An empty list of deliveries drops a message, and one entry passes it on unchanged. The set
    // is captured by value because the courier is used after this call has returned. A further
    // call replaces the set instead of adding to it.
    void lose(const std::set<int>& numbers) {
        server->setCourier([numbers](const Value& message) {
            std::vector<practice::Server::Delivery> deliveries;
            if (!numbers.contains(whole(message["m"]))) deliveries.push_back({message});
            return deliveries;
        });
    }

    /// For ten seconds, whoever comes.
    void slay() {
        // The condition counts its own calls: it is false 400 times and true at the 401st, so ten
        // seconds means 40 calls a second.
        int steps = 400;
        slayUntil([&steps] { return --steps < 0; });
    }
    // Needs no monster, so he can be made to fall while the AI is held.
    static void fall() { hero().updateInfoInstance.addHurt(1e7); }
};

TEST_F(DeadEndLongTest, TheFirstFightCanBeLeftWhicheverNewsIsLost) {
    const auto win = [this] { slay(); };
    // The offer to get up must still arrive here, or there would be no button to tap; what gets
    // lost is the answer to the tap.
    const auto getUp = [this] {
        fall();
        play("tap resurgenceBtn");
    };
    // Each case pairs the lost messages with the deed after which the client would be waiting for
    // them.
    const std::pair<std::set<int>, std::function<void()>> faults[] = {
        {{COMMON_MONSTER_HP, COMMON_ECTYPE_COMPLETE, COMMON_ECTYPE_RESULT}, win},
        {{COMMON_FLASH_MONSTER}, win},
        {{COMMON_ECTYPE_COMPLETE, COMMON_ECTYPE_RESULT}, win},
        {{COMMON_SCENE_CAN_RESURGENCE}, fall},
        {{COMMON_PLAYER_HP, COMMON_SCENE_CAN_RESURGENCE}, fall},
        {{COMMON_SCENE_REBIRTH_PLAYER}, getUp}};
    for (const auto& [lost, deed] : faults) {
        // A std::set is sorted, so the case is named after its lowest number.
        SCOPED_TRACE(nameOf(*lost.begin()));
        beginFirstFight();
        // The monsters rest until the end of this round, so nothing but the deed moves the fight
        // on during the long wait.
        const Minds::Hold quiet = the<AiMgr>().hold();
        // The fight may have been won on the server last time, and is fought only once.
        const Value copies = truth("copies");
        // Starts after the entry and the first steps, which need their messages.
        lose(lost);
        deed();
        play("patience 40\n wait for text 战斗没有进展\n tap btnBack\n tap BtnConfirm");
        awaitTown();
        // Lifted once he is in town, so the leaving itself has worked under the loss.
        lose({});
        setTruth("copies", copies);
    }
}

TEST_F(DeadEndLongTest, ANewcomerMayTakeHisTimeAtEveryTurnOfTheFirstFight) {
    // Forty seconds is also the patience with which other tests wait for a question to come up, so
    // silence for that long means that none is asked of him.
    const auto idle = [this] { play("wait 40\n expect no btnBack\n expect no UIConfirm"); };
    logInBeforeFirstFight();
    enterLevel(FirstFight);
    idle();
    followFirstSteps();
    const Minds::Hold quiet = the<AiMgr>().hold();
    // One point on either side: the fight has begun, but nobody has fallen.
    hero().updateInfoInstance.addHurt(1);
    the<SceneMgr>().getEntitiesByType(ENTITYTYPE::MONSTER).front()->updateInfoInstance.addHurt(1);
    idle();
    fall();
    idle();
    play("tap resurgenceBtn");
    idle();
    slayUntil([] { return isOpen("UILevelClearing"); });
    idle();
}

TEST_F(DeadEndLongTest, ADungeonCanBeLeftBehindShutDoorsAndByTheDead) {
    const auto levels = the<Tables>().TB_gamelevel.byId();
    // A dungeon with more than one map has doors between them.
    const auto withDoors = std::ranges::find_if(
        levels, [](const GamelevelRow* level) { return level->levelID.size() > 1; });
    ASSERT_NE(withDoors, levels.end());
    // Without the first message the door stays shut after the monsters are slain; without the
    // second the dead hero gets no offer to rise. Unlike in the first fight, btnBack is there to
    // be tapped in both cases.
    const std::pair<int, std::function<void()>> faults[] = {
        {COMMON_ACTIVE_DOOR, [this] { slay(); }}, {COMMON_SCENE_CAN_RESURGENCE, fall}};
    logInAsHero(60);
    for (const auto& [lost, deed] : faults) {
        enterLevel((*withDoors)->fubenID);
        lose({lost});
        deed();
        play("wait 5\n tap btnBack\n tap BtnConfirm");
        awaitTown();
        lose({});
    }
}

TEST_F(DeadEndLongTest, AHeroWhoseRecordAndGearWereNeverToldWalksOn) {
    logIn("旁人");
    lose({PLAYER_UPDATE_BASIC, PLAYER_GET_EQUIP_DATA});
    // Emptied by hand, so that 小梅 can't get by on what the first login has left in DTRole.
    the<DTRole>().profession = 0;
    the<DTRole>().mBodyGrid.clear();
    logIn("小梅");
    lose({});
    // An update with nothing but money: his profession is still untold, and yet he must have a
    // speed and be able to open both screens.
    push(PLAYER_UPDATE_BASIC, Value::table({{"money", 7}}));
    EXPECT_GT(hero().speed, 0);
    play("open UIRole\n wait 1\n open UIBag\n wait 1");
}

TEST_F(DeadEndLongTest, WhoNeverHearsThatHeHasLeftTheTownGetsOnByTheWorldMap) {
    logInAsHero(20);
    lose({COMMON_ENTER_GAME});
    play("open UITollgate\n tap tiaozhanBtn\n wait 40");
    // The journey by the map ends with the same message, so the loss has to be over before he sets
    // out.
    lose({});
    play("tap tollgate_back_btn\n open UIWorldMap\n tap tingchao\n tap text 确定");
    ASSERT_TRUE(passUntil([] { return the<SceneMgr>().getSceneId() == 18029001; }));
    awaitTown();
    play("open UITollgate\n tap tiaozhanBtn\n wait for btnAutoFight");
}

TEST_F(DeadEndLongTest, WhoStandsInATownThatThisClientDoesNotKnowIsAskedWhetherToGo) {
    logInAsHero(20);
    // Wherever he asks to go, the server has him there.
    server->setCourier([](Value message) -> std::vector<practice::Server::Delivery> {
        if (whole(message["m"]) == COMMON_ENTER_GAME) message.at("p").set("map_id", 404);
        return {{message}};
    });
    play(R"(
        open UIWorldMap
        tap tingchao
        tap text 确定
        patience 40
        wait for text 还在等待服务器
        picture unknown-town.png
        tap BtnConfirm
        wait for UILoginEnter)");
}

TEST_F(DeadEndLongTest, TheEndOfAFightThatWasNeverSeenDoesNotCoverTheTownForGood) {
    logInAsHero(20);
    lose({COMMON_ENTER_GAME});
    play("open UITollgate\n tap tiaozhanBtn\n wait 1");
    // The result is pushed by hand while the client, which missed the entry, still shows the town.
    push(COMMON_ECTYPE_RESULT, Value::table({{"time", 15}}));
    play("patience 40\n tap resceneBtn\n wait for text 还在等待服务器");
}

TEST_F(DeadEndLongTest, WhoWaitsForHisTeamMayGoAndNeedNot) {
    logInAsHero(20);
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        // The second figure is a delay in seconds. Within these 70 the question must come, be
        // declined and come again; then the fight begins and must take the open question away by
        // itself.
        return {{message, whole(message["m"]) == COMMON_FIRST_IN_SCENE ? 70.0 : 0}};
    });
    play(R"(
        open UITollgate
        tap tiaozhanBtn
        patience 40
        wait for text 还在等待服务器
        picture waiting.png
        tap BtnCancel
        wait until gone UIConfirm
        wait for text 还在等待服务器
        wait for btnAutoFight
        expect no UIConfirm)");
}

TEST_F(DeadEndLongTest, AnAnswerThatComesAfterItsSceneAsksNobodyInTheNextFight) {
    enterQuietly();
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        // The answer to his leaving is 4 seconds late, so it can arrive when he is already
        // elsewhere. The 35 seconds in the next fight outlast it by far.
        return {{message, whole(message["m"]) == COMMON_SCENE_CHANGE ? 4.0 : 0}};
    });
    play("tap btnBack\n tap BtnConfirm");
    awaitTown();
    enterQuietly();
    play("wait 35\n expect no UIConfirm");
}

TEST_F(DeadEndLongTest, WhoGivesUpAFloorAndHearsNoResultCanLeave) {
    enterQuietly();
    lose({MAZE_TIME_OUT_RESPONSE, MAZE_PASS});
    // The labyrinth's screen must have closed by itself after 16 seconds, and the usual way out
    // must work after that.
    play(R"(
        open UILabyrinthTime
        tap btn_back
        wait 16
        expect no UILabyrinthTime
        tap btnBack
        tap BtnConfirm)");
    awaitTown();
}

TEST_F(DeadEndLongTest, ADuelOfWhichNothingIsHeardCanBeLeft) {
    logInAsHero(40);
    lose({COMMON_SCENE_ARENA_RIVAL, COMMON_SCENE_ARENA_RESULT});
    play("tap jingjichang\n tap rival 5\n tap btnStart");
    awaitFight();
    // Five minutes may pass without a question, as a duel can be long; it has to come in the 40
    // seconds after that. Once he has confirmed, it must not follow him to the login screen.
    play("wait 300\n expect no UIConfirm\n patience 40\n wait for text 还在等待服务器");
    play("tap BtnConfirm\n wait for UILoginEnter\n wait 1\n expect no UIConfirm");
}

}  // namespace
}  // namespace game

/*
 * Plays the labyrinth through its screens against a practice server: floors are entered, won, lost
 * and fought again, time is bought, and the lists are read. Short scripts given to play() tap and
 * wait as a player would, and the results are read from texts, tables and managers. The fixture's
 * constructor logs a hero in first. Where an answer has to be late, lost or refused, a test sets
 * the server up before the tap that asks for it.
 */
#include "engine/widget/ListView.h"
#include "src/state/challenges/UILabyrinthMgr.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class LabyrinthTest : public Challenger {
protected:
    LabyrinthTest() { logInAsHero(60); }

    static engine::ListView& list(const char* name) {
        return static_cast<engine::ListView&>(part(name));
    }
    // Ends in a running fight on scene 18025001. The sent message is checked before the fight is
    // awaited, so a wrong entry is reported as such.
    void enterFirstFloor() {
        play(R"(
            tap meiritiaozhan
            tap img_item_3
            wait for text 将要挑战
            tap btn_challenge
            expect sent MAZE_LOGIN_IN_LEV {"maze_lev": 1, "chapter_id": 18025001}
        )");
        awaitFight();
    }
};
// A suite name of its own lets a filter pick or skip the tests that go into a fight.
class LabyrinthLongTest : public LabyrinthTest {};

TEST_F(LabyrinthLongTest, FloorAfterFloorIsWonAndTheScreenComesBackOnce) {
    enterFirstFloor();
    slayUntil([] { return isOpen("UILabyrinthWin"); });
    play("expect panel_reward\n tap btn_next");
    ASSERT_TRUE(passUntil([] { return the<SceneMgr>().getSceneId() == 18025002; }));
    slayUntil([] { return isOpen("UILabyrinthWin"); });
    // Both taps fall before the slow server has answered. The second must not bring another
    // screen, which the count of one below would show.
    play("server slow\n tap btn_back\n tap btn_back\n server good");
    awaitTown();
    play("wait for UILabyrinth");
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
    EXPECT_EQ(textOf("lb_nextNb"), "3");
    EXPECT_NE(textOf("lb_total"), "0");
}

TEST_F(LabyrinthLongTest, AFloorWonInTheMorningOpensNoNextOne) {
    // The floor is entered ten seconds before five o'clock and won after it, so the win no longer
    // counts for the new day and btn_next has to be shut.
    play("server time 2030-01-04 04:59:50");
    enterFirstFloor();
    play("server time 2030-01-04 05:00:10");
    slayUntil([] { return isOpen("UILabyrinthWin"); });
    EXPECT_TRUE(passUntil([] { return !part("btn_next").isTouchEnabled(); }));
}

TEST_F(LabyrinthLongTest, TimeCanBeBoughtWhileNobodyFightsAndGivingUpLosesTheFloor) {
    enterFirstFloor();
    // Steps the server by single seconds, then waits for the screen: 120 steps use up the first
    // time, 60 the time that was bought.
    const auto runOutOfTime = [this](int seconds) {
        for (int second = 0; second < seconds; ++second) server->step(1);
        play("wait for UILabyrinthTime");
    };
    play("tap btnBack\n expect UIConfirm");
    runOutOfTime(120);
    EXPECT_FALSE(the<AiMgr>().getRunState());
    play("server sets gold 0\n wait 3.1\n expect no UIConfirm\n expect labCost");
    EXPECT_EQ(textOf("lb_time"), "8");
    play("tap btn_anew\n wait for text " + msgno::get_content(msgno::SCENE_NOT_GOLD));
    // Gold is set to exactly the price on the label, so 0 is left only if the server charges what
    // the screen shows.
    play("server sets gold " + textOf("labCost") +
         "\n tap btn_anew\n wait until gone UILabyrinthTime");
    EXPECT_EQ(truth("basic")["gold"].whole(), 0);
    EXPECT_TRUE(the<AiMgr>().getRunState());

    runOutOfTime(60);
    play(R"(
        tap btn_back
        expect sent MAZE_TIME_OUT_RESPONSE {"ret": 0, "scene_id": 18025001}
        wait for text 距离下一奖励关卡还有4层
        wait 0.1
        expect no UILabyrinthTime
    )");
    EXPECT_FALSE(the<AiMgr>().getRunState());
    play("tap btn_back");
    awaitTown();
    play("expect no UILabyrinth");
}

TEST_F(LabyrinthTest, MoreTimeCostsWhatItsOwnFloorAsks) {
    // With another floor priced at 999, a lookup that takes the wrong row would show that number.
    addRows(the<Tables>().TB_maze, "id | cost_gold\n18025999 | 999");
    play("server pushes MAZE_TIME_OUT {\"scene_id\": 18025001}\n wait for labCost");
    EXPECT_EQ(textOf("labCost"), std::to_string(the<Tables>().TB_maze.find(18025001)->cost_gold));
}

TEST_F(LabyrinthTest, OnlyTheSceneAnswersAnEntryUnlessItIsRefused) {
    // The first entry stays unanswered and 25 seconds later there is still no complaint. The
    // second is refused with 2, and that has to be shown.
    play(R"(
        open UILabyrinth
        wait for text 将要挑战
        server silent
        tap btn_challenge
        wait 0.2
        server good
        patience 30
        wait 25
        expect no text 服务器没有回应
        server answers MAZE_LOGIN_IN_LEV 2
        tap btn_challenge
        wait for text 失败
    )");
}

TEST_F(LabyrinthLongTest, ATimeOutsAnswerIsKnownByItsNumberAlone) {
    enterFirstFloor();
    server->setCourier([](Value message) -> std::vector<practice::Server::Delivery> {
        const auto number = message["m"].whole();
        // The new time stands in the answer.
        if (number == protocolno::COMMON_ECTYPE_OVER_TYPE) return {};
        if (number == protocolno::MAZE_TIME_OUT_RESPONSE) message.set("g", {});
        return {{message}};
    });
    for (int second = 0; second < 121; ++second) server->step(1);
    play("wait for UILabyrinthTime\n tap btn_anew\n wait until gone UILabyrinthTime");
    // The fields have two digits each, so comparing the texts as strings orders them by time:
    // "00:00:58" sorts before "00:01:00".
    EXPECT_LE(partOf(&hud(), "typeTime")->shownText(), "00:01:00");
}

TEST_F(LabyrinthTest, EachFloorSaysHowItStandsAndOnlyTheNextCanBeEntered) {
    // Floor 2 was passed today and floor 4 at some time, so 3 is next. The entry "99" lies beyond
    // the last floor, 40, and must not add to the list.
    play(R"(
        open UILabyrinth
        wait for text 将要挑战
        server pushes MAZE_UPDATE {"today_lev": 2, "history_lev": 4, "maze": {"2": [0, 1, 205], "99": [1, 1, 1]}}
        wait 0.2
    )");
    EXPECT_EQ(list("lv_labyrinth").items().size(), 8u);
    play("tap btn_left");
    EXPECT_EQ(textOf("lb_maxGrade"), "205");
    EXPECT_TRUE(partOf(&part("details"), "img_dodge")->isVisible());
    EXPECT_FALSE(partOf(&part("details"), "img_dirbble")->isVisible());
    // Five taps lead from floor 2 to floors 3 to 7: 3 is next, 4 was passed but not today, 5 to 7
    // were never passed. The view then holds 3 to 7 out of 8, so it has moved by 2 of 3 possible
    // places, which is 200/3 percent.
    for (const char* result : {"将要挑战", "今天未通关", "从未通关", "从未通关", "从未通关"}) {
        play("tap btn_right");
        EXPECT_EQ(textOf("lb_maxGrade"), result);
    }
    // The seventh floor has pulled the third to the left edge.
    EXPECT_NEAR(list("lv_labyrinth").percent(), 200.0 / 3, 0.1);
    play("tap btn_challenge\n wait for text 请通关上一层\n expect unsent MAZE_LOGIN_IN_LEV");
    play("tap text 第3层");
    EXPECT_EQ(textOf("lb_maxGrade"), "将要挑战");
    // Below the last floor there is no next one, so it stays chosen.
    play(R"(
        server pushes MAZE_UPDATE {"today_lev": 40, "history_lev": 40}
        wait 0.2
        tap btn_challenge
        expect sent MAZE_LOGIN_IN_LEV {"maze_lev": 40}
    )");
}

TEST_F(LabyrinthTest, ARefusedFetchClosesTheScreenAndAfterAPayTheNextIsCountedDownTo) {
    play(R"(
        server answers MAZE_GET_DATA 2
        open UILabyrinth
        wait until gone UILabyrinth
        server answers MAZE_GET_DATA 0
        open UILabyrinth
    )");
    // His power may change before its floors are told.
    the<NotifyMgr>().push(DTRole::POWER_CHANGED);
    play(R"(
        wait for text 将要挑战
    )");
    auto& payAt = the<UILabyrinthMgr>().MazeData->rewardAt;
    // 90091 seconds are 86400 + 3600 + 60 + 31: one day, one hour, one minute, and 31 seconds to
    // spare so that the minute still holds when the screen has opened.
    const Time next = std::exchange(payAt, getSystemTime() + 90091);
    play("tap btn_back\n wait 0.1\n open UILabyrinth\n expect text 1天1小时1分钟");
    payAt = getSystemTime() - 90091;
    play("tap btn_back\n wait 0.1\n open UILabyrinth\n wait 0.2");
    EXPECT_NEAR(the<UILabyrinthMgr>().MazeData->rewardAt, next, 5);
}

TEST_F(LabyrinthTest, SweepsDownToTheDeepestFloorAndHasItsListsToRead) {
    play("open UILabyrinth\n wait for text 将要挑战\n tap btn_automate\n wait for UILabyrinthAuto");
    ASSERT_EQ(list("lv_auto").items().size(), 8u);
    EXPECT_EQ(list("lv_auto").item(4)->contentSize().height, 80);
    play("tap 20 20\n wait until gone UILabyrinthAuto\n tap btn_automate\n wait for text " +
         msgno::get_content(msgno::MAZE_NOT_AUTO));
    play(R"(
        tap btn_award
        wait for text 4—10名
        expect text ,金币*200000
        tap closeBtn
        tap btn_explain
        wait for text 每5层有一个BOSS
        tap closeBtn
        tap btn_ranking
        wait for lb_name
    )");
    EXPECT_GT(std::atoi(textOf("lb_myRank").c_str()), 0);

    // It is shown whatever its code.
    server->setCourier([](Value message) -> std::vector<practice::Server::Delivery> {
        if (message["m"].whole() == protocolno::MAZE_GET_RANKING) message.set("r", {});
        return {{message}};
    });
    play("tap closeBtn\n tap btn_ranking\n wait for lb_name");
}

TEST_F(LabyrinthTest, AWinThatComesInTownShowsItsFeatsAndCanBeClosed) {
    the<UIMgr>().openConfirm("提示", {.textContent = "还要吗"});
    play(R"(
        server pushes MAZE_PASS {"win": 1, "maze_lev": 40, "point": [120, 60, 40, 0, 20]}
        wait for text + 20分
        expect img_dirbble
        expect img_dodge_h
        expect no panel_reward
        wait until gone UIConfirm
    )");
    EXPECT_FALSE(part("btn_next").isTouchEnabled());
    // The win was pushed while he stood in town, so closing its screen must not ask for a change
    // of scene.
    play("tap btn_back\n wait until gone UILabyrinthWin\n expect unsent COMMON_SCENE_CHANGE");
    play(R"(
        server pushes MAZE_PASS {"win": 1, "maze_lev": 5, "reward": [[14020541, 137], [14110041, 238]]}
        wait for text 137
        expect text 238
    )");
}

TEST_F(LabyrinthLongTest, AFloorCanBeFoughtAgainAfterALossAndAfterAWin) {
    enterFirstFloor();
    fall();
    // The loss starts the first round, and the win that ends it starts the second.
    for (const std::string end : {"UILabyrinthFail", "UILabyrinthWin"}) {
        play("wait for " + end + "\n tap btn_anew\n wait until gone " + end);
        play("wait until gone UILoading\n wait 1");
        EXPECT_EQ(the<SceneMgr>().getSceneId(), 18025001);
        slayUntil([] { return isOpen("UILabyrinthWin"); });
    }
}

}  // namespace
}  // namespace game

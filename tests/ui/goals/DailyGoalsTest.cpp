/*
 * Tests the daily goals screen: its progress, its rewards and boxes, and what happens when the day
 * changes while it is open. Goals are fulfilled directly on the server's role, after which a tap
 * on TouchBodyLayer opens the screen and fetches the list. Several tests set the server's clock to
 * ten seconds before midnight and then hold, replace or await messages across the change. The last
 * test needs no screen and checks how DailyGoals reads a raw message.
 */
#include <algorithm>

#include "engine/data/Json.h"
#include "practice/quests/Goals.h"
#include "src/tables/Tables.h"
#include "src/ui/goals/DailyGoals.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

class DailyGoalsTest : public ScreenTest {
protected:
    // Fulfils a goal without playing it, by noting its kind of deed as many times as the server's
    // table demands. The goal must have a row there, since the lookup is used unchecked.
    void reach(int goal) {
        const TodaytargetRow& row = *server->tables().TB_todaytarget.find(goal);
        const auto deed = static_cast<practice::Goal>(row.target_type);
        for (int time = 0; time < row.amount; ++time) noteGoal(role(), deed);
    }
};

TEST_F(DailyGoalsTest, AClaimedGoalOpensABox) {
    logInAsHero(30);
    for (const int goal : {4, 6}) reach(goal);
    // A single deed leaves the story goal at 1 of its amount, which the script reads as partial
    // progress.
    noteGoal(role(), practice::Goal::StoryCleared);
    play(R"(
        wait for RewardNumber
        tap TouchBodyLayer
        wait for text 1/{TB_todaytarget 1 amount}
        expect no BoxClose
        tap BoxGrey 1
        tap ConfirmBtn
        tap BoxGrey 2
        picture goals-box.png
    )");
    // The second box was the last one tapped, so the list must hold as many items as the second
    // reward row.
    EXPECT_EQ(partOf<engine::ListView>(scene, "RewardList")->items().size(),
              the<Tables>().TB_todaytargetar.find(2)->reward.size());
    play(R"(
        tap ConfirmBtn
        tap text {TB_todaytarget 1 name}
        expect text {TB_todaytarget 1 content}
        picture goals-detail.png
        tap ConfirmBtn
        tap GetRewardBtn 2
    )");
    const TodaytargetRow& strengthening = *the<Tables>().TB_todaytarget.find(4);
    play("wait for text 获得金钱奖励x" + std::to_string(strengthening.reward));
    play("expect text 获得活跃点奖励x" + std::to_string(strengthening.active_point));
    play("expect no text 你获得了");
    play(R"(
        wait 3.5
        picture goals.png
        tap BoxClose
        wait for BoxOpen
        expect text 获得物品奖励: 
        tap GetRewardBtn
        wait until gone GetRewardBtn
        tap btnClose
        wait until gone RewardNumber
        tap TouchBodyLayer
        wait for BoxOpen
    )");
}

TEST_F(DailyGoalsTest, ExperienceAndBoundIngotsAreNamedWhenTheyArePaid) {
    // Replaces the client's rows so that one goal pays exp and the other boundGold. The second
    // button then has to announce 9 bound ingots and the first 7 experience, each with its own
    // wording.
    the<Tables>().TB_todaytarget.read(R"(
id | target_type | amount | reward | reward_type
4  | 5           | 3      | 7      | exp
6  | 8           | 1      | 9      | boundGold
)");
    logInAsHero(30);
    for (const int goal : {4, 6}) reach(goal);
    play(R"(
        tap TouchBodyLayer
        tap GetRewardBtn 2
        wait for text 获得绑定元宝奖励x9
        tap GetRewardBtn
        wait for text 获得经验奖励x7
    )");
}

TEST_F(DailyGoalsTest, ARefusedOrUnansweredScreenLeavesTheStack) {
    logInAsHero(30);
    play("server answers GOAL_GET_DATA 2\ntap TouchBodyLayer\nwait 0.3");
    EXPECT_EQ(the<UIMgr>().getUICount(), 0);
    // The courier decides how often a message is delivered: an empty list loses the request for
    // the goals, and a list of one passes everything else on unchanged.
    server->setCourier([](const Value& message) {
        const bool isLost = message["m"].whole() == protocolno::GOAL_GET_DATA;
        return std::vector<practice::Server::Delivery>(isLost ? 0 : 1, {message});
    });
    // Longer patience lets the script outlast the client's own timeout, which has to end with a
    // notice and an empty screen stack.
    play("patience 25\ntap TouchBodyLayer\nwait for text 服务器没有回应");
    EXPECT_EQ(the<UIMgr>().getUICount(), 0);
}

TEST_F(DailyGoalsTest, TheGoalsOfTheNextDayComeUnderTheOpenScreen) {
    logInAsHero(30);
    // Ten seconds before midnight, so the wait of 12 in the script crosses into the next day with
    // the screen open.
    play("server time 2024-05-01 23:59:50\nwait 0.2");
    reach(6);
    play(R"(
        tap TouchBodyLayer
        wait for GetRewardBtn
        wait 12
        expect no GetRewardBtn
        expect text 23小时59分
    )");
}

TEST_F(DailyGoalsTest, AFingerOnYesterdaysListDoesNoHarm) {
    logInAsHero(30);
    play("server time 2024-05-01 23:59:50\nwait 0.2");
    for (const int goal : {4, 6}) reach(goal);
    // The finger goes down on a row of the old list and is lifted only after midnight, when the
    // list beneath it has been rebuilt.
    play("tap TouchBodyLayer\nwait for GetRewardBtn\nfinger down GetRewardBtn 2");
    // Any message that carries "vitality" is swapped for a list of one goal and one box, so the
    // row under the finger no longer exists when it is lifted.
    server->retell([](const Value& told) {
        constexpr const char* Fewer =
            R"({"time": 80000, "data": [{"goal_id": 1, "seat": 1}], "reward": {"20": 1}})";
        return told["vitality"].isNothing() ? told : *engine::readJson(Fewer);
    });
    play("wait 12\nfinger up\nexpect sent GOAL_GET_GOAL_REWARD\nexpect no GetRewardBtn");
    // The swapped message has one reward entry, hence one box; this shows that the short list was
    // really drawn.
    EXPECT_EQ(countOf("BoxGrey"), 1);
}

TEST_F(DailyGoalsTest, WhatYesterdayBroughtIsToldAndMarksNothingToday) {
    logInAsHero(30);
    play("server time 2024-05-01 23:59:50\nwait 0.2");
    for (const int goal : {4, 6}) reach(goal);
    // The two claims go out with about two seconds left and their answers are held for 4 and 6
    // seconds, so both arrive in the new day. Each reward must still be announced, the box first
    // and the money after it, but no box or goal of today may be marked as taken.
    play(R"(
        tap TouchBodyLayer
        tap GetRewardBtn 2
        wait for BoxClose
        server holds GOAL_GET_GOAL_REWARD 6
        server holds GOAL_GET_VITALITY_REWARD 4
        wait for text 0小时0分2秒
        tap GetRewardBtn
        tap BoxClose
        wait for text 23小时59分
        expect no text 获得物品奖励: 
        wait for text 获得物品奖励: 
        wait 1
        expect no BoxOpen
        expect no text 获得金钱奖励x{TB_todaytarget 6 reward}
        wait for text 获得金钱奖励x{TB_todaytarget 6 reward}
        wait 1
        expect no img_complete
    )");
}

TEST_F(DailyGoalsTest, WhatCanBeClaimedComesFirstAndTheUnknownIsLeftOut) {
    // Seat 2 comes first, then seat 1, then seat 3, and equal seats go by id, so 1 precedes 4
    // although it was sent later. Goal 99 has no row and is dropped, reward 7 adds no box and
    // leaves maxActive at 0, and the negative time becomes 0.
    const DailyGoals day = DailyGoals::of(*engine::readJson(R"({"time": -5, "data": [
        {"goal_id": 6, "seat": 3}, {"goal_id": 4, "seat": 1}, {"goal_id": 99, "seat": 2},
        {"goal_id": 2, "seat": 2}, {"goal_id": 1, "seat": 1}], "reward": {"7": 2}})"));
    std::vector<int> order;
    for (const auto& goal : day.goals) order.push_back(goal.localData->id);
    EXPECT_EQ(order, (std::vector{2, 1, 4, 6}));
    EXPECT_EQ(day.maxActive(), 0);
    EXPECT_EQ(day.time, 0);
}

}  // namespace
}  // namespace game

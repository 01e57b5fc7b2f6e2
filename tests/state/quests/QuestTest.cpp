/*
 * Plays quests against the practice server and checks how the client's quest cache lists, orders,
 * follows and pays them. Requests go through ask, whose answer has a result code under "r" and
 * data under "p"; setTruth changes what the server holds, and push sends the client a message
 * directly. A whole list replaces the cached quests, while refreshTaskData exchanges one quest for
 * its successor. Rewards are worked out on the client from the tables, and the tests compare them
 * with what the server really pays out.
 */
#include "practice/quests/Quests.h"
#include "practice/role/Purse.h"
#include "src/state/bag/DTBag.h"
#include "src/state/quests/CacheTask.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

namespace {

using Target = QuestTarget::OrderTypeIs;

// The story's beginning: somebody to talk to, and the quest after that.
constexpr int FirstQuest = 16000001;
constexpr int SecondQuest = 16000002;
constexpr int Stranger = 11000001;
// A quest of each kind.
constexpr int Side = 16010001;
constexpr int OtherSide = 16010002;
constexpr int Daily = 16020001;
constexpr int Guild = 16010101;

Value quest(int state) {
    return Value::table({{"state", state}});
}

// Quests are keyed by their id, and the entries may stand in any order, since the cache sorts them
// itself.
Value list(std::initializer_list<Value::Entry> quests) {
    return Value::table(quests);
}

}  // namespace

class QuestsTest : public Played {
protected:
    CacheTask& quests = the<CacheTask>();

    /// Asks as the quest screens do and hands on what was answered.
    Value accept(int id) {
        const Value answer = ask(protocolno::QUEST_ACCEPT, Value::list({id}));
        quests.refreshTaskData(id, answer["p"]);
        return answer;
    }
    // Passes nothing on to the cache, unlike accept. Where a test needs the payload of the answer,
    // it has to hand it over itself.
    Value handIn(int id) { return ask(protocolno::QUEST_SUBMIT, Value::list({id})); }
    // up_exp is a total, so only the difference from the experience he has is earned. For level 2
    // the row 10001001 is read. The level must have a row and must not lie below the present one,
    // or the difference would be negative.
    void riseTo(int level) {
        const auto exp = the<Tables>().TB_player_lev.find(10001000 + level - 1)->up_exp;
        practice::earn(role(), Value::table({{"exp", exp - truth("basic")["exp"].whole()}}));
        settle();
    }
    // Gives the first reward of that kind. A missing kind gives 0 just like an amount of 0, so
    // callers assert that the result is above 0 before they rely on it.
    std::int64_t amount(int questId, const std::string& kind) {
        for (const RewardPair& reward : quests.getTaskRewardTb(questId)) {
            if (reward.kind == kind) return reward.amount;
        }
        return 0;
    }
};

TEST_F(QuestsTest, TheStoryGoesOnFromQuestToQuest) {
    TestScene town;
    ASSERT_EQ(quests.getMainId(), FirstQuest);
    EXPECT_EQ(quests.getStateWithId(FirstQuest), QUEST_STATUS_AVAILABLE);
    EXPECT_EQ(quests.getLastFinishedMainTaskId(), std::nullopt);
    // On offer is not accepted: a hand-in at this point is refused.
    EXPECT_EQ(handIn(FirstQuest)["r"].whole(), msgno::QUEST_NOT_COMPLETE);

    accept(FirstQuest);
    EXPECT_EQ(quests.getStateWithId(FirstQuest), QUEST_STATUS_INCOMPLETE);
    // Talking to the stranger is what the first quest asks for, so this request completes it.
    the<GnetMgr>().send(protocolno::COMMON_SCENE_QUERY_NPC,
                        Value::table({{"npc_id", Stranger}, {"open_ui", 1}}));
    settle();
    EXPECT_EQ(quests.getStateWithId(FirstQuest), QUEST_STATUS_COMPLETE);
    // The completed main quest is left out of this count.
    EXPECT_EQ(quests.getCompleteTaskCount(), 0);

    // The first weapon is part of the reward.
    setTruth("worn", Value::table());
    const std::int64_t coins = amount(FirstQuest, "gold");
    const std::int64_t experience = amount(FirstQuest, "exp");
    // Read before the hand-in, because the reward is checked as a rise in money.
    const std::int64_t before = the<DTRole>().money;
    ASSERT_GT(coins, 0);
    handIn(FirstQuest);
    EXPECT_EQ(the<DTRole>().money, before + coins);
    EXPECT_EQ(the<DTRole>().exp, experience);
    EXPECT_EQ(quests.getMainId(), SecondQuest);
    // A second hand-in must be refused and must not pay again.
    EXPECT_EQ(handIn(FirstQuest)["r"].whole(), msgno::QUEST_NOT_COMPLETE);
    EXPECT_EQ(the<DTRole>().money, before + coins);
    logIn("小梅");
    // A side quest handed in later must not replace the last finished quest of the story, which is
    // still known after a new login.
    quests.noteSubmitted(Side);
    EXPECT_EQ(quests.getLastFinishedMainTaskId(), FirstQuest);
}

TEST_F(QuestsTest, LevelsOpenWhatWasOutOfReach) {
    setTruth("quests", Value::table());
    // The log marks the first quest as done, so only the level can keep the second one closed.
    // Both truths are set before logIn, which fetches them.
    setTruth("questLog", Value::table({{"done", Value::table({{FirstQuest, 1}})}}));
    logIn("小梅");
    EXPECT_EQ(quests.getStateWithId(SecondQuest), QUEST_STATUS_UNAVAILABLE);
    riseTo(2);
    EXPECT_EQ(quests.getStateWithId(SecondQuest), QUEST_STATUS_AVAILABLE);
}

TEST_F(QuestsTest, OneThatAsksForALevelIsDoneWithThatLevel) {
    constexpr int UpToSixty = 16010010;
    riseTo(58);
    // Placed at level 58, so that the rise to 59 shows that not just any new level completes the
    // quest.
    setTruth("quests",
             Value::table({{UpToSixty, Value::table({{"state", QUEST_STATUS_INCOMPLETE}})}}));
    riseTo(59);
    EXPECT_EQ(quests.getStateWithId(UpToSixty), QUEST_STATUS_INCOMPLETE);
    riseTo(60);
    EXPECT_EQ(quests.getStateWithId(UpToSixty), QUEST_STATUS_COMPLETE);
}

TEST_F(QuestsTest, OfIngotsAndHonourOnlyTheFirstIsPaid) {
    the<Tables>().TB_plotQuest.read(
        "refid | bindedGold | unbindedGold | honor\n"
        "1     | 0          | 50           | 10\n"
        "2     | 0          | 0            | 10\n"
        "3     | 5          | 50           | 10\n");
    // Bound ingots come first, then unbound ones, then honour. Row 1 has no bound ones and pays 50
    // unbound, row 2 falls through to honour, and row 3 pays its 5 bound ones and drops the rest.
    EXPECT_EQ(questReward(the<Tables>(), 1, {}).back(), (RewardPair{"unbindedGold", 0, 50}));
    EXPECT_EQ(questReward(the<Tables>(), 2, {}).back(), (RewardPair{"honor", 0, 10}));
    EXPECT_EQ(questReward(the<Tables>(), 3, {}).back(), (RewardPair{"bindedGold", 0, 5}));
}

TEST_F(QuestsTest, AStarBringsItsItemsAndAGuildsLastRoundWhatNoOtherDoes) {
    auto& tables = the<Tables>();
    // Both rows are numbered 9 because daily and guild rewards are looked up by the role's level,
    // which paid sets to 9.
    tables.TB_dailyQuest.read("9\n    gift_id: 14110001\n    star2_items: (0, 14010001, 3)\n");
    tables.TB_guildQuest.read(
        "9\n    guildProposeRing: 2\n    inPropertyReward: 5\n    lastPropertyReward: 7\n"
        "    lastItemReward: (0, 14010001, 1)\n");
    using Rewards = std::vector<RewardPair>;
    const auto paid = [&](int id, int ring) {
        return questReward(tables, id, {.level = 9, .profession = 1, .star = 2, .ring = ring});
    };
    // Rings count from 0, so ring 8 is the ninth round and brings the items of two stars but no
    // gift yet.
    EXPECT_EQ(paid(Daily, 8), (Rewards{{"", 14010001, 3}}));
    // With guildProposeRing 2, ring 0 is an ordinary round and ring 1 the last, which pays 7 and
    // the item. Ring 2 lies beyond the end and pays nothing. The two stars do not raise the gold
    // here; withStarBonus does that separately.
    EXPECT_EQ(paid(Guild, 0), (Rewards{{"gold", 0, 5}, {"exp", 0, 0}}));
    EXPECT_EQ(paid(Guild, 1), (Rewards{{"gold", 0, 7}, {"exp", 0, 0}, {"", 14010001, 1}}));
    EXPECT_EQ(paid(Guild, 2), Rewards());
}

TEST_F(QuestsTest, DailyQuestsComeRoundByRound) {
    riseTo(32);
    const std::optional<int> first = quests.getDailyId();
    ASSERT_TRUE(first);
    EXPECT_EQ(quests.getTaskRing(*first), 0);
    EXPECT_GE(quests.getStarCountById(*first), 1);

    practice::earn(role(), Value::table({{"gold", 100}}));
    const Value drawn = ask(protocolno::QUEST_FRESH, Value::list({*first}));
    quests.refreshTaskData(*first, drawn["p"]);
    quests.setTargetTaskId();
    // Holds only because he had no gold before the 100 were earned.
    EXPECT_EQ(the<DTRole>().gold, 100 - the<Tables>().TB_dailyQuest.find(32)->fresh_gold);

    // Drawing may have put another quest in the place of the first, so the id is read again.
    const int id = quests.getDailyId().value_or(0);
    Value done = truth("quests");
    done.at(id).set("state", QUEST_STATUS_COMPLETE);
    setTruth("quests", done);
    // One that is done only gets new stars.
    quests.refreshTaskData(id, ask(protocolno::QUEST_FRESH, Value::list({id}))["p"]);
    EXPECT_EQ(quests.getStateWithId(id), QUEST_STATUS_COMPLETE);
    // Read after the new draw, since the stars decide the reward. The kind is called "money" here
    // and "gold" in the first quest, but both are paid into DTRole::money.
    const std::int64_t coins = amount(id, "money");
    ASSERT_GT(coins, 0);
    const std::int64_t before = the<DTRole>().money;
    // The 1 after the id, which handIn does not send, goes with the double reward checked below.
    const Value claimed = ask(protocolno::QUEST_SUBMIT, Value::list({id, 1}));
    EXPECT_EQ(claimed["r"].whole(), msgno::QUEST_SUBMIT_SUC);
    // The answer to a daily claim holds the whole list, so it goes to setTaskData and not to
    // refreshTaskData.
    quests.setTaskData(claimed["p"]);
    EXPECT_EQ(the<DTRole>().money, before + 2 * coins);
    ASSERT_TRUE(quests.getDailyId());
    EXPECT_EQ(quests.getTaskRing(*quests.getDailyId()), 1);
}

TEST_F(QuestsTest, AGuildHasQuestsOfItsOwn) {
    riseTo(32);
    EXPECT_EQ(quests.getGuildId(), std::nullopt);
    // Counted before the guild quests begin, so that the check does not depend on how many others
    // are open at level 32.
    const int others = quests.getAcceptabilityTaskCount();
    setTruth("guild", Value::table({{"id", 7}}));
    practice::beginGuildQuests(role());
    settle();
    ASSERT_TRUE(quests.getGuildId());
    EXPECT_EQ(quests.getAcceptabilityTaskCount(), others + 1);
    EXPECT_EQ(quests.getTaskIdTable().back(), *quests.getGuildId());
    // Created only now, so that the changes from the beginning are not counted.
    Heard changes(CacheTask::CHANGED);
    practice::endGuildQuests(role());
    settle();
    EXPECT_EQ(quests.getGuildId(), std::nullopt);
    EXPECT_EQ(changes.times, 1);
}

TEST_F(QuestsTest, StandInOneOrderWhateverTheServerSends) {
    Heard changes(CacheTask::CHANGED);
    push(protocolno::QUEST_QUERY_LIST, list({{Daily, quest(QUEST_STATUS_COMPLETE)},
                                             {Guild, quest(QUEST_STATUS_COMPLETE)},
                                             {Side, quest(QUEST_STATUS_AVAILABLE)},
                                             {OtherSide, quest(QUEST_STATUS_COMPLETE)},
                                             {77, quest(QUEST_STATUS_COMPLETE)},
                                             {SecondQuest, quest(QUEST_STATUS_INCOMPLETE)}}));
    // Of one that the tables do not have nobody could read anything.
    EXPECT_EQ(quests.getTaskIdTable(),
              (std::vector<int>{SecondQuest, OtherSide, Side, Daily, Guild}));
    // OtherSide, Daily and Guild are counted; the unknown 77 is not, although it came as
    // completed.
    EXPECT_EQ(quests.getCompleteTaskCount(), 3);
    EXPECT_EQ(quests.getAcceptabilityTaskCount(), 1);
    EXPECT_EQ(quests.checkLastTask()->refid, SecondQuest);
    EXPECT_EQ(changes.times, 1);

    push(protocolno::QUEST_QUERY_LIST, {}, msgno::FAILED);
    // A refusal brings no list and must not be taken for an empty one.
    EXPECT_EQ(quests.getTaskIdTable().size(), 5u);
    // Without a main quest one is followed that waits to be handed in, before any that needs
    // another level, and without any the former one.
    push(protocolno::QUEST_QUERY_LIST, list({{Side, quest(QUEST_STATUS_UNAVAILABLE)},
                                             {OtherSide, quest(QUEST_STATUS_COMPLETE)},
                                             {Daily, quest(QUEST_STATUS_COMPLETE)}}));
    EXPECT_EQ(quests.getMainId(), std::nullopt);
    EXPECT_EQ(quests.checkLastTask()->refid, OtherSide);
    push(protocolno::QUEST_QUERY_LIST,
         list({{Side, quest(QUEST_STATUS_UNAVAILABLE)}, {Daily, quest(QUEST_STATUS_COMPLETE)}}));
    EXPECT_EQ(quests.checkLastTask()->refid, Daily);
    // The quest followed last outlives the list it came from. Neither an empty list nor a
    // completed guild quest takes its place.
    for (const Value& none : {Value::list({}), list({{Guild, quest(QUEST_STATUS_COMPLETE)}})}) {
        push(protocolno::QUEST_QUERY_LIST, none);
        EXPECT_EQ(quests.checkLastTask()->refid, Daily);
    }
}

TEST_F(QuestsTest, AnAcceptedQuestKeepsItsPlaceEvenWhenToldTwice) {
    push(protocolno::QUEST_QUERY_LIST, list({{SecondQuest, quest(QUEST_STATUS_INCOMPLETE)},
                                             {Side, quest(QUEST_STATUS_AVAILABLE)},
                                             {Daily, quest(QUEST_STATUS_AVAILABLE)}}));
    const Value successor = list({{OtherSide, quest(QUEST_STATUS_INCOMPLETE)}});
    quests.refreshTaskData(Side, successor);
    EXPECT_EQ(quests.getTaskIdTable(), (std::vector<int>{SecondQuest, OtherSide, Daily}));
    // The place counts from 1: the successor stands second, where Side stood.
    EXPECT_EQ(quests.getBeforeIndex(), 2);
    // Side has already gone and OtherSide is already listed, so the repeated answer must neither
    // add it again nor move it.
    quests.refreshTaskData(Side, successor);
    quests.setTargetTaskId();
    EXPECT_EQ(quests.getTaskIdTable(), (std::vector<int>{SecondQuest, OtherSide, Daily}));
    quests.refreshTaskData(OtherSide, {});
    EXPECT_EQ(quests.getTaskIdTable().size(), 3u) << "it has no successor";
    // The server has given him one that only its own tables know.
    quests.refreshTaskData(OtherSide, list({{77, quest(QUEST_STATUS_AVAILABLE)}}));
    // The finished quest goes although its successor cannot be shown, so the list shrinks to two.
    EXPECT_EQ(quests.getTaskIdTable(), (std::vector<int>{SecondQuest, Daily}));
    quests.refreshTaskData(Side, list({{Side, quest(QUEST_STATUS_INCOMPLETE)}}));
    EXPECT_EQ(quests.getStateWithId(Side), QUEST_STATUS_INCOMPLETE) << "the list lacked it";
}

TEST_F(QuestsTest, TheTenthOfADayBringsAGift) {
    riseTo(32);
    const DailyQuestRow& row = *the<Tables>().TB_dailyQuest.find(32);
    // Ring 9 is the tenth round, as rings count from 0.
    push(protocolno::QUEST_QUERY_LIST,
         list({{Daily, Value::table({{"state", 4}, {"star", 3}, {"ring", 9}})}}));
    const std::vector<RewardPair> rewards = quests.getTaskRewardTb(Daily);
    EXPECT_EQ(rewards.front(), (RewardPair{"exp", 0, row.star3_normal.exp}));
    EXPECT_EQ(rewards.back(), (RewardPair{"", row.gift_id, 1}));
    // Without a star there is only the gift.
    push(protocolno::QUEST_QUERY_LIST, list({{Daily, Value::table({{"ring", 9}})}}));
    EXPECT_EQ(quests.getTaskRewardTb(Daily).size(), 1u);
    // An id without a row gives an empty list and no failure.
    EXPECT_TRUE(quests.getTaskRewardTb(77).empty());
}

}  // namespace game

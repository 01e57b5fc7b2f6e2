/*
 * Plays the elite-copy screen through scripts and compares what it shows with the tables, the
 * EliteMgr state and the messages sent. Each test logs a hero in at a chosen level and reaches the
 * screen by one way: the town menu, goToEliteLevel, a server push or a quest. Scripts do the
 * tapping and waiting, and assertions between them read named parts of the screen. Some tests
 * write to EliteMgr directly, so that the client holds a count of tries that differs from the
 * server's.
 */
#include "src/rules/quests/QuestRules.h"
#include "src/state/challenges/EliteMgr.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

// Both fixtures are empty and behave alike; the separate name marks the tests that go through a
// whole fight.
class EliteScreenTest : public Challenger {};
class EliteScreenLongTest : public Challenger {};

TEST_F(EliteScreenLongTest, AnEliteCopyIsFoughtFromTheMenuAndItsScreenComesBackWithTheRecord) {
    logInAsHero(60);
    play(R"(
        tap meiritiaozhan
        tap img_item_1
        wait for UIEliteCopy
        tap KnobbleIcon 2
        expect no hasRewardIcon
        tap challengeBtn
        expect sent CHANLLENGE_CREAM_INSTANCE {"copy_id": 18050003}
    )");
    winAndReturn();
    play("wait for UIEliteCopy\n expect hasRewardIcon\n expect hasRewardIcon2\n expect star3");
    // After a first win the best record is the hero's own, so it must read as the name, a space
    // and the same text as myRecord.
    EXPECT_EQ(textOf("maxRecord"), the<DTRole>().name + " " + textOf("myRecord"));
}

TEST_F(EliteScreenTest, TheEliteScreenBeginsOnTheLevelThatWasAskedForAndShowsTheLastChosenBoss) {
    logInAsHero(20);
    the<EliteMgr>().goToEliteLevel(18050002);
    play("wait for UIEliteCopy");
    const auto nameOf = [](int id) { return the<Tables>().TB_creamlevel.find(id)->fubenName; };
    EXPECT_EQ(textOf("fubenName"), nameOf(18050002));
    play("tap text {TB_creamchapter 18500001 chapterName}");
    EXPECT_EQ(textOf("fubenName"), nameOf(18050001));
    play("tap text {TB_creamchapter 18500002 chapterName}\n wait 0.5");
    EXPECT_EQ(textOf("fubenName"), nameOf(18050002));
    // Two chapter changes have each brought a boss figure, and a single child shows that the old
    // one is removed and not covered.
    EXPECT_EQ(part("bgArmature").children().size(), 1u);
    EXPECT_EQ(textOf("myRecord"), "无");
    EXPECT_EQ(textOf("remainCount"),
              std::to_string(the<EliteMgr>().eliteData.at(18050002).left_times));
    EXPECT_TRUE(part("challengeBtn").isBright());
    for (const std::string prize : {"item1", "item2"}) {
        play("wait 0.2\n tap " + prize);
        EXPECT_NE(the<UIMgr>().getTopUIType(), "UIEliteCopy");
        // The detail opened by the prize lies on top, so it has to go before the next prize or the
        // return button can be tapped.
        the<UIMgr>().close();
    }
    play("wait 0.1\n tap returnBtn\n wait until gone UIEliteCopy");
    EXPECT_EQ(the<EliteMgr>().selectFubenID, 0);
}

TEST_F(EliteScreenTest, WhoIsLedToALevelFromTheScreenItselfComesToIt) {
    constexpr int Second = 18050002;
    logInAsHero(20);
    // A way to an item makes room for the screen first, a quest does not.
    for (const bool makesRoom : {true, false}) {
        the<EliteMgr>().goToEliteLevel(0);
        play("wait for UIEliteCopy");
        if (makesRoom) the<UIMgr>().close();
        the<EliteMgr>().goToEliteLevel(Second);
        play("wait 0.2");
        // Whether the first screen was closed or still open, exactly one may remain, so a second
        // call must not stack another copy.
        EXPECT_EQ(the<UIMgr>().getUICount(), 1);
        EXPECT_EQ(textOf("fubenName"), the<Tables>().TB_creamlevel.find(Second)->fubenName);
        play("tap returnBtn\n wait until gone UIEliteCopy");
    }
}

TEST_F(EliteScreenTest, AnEliteChallengeNeedsLevelEnergyAndATryInThatOrder) {
    logInAsHero(30);
    // One point below the price makes the energy check fail; the exact price, set further down,
    // must be enough.
    const int energy = the<Tables>().TB_creamlevel.find(18050001)->energy;
    play("server sets energy " + std::to_string(energy - 1));
    play("server pushes OPEN_CREAM_INSTANCE {}\n wait for UIEliteCopy");
    // Now level, energy and tries are all lacking at once, so the message that appears shows which
    // check comes first. Boss 2 fails on level, boss 1 passes that and fails on energy, and once
    // the energy is paid up only the tries are left to complain about.
    the<EliteMgr>().remain_times = 0;
    play(R"(
        tap KnobbleIcon 2
        tap challengeBtn
        wait for text 等级不足，不能挑战
        tap KnobbleIcon 1
        tap challengeBtn
        wait for text 体力不足，不能挑战
    )");
    play("server sets energy " + std::to_string(energy));
    // The screen is left while the server is slow, and the two seconds give a late answer time to
    // arrive; it must not bring the screen back.
    play(R"(
        server slow
        tap challengeBtn
        wait for text 挑战次数不足，不能挑战
        tap returnBtn
        wait 2
        expect no UIEliteCopy
        server good
        server pushes OPEN_CREAM_INSTANCE {}
        wait for UIEliteCopy
    )");
    // Only the client's count is emptied here. The first tap is refused without a challenge being
    // sent, yet after a short wait the same tap does send one, so the count must have been renewed
    // in between.
    the<EliteMgr>().remain_times = 0;
    // The last ones were yesterday's.
    play(R"(
        tap challengeBtn
        wait for text 挑战次数不足，不能挑战
        wait 0.2
        expect unsent CHANLLENGE_CREAM_INSTANCE
        server silent
        tap challengeBtn
        expect sent CHANLLENGE_CREAM_INSTANCE {"copy_id": 18050001}
    )");
}

TEST_F(EliteScreenLongTest, AQuestLeadsThereAndWhoFallsIsSentHome) {
    logInAsHero(60);
    const Value quests =
        Value::table({{16010009, Value::table({{"state", QUEST_STATUS_INCOMPLETE}})}});
    push(protocolno::QUEST_QUERY_LIST, quests, msgno::QUEST_LIST_SUC);
    play(R"(
        open UITask
        tap Task_Go_Button
        wait for UIEliteCopy
        wait 0.1
        expect no UITask
        tap challengeBtn
        expect sent CHANLLENGE_CREAM_INSTANCE {"copy_id": 18050002}
    )");
    awaitFight();
    fall();
    play(
        "wait for text 该副本无法复活\n wait for text 即将回城\n picture no-revival.png\n expect "
        "no resurgenceBtn");
    // A lost fight also ends on the elite screen, just as a won one does.
    awaitTown();
    play("wait for UIEliteCopy");
}

}  // namespace
}  // namespace game

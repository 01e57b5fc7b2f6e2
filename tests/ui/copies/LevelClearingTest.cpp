/*
 * Checks the screen that sums up a finished copy: its figures roll up one after another, then the
 * goods are shown and the button back to town appears. A pushed COMMON_ECTYPE_RESULT fills the
 * shared CacheLevelClearing, from which the grade is worked out. The tests feed in results with
 * various figures, goods and souls, and also let the result come twice, too early or not at all.
 */
#include "engine/widget/ScrollView.h"
#include "src/ui/copies/UILevelClearing.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class LevelClearingTest : public Challenger {
protected:
    // Can be called repeatedly in one test: it logs in only when there is no server yet, and
    // closes what the last result opened, with a moment for it to go, so that the wait finds the
    // new screen and not the old one.
    void settleWith(const std::string& result) {
        if (!server) logInAsHero(20);
        the<UIMgr>().closeAll();
        passSeconds(0.1);
        play("server pushes COMMON_ECTYPE_RESULT " + result + "\n wait for UILevelClearing");
    }
};

TEST_F(LevelClearingTest, EveryGradeRollsAllUpBeforeItOffersTheWayBack) {
    struct Case {
        int deaths, seconds, grade;
        const char* time;
    };
    // The rows sit on the borders: without a death 180 seconds still earn grade 1 and 181 give 3,
    // while one death in 125 seconds gives 2. Minutes are not turned into hours, so 3600 seconds
    // read 60:00.
    for (const Case& c : {Case{0, 180, 1, "03:00"},
                          {1, 125, 2, "02:05"},
                          {0, 181, 3, "03:01"},
                          {2, 3600, 4, "60:00"}}) {
        const std::string deaths = std::to_string(c.deaths);
        settleWith(R"({"money": 70, "expGain": 80, "SP": 9, "dieCount": )" + deaths +
                   R"(, "time": )" + std::to_string(c.seconds) + "}");
        EXPECT_EQ(UILevelClearing::gradeOf(*the<CacheLevelClearing>().getLevelClearingTable()),
                  c.grade);
        // Less patience than the screen has with figures that tell nothing.
        play("expect no resceneBtn\n patience 4\n wait for resceneBtn\n patience 10\n wait 0.6");
        EXPECT_EQ((std::vector{textOf("timeLabel"), textOf("moneyLabel"), textOf("expLabel"),
                               textOf("spLabel"), textOf("deathLabel")}),
                  (std::vector<std::string>{c.time, "70", "80", "9", deaths}));
        play("expect no rewardsLayer");
    }
}

TEST_F(LevelClearingTest, ATapEndsARollAndGoodsComeInStacksAndGiftsInFourLines) {
    // A stack holds at most 999, so 2500 pieces fill three cells: 999, 999 and 502. The 999999999
    // pieces would need over a million cells, which is why the list must stop at 200.
    settleWith(
        R"({"money": 900000, "rewardsTable": [[14020401, 2500], [14020342, 0], [5, 1], [14020401, 999999999]],)"
        R"( "reward_first": [[14020401, 1], [14020342, 2]], "chapter_reward": [[14020101, 3]]})");
    // The label holds a single space until its roll begins; the tap below has to fall into that
    // roll, to show that it jumps to the full sum.
    passUntil([] { return textOf("moneyLabel") != " "; });
    // The time has rolled to its end.
    play("wait 0.15\n tap clearingLayer\n wait 0.05");
    EXPECT_EQ(textOf("moneyLabel"), "900000");

    play("wait for text 首通奖励\n wait 0.6\n expect text 三星奖励\n expect no text 首通奖励");
    const auto& cells = static_cast<engine::ScrollView&>(part("oneListLayer")).inner().children();
    ASSERT_EQ(cells.size(), 200u);
    EXPECT_EQ(partOf(cells[1].get(), "numTag")->shownText(), "999");
    EXPECT_EQ(partOf(cells[2].get(), "numTag")->shownText(), "502");
    EXPECT_FALSE(partOf(cells[3].get(), "numTag")->isVisible());
}

TEST_F(LevelClearingTest, SoulsStandBehindTheGoodsAndCanBeScrolledTo) {
    const SoulRow& soul = *the<Tables>().TB_soul.byId().front();
    // 9990 pieces make ten full stacks of 999, which push the soul behind them far enough for the
    // list to need scrolling.
    settleWith(R"({"rewardsTable": [[14020401, 9990]], "soulTable": [[)" + std::to_string(soul.id) +
               ", 1]]}");
    play("wait for oneListLayer");
    auto& list = static_cast<engine::ScrollView&>(part("oneListLayer"));
    const engine::Node& last = *list.inner().children().back();
    EXPECT_EQ(partOf<engine::Picture>(&last, "iconImg")->picture(), soul.icon);
    EXPECT_TRUE(list.isTouchEnabled());
    // A cell's x is its middle, so half a width more is its right edge. The scrolled area must end
    // there, or the soul would be cut off or followed by a gap.
    EXPECT_EQ(list.inner().contentSize().width, last.x() + last.contentSize().width / 2);
}

TEST_F(LevelClearingTest, AResultThatComesTwiceIsShownOnce) {
    logInAsHero(20);
    play(R"(
        server pushes COMMON_ECTYPE_RESULT {"money": 70}
        server pushes COMMON_ECTYPE_RESULT {"money": 70}
        wait for resceneBtn
    )");
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
}

TEST_F(LevelClearingTest, WhatOthersWinWhileHeStillLoadsIsShownWhenHeArrives) {
    logInAsHero(20);
    the<GnetMgr>().send(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
                        Value::table({{"id", BambooLevel}}));
    // The result has to arrive while the loading screen is up, so the push waits for that moment.
    ASSERT_TRUE(passUntil([] { return the<UIMgr>().isExistLoading(); }));
    play("server pushes COMMON_ECTYPE_RESULT {\"money\": 70}\n wait for resceneBtn\n wait 0.6");
    EXPECT_EQ(textOf("moneyLabel"), "70");
}

TEST_F(LevelClearingTest, ThereIsAWayOutWithoutARecordAndWithoutTheGradesFigure) {
    logInAsHero(20);
    // No result has come, so the screen opens without a record and must still offer its button.
    play("open UILevelClearing\n tap resceneBtn\n expect sent COMMON_SCENE_CHANGE\n wait 3");
    settleWith(R"({"money": 70})");
    passUntil([] { return !part("clearingLayerBg").children().empty(); });
    // The grade's figure is taken away in the middle of the show; the steps after it must not
    // depend on its finishing.
    part("clearingLayerBg").removeAllChildren();
    play("wait for resceneBtn\n wait 0.6");
    EXPECT_EQ(textOf("moneyLabel"), "70");
}

}  // namespace
}  // namespace game

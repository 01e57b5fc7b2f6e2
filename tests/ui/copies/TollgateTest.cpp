/*
 * Follows a hero through the screen on which copies are chosen, entered and swept. The screen gets
 * its chapters and level as arguments and joins them with stars, quests, level and energy, which
 * the server may change while it is open. Tests therefore push messages both before and after
 * opening it. Sweeps are traced from the request to the result window UISwap, including answers
 * that are lost, refused, empty or late. The long tests also go into a fight and back, or to the
 * login when the server stays silent.
 */
#include "engine/play/Seen.h"
#include "src/state/copies/CacheFuben.h"
#include "src/state/guide/OpenIconMgr.h"
#include "tests/ui/Challenger.h"

namespace game {
namespace {

class TollgateTest : public Challenger {
protected:
    // Hidden children of the panel do not count, so the result is the number of stars that are lit
    // and not the number of places for them.
    static auto starsOn(const char* cell) {
        return std::ranges::count_if(partOf(&part(cell), "starPanel")->children(),
                                     &engine::Node::isVisible);
    }
};
class TollgateLongTest : public Challenger {};

TEST_F(TollgateLongTest, ACopyIsFoughtFromItsButtonToItsResultAndBackToTown) {
    logInAsHero(20);
    play(R"(
        open UITollgate {"chapters": [18000002], "level": 18010006}
        tap tiaozhanBtn
        expect sent COMMON_SCENE_ENTER_ONE_ECTYPE {"id": 18010006}
    )");
    slayUntil([] { return isOpen("UILevelClearing"); });
    play("wait for resceneBtn\n wait 1.4\n picture cleared.png");
    // The place is noted while the button still exists, because after the return there is no
    // widget left to ask for it.
    const engine::Point back = engine::middleOf(part("resceneBtn"));
    play("tap resceneBtn");
    awaitTown();
    play("wait 0.2");
    // A bare touch at the old place, since a tap by name would need the button. In town it must
    // hit nothing that opens a screen.
    the<engine::Touches>().tap(back);
    EXPECT_FALSE(the<UIMgr>().isExistUI()) << "he taps on, out of habit";
    EXPECT_EQ(the<CacheFuben>().getFubenStar(18010006), 3);
}

// The table is replaced so that the chapters form a chain through preFubenId: the second needs
// copy 18010004 and the third needs 18010008. The hero has done the first but not the last, so
// just two of the three can be paged through.
TEST_F(TollgateTest, PagesThroughTheOpenChaptersAndOffersWhatEachCopyAllows) {
    // Beside more than four copies there is no room for a title.
    the<Tables>().TB_gamecharpter.read(R"(
charpterID | charpterNum | preFubenId | charpterLevelID
18000001   | 1           |            | 18010001, 18010002, 18010003, 18010004
18000002   | 2           | 18010004   | 18010005, 18010006, 18010007, 18010008
18000003   | 3           | 18010008   | 18010009
)");
    logInAsHero(20);
    // The chapters come out of order, with an unknown 7 among them, and 5 is no known level. The
    // screen must still begin on the first copy of the first chapter.
    play(R"(
        open UITollgate {"chapters": [18000001, 18000003, 18000002, 7], "level": 5}
        wait for text {TB_gamelevel 18010001 fubenNum} · {TB_gamelevel 18010001 fubenName}
        expect saodang5_btn
        # Two stars.
        tap name_18010004
    )");
    // Two stars are not enough for a sweep; the copy before this one had three and offered it.
    EXPECT_FALSE(part("saodang_btn").isVisible());
    EXPECT_EQ(starsOn("name_18010001"), 3);
    EXPECT_EQ(starsOn("name_18010004"), 2);
    EXPECT_FALSE(part("reward_panel").children().empty());
    play(R"(
        tap page_previous
        expect text {TB_gamelevel 18010001 fubenNum} · {TB_gamelevel 18010001 fubenName}
    )");
    // Taken before the page turns, so that the touch below lands where the old card was while it
    // slides out. That touch must neither choose the old copy nor stop the page.
    const engine::Point card = engine::middleOf(part("name_18010001"));
    play("tap page_next");
    // It is still sliding out.
    the<engine::Touches>().tap(card);
    play(R"(
        wait 1
        tap page_next
        expect text {TB_gamelevel 18010005 fubenNum} · {TB_gamelevel 18010005 fubenName}
        tap name_18010008
        expect text {TB_gamelevel 18010008 needRoleLevel}级开启
    )");
    // Pages count from 0, so this is the second chapter. The next button was tapped twice, but the
    // third chapter is closed and the page stays.
    EXPECT_EQ(textOf("word_num"), "1");
    EXPECT_FALSE(partOf(&part("name_18010006"), "maskLayer")->isVisible());
    // The mask begins with the copy after the first one he has not yet finished: 18010006 can be
    // fought, 18010007 cannot.
    EXPECT_TRUE(partOf(&part("name_18010007"), "maskLayer")->isVisible());
    // Dragging 700 to the right turns one page back, from 1 to 0.
    play(R"(
        drag 200 250 to 900 250 in 0.3
        wait 1
    )");
    EXPECT_EQ(textOf("word_num"), "0");
    // When no chapter on offer is open, the screen shows nothingOpen and the name of the copy that
    // must be won first, here 18010008 for the third chapter.
    play(R"(
        tap tollgate_back_btn
        open UITollgate {"chapters": [18000001, 18000002], "level": 18010006}
        wait 0.5
        tap name_18010005
        expect text {TB_gamelevel 18010005 fubenNum} · {TB_gamelevel 18010005 fubenName}
        tap tollgate_back_btn
        open UITollgate {"chapters": [18000003], "level": 18010009}
        wait for nothingOpen
        expect text {TB_gamelevel 18010008 fubenName}
        tap tollgate_back_btn
        wait until gone UITollgate
    )");
}

TEST_F(TollgateTest, MarksTheCopyThatAQuestUnderWayLeadsTo) {
    logIn("小梅");
    play(R"(
        open UITollgate
        expect no questMark
        tap tollgate_back_btn
        server pushes QUEST_QUERY_LIST {"16000002": {"state": 3}}
        wait 0.2
        open UITollgate
        wait 0.6
        picture quest.png
    )");
    // State 3 is a quest under way, and it marks only the copy that it leads to.
    EXPECT_TRUE(partOf(&part("name_18010001"), "questMark")->isVisible());
    EXPECT_FALSE(partOf(&part("name_18010002"), "questMark")->isVisible());
    // A sweep has ended the quest.
    play("server pushes QUEST_QUERY_LIST {\"16000002\": {\"state\": 4}}\nwait 0.2");
    // The screen was not opened anew: state 4 must take the mark off the card that is already
    // shown.
    EXPECT_FALSE(partOf(&part("name_18010001"), "questMark")->isVisible());
}

TEST_F(TollgateTest, StarsThatAreToldLateCountAtOnce) {
    logInAsHero(20);
    // Forgets the stars that came with the login, as if the server had not told them yet. The
    // screen then opens without a sweep button and has to catch up when the same record is pushed
    // below.
    the<CacheFuben>().init();
    play("open UITollgate\nwait 0.6\nexpect no saodang_btn");
    push(protocolno::SCENE_STATISTICS_UPDATE,
         Value::table({{"scene_type_one", role().kept("copies")}}));
    play("wait for saodang_btn");
    EXPECT_FALSE(partOf(&part("name_18010002"), "maskLayer")->isVisible());
}

TEST_F(TollgateTest, ALevelThatASweepBringsOpensTheNextCopyAtOnce) {
    logInAsHero(25);
    play(R"(
        open UITollgate {"chapters": [18000002], "level": 18010008}
        wait for text {TB_gamelevel 18010008 needRoleLevel}级开启
        expect no page_next
        expect no tiaozhanBtn
    )");
    // The message carries his whole experience and not a gain, so the increase is added to what he
    // has. It lifts him over needRoleLevel while the screen is open, and mask, text and button
    // must follow at once.
    push(protocolno::PLAYER_UPDATE_BASIC,
         Value::table({{"exp", truth("basic")["exp"].whole() + 100000}}));
    play("expect tiaozhanBtn\nexpect no text {TB_gamelevel 18010008 needRoleLevel}级开启");
    EXPECT_FALSE(partOf(&part("name_18010008"), "maskLayer")->isVisible());
}

TEST_F(TollgateTest, ASweepsResultIsReadBeforeTheGuideOfANewLevelBegins) {
    logIn("小梅");
    play("with guide\nserver pushes COMMON_SCENE_MOPUP_RESULT [{\"exp\": 1111}]\nwait for UISwap");
    constexpr int ExpForLevel3 = 1200;
    // The new level arrives while the result is still up. Its guide has to wait until closeBtn is
    // tapped, or it would cover the result.
    push(protocolno::PLAYER_UPDATE_BASIC, Value::table({{"exp", ExpForLevel3}}));
    play(R"(
        wait for closeBtn
        wait 0.5
        tap closeBtn
        wait for text 学会了新招
    )");
}

TEST_F(TollgateTest, ANewButtonClosesWhatCanBeOpenedAgainButNotASweepsResult) {
    logInAsHero(59);
    // The result window opens before the level rises, so the unlocking effect has to run while it
    // is there and leave it standing.
    play("wait 1\nserver pushes COMMON_SCENE_MOPUP_RESULT [{\"exp\": 1111}]\nwait for UISwap");
    push(protocolno::PLAYER_UPDATE_BASIC,
         Value::table({{"exp", truth("basic")["exp"].whole() + 1000000}}));
    play(R"(
        wait for UnlockEffect
        wait until gone UnlockEffect
        wait for closeBtn
        tap closeBtn
        open UIBag
    )");
    // He has already risen past this level, so the opening of the new button is called directly. A
    // bag can be opened again at will, and so it is closed for the effect.
    the<OpenIconMgr>().openIconByLevel(59, 60);
    play("wait for UnlockEffect\nwait 0.2\nexpect no UIBag");
}

TEST_F(TollgateTest, EntersWithJustEnoughEnergyAndTellsEveryRefusal) {
    logInAsHero(20);
    // The price is read from the table, so the test stands on both sides of the border whatever
    // the copy costs: one less is refused without a request, and exactly enough goes through to
    // the server.
    const int energy = the<Tables>().TB_gamelevel.find(18010001)->energy;
    play("server sets energy " + std::to_string(energy - 1));
    play(R"(
        open UITollgate
        tap tiaozhanBtn
        wait for text 体力不足，不能挑战
        expect unsent COMMON_SCENE_ENTER_ONE_ECTYPE
    )");
    play("server sets energy " + std::to_string(energy));
    play(R"(
        server answers COMMON_SCENE_ENTER_ONE_ECTYPE -6501
        tap tiaozhanBtn
        expect sent COMMON_SCENE_ENTER_ONE_ECTYPE {"id": 18010001}
    )");
    // This refusal comes from the server and not from the game's own check, so its text is looked
    // up by the code that was answered.
    play("wait for text " + msgno::get_content(-6501));
}

TEST_F(TollgateTest, SweepsOneAtATimeAndShowsRunAfterRun) {
    logInAsHero(20);
    // The first request goes out with energy 4. After 0.2 seconds, now with 50, the button must
    // send again: a sweep that brought nothing may not keep it locked. The five rounds then appear
    // in turn, and closeBtn comes only after the last.
    play(R"(
        server sets energy 4
        open UITollgate
        tap saodang5_btn
        expect sent COMMON_SCENE_MOPUP {"chapter_id": 18010001, "num": 5}
        wait 0.2
        server sets energy 50
        tap saodang5_btn
        expect sent COMMON_SCENE_MOPUP {"num": 5}
        wait for text 第1次
        expect no closeBtn
        wait for text 第5次
        expect no closeBtn
        wait for closeBtn
        wait 0.5
    )");
    EXPECT_TRUE(part("swapListView").isTouchEnabled()) << "the first runs have scrolled away";
    // The server takes the request but sends no result, so the sweep counts as under way and a
    // second tap sends nothing. Only a result ends that, even an empty one.
    play(R"(
        tap closeBtn
        server answers COMMON_SCENE_MOPUP 1
        tap saodang_btn
        expect sent COMMON_SCENE_MOPUP {"num": 1}
        wait 0.2
        tap saodang_btn
        expect unsent COMMON_SCENE_MOPUP
        # A result without a run opens nothing, and lets him sweep again.
        server pushes COMMON_SCENE_MOPUP_RESULT []
        wait 0.2
        expect no UISwap
        tap saodang_btn
        expect sent COMMON_SCENE_MOPUP
    )");
}

TEST_F(TollgateTest, WhatASweepHasPutOnIsToldWhenItsRoundsHaveBeenShown) {
    logInAsHero(20);
    // With nothing worn, the gear that the sweep brings is put on by itself. The text about it
    // must not come before the fifth round has been shown and closeBtn is there.
    setTruth("worn", Value::table());
    play(R"(
        open UITollgate
        tap saodang5_btn
        wait for text 第5次
        expect no text 已为您自动穿上
        wait for closeBtn
        wait 0.5
        expect text 已为您自动穿上
    )");
}

TEST_F(TollgateTest, ASweepShowsAllThatItHasBrought) {
    logInAsHero(20);
    Value goods = Value::list({});
    for (int gear = 0; gear < 10; ++gear)
        goods.append(Value::list({15090001 + 100 * (gear % 8), 1}));
    push(protocolno::COMMON_SCENE_MOPUP_RESULT,
         Value::list({Value::table({{"goodsTable", goods}, {"exp", 1111}})}));
    play("wait for UISwap\nwait for closeBtn\nwait 1\npicture sweep-of-ten.png");
    EXPECT_EQ(partOf(the<UIMgr>().getTopUI(), "rewardFrame")->children().size(), 10u);
}

TEST_F(TollgateTest, ALostAnswerLeavesATextAndTheButtonAlive) {
    logInAsHero(20);
    // The first 11 seconds pass without a request, to show that the text about a silent server
    // comes from a lost answer and not merely from time on the screen. Afterwards the same button
    // has to work again.
    play(R"(
        open UITollgate
        wait 11
        expect no text 服务器没有回应
        server silent
        tap saodang_btn
        expect sent COMMON_SCENE_MOPUP
        server good
        patience 12
        wait for text 服务器没有回应
        wait 0.5
        tap saodang_btn
        wait for UISwap
    )");
}

TEST_F(TollgateLongTest, AHeroWhoNeverComesLeadsBackToTheLogin) {
    for (const bool isLost : {true, false}) {
        logInAsHero(20);
        // The courier stands between server and game and returns what is delivered for each
        // message. For COMMON_FIRST_IN_SCENE an empty list loses it, and in the second round it
        // arrives under the name of somebody else. In both cases the hero himself never appears.
        server->setCourier([isLost](Value message) -> std::vector<practice::Server::Delivery> {
            if (message["m"].whole() != protocolno::COMMON_FIRST_IN_SCENE) return {{message}};
            if (isLost) return {};
            return {{message.set("p", "nobody")}};
        });
        play(R"(
            open UITollgate
            tap tiaozhanBtn
            patience 60
            wait for text 还在等待服务器
            tap BtnConfirm
            wait for UILoginEnter
        )");
        // Taken off again, because the next round logs in anew and needs its messages.
        server->setCourier({});
    }
}

// The server answers without a result, so the test can push one whenever it likes. In town it
// opens even over another screen; during a fight a short text must do, since the window would
// cover the fight.
TEST_F(TollgateTest, AResultIsSeenWhateverTheHeroDoesInTownButNotOverAFight) {
    logInAsHero(20);
    play(R"(
        server answers COMMON_SCENE_MOPUP 1
        open UITollgate
        tap saodang_btn
        tap tollgate_back_btn
        open UISetting
        server pushes COMMON_SCENE_MOPUP_RESULT [{"exp": 1111}]
        wait for text 1111
        wait for closeBtn
        open UITollgate
        tap tiaozhanBtn
        wait for btnAutoFight
        server pushes COMMON_SCENE_MOPUP_RESULT [{"exp": 2222}]
        wait for text 扫荡完了
        expect no UISwap
    )");
}

TEST_F(TollgateLongTest, ATownThatNeverComesLeadsBackToTheLogin) {
    logInAsHero(20);
    play("open UITollgate\n tap tiaozhanBtn\n wait for btnAutoFight");
    // Loses just the answer that would bring him into town; all other messages pass, so the game
    // sees a living connection and must notice by time alone.
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        if (message["m"].whole() == protocolno::COMMON_ENTER_GAME) return {};
        return {{message}};
    });
    // Asking again does not make him wait longer.
    for (int tries = 0; tries < 2; ++tries) play("tap btnBack\n tap BtnConfirm\n wait 12");
    play("wait for text 还在等待服务器\n tap BtnConfirm\n wait for UILoginEnter");
}

// Three results come at once and must be shown one by one in the order of their arrival. The
// second carries goods with an odd id and an entry that is no pair; it still has to appear, and
// must not hold up the third.
TEST_F(TollgateTest, ASecondSweepsResultWaitsForTheFirstToBeClosed) {
    logInAsHero(20);
    play(R"(
        server pushes COMMON_SCENE_MOPUP_RESULT [{"exp": 1111}]
        server pushes COMMON_SCENE_MOPUP_RESULT [{"exp": 2222, "goodsTable": [[7, 1], "x"]}]
        server pushes COMMON_SCENE_MOPUP_RESULT [{"exp": 3333}]
        wait 2
        expect text 1111
        expect no text 2222
        tap closeBtn
        wait for text 2222
        wait 2
        tap closeBtn
        wait for text 3333
        wait 2
        tap closeBtn
        wait until gone UISwap
    )");
}

}  // namespace
}  // namespace game

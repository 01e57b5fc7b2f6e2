/*
 * Drives the UIRefineSoul screen with written play scripts and checks what is sent to the server,
 * what the screen then shows and what is left of pieces, scrolls and souls. A test first sets what
 * the hero wears, carries and owns, then opens the screen and taps its buttons. Answers come back
 * as the test's time passes, so a check on a result stands after a wait, and one on a request
 * right after the tap. The last cases turn to the pill tab of the same screen.
 */
#include "src/state/growth/CacheSkyBook.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/soulForge/UIRefineSoul.h"
#include "tests/ui/skyBook/WithSouls.h"

using namespace engine;

namespace game {
namespace {

class SoulForgeTest : public WithSouls {
protected:
    static constexpr int Scroll = 14020702;
    /// What `Sword20` becomes.
    static constexpr int Forged = 15091002;
    static constexpr int Oilskin = 15090204;
    static constexpr int BonePill = 14030001;

    void SetUp() override { logInAsHero(60); }
    // The tab is hidden when the screen opens, which the script checks first, so it is made
    // visible by hand before it can be tapped.
    void openPills() {
        play("open UIRefineSoul\nwait for btn_wuqi\nexpect no tab_liandan");
        findNodeByName(the<UIMgr>().get<UIRefineSoul>(), "tab_liandan")->setVisible(true);
        play("tap tab_liandan");
    }
};

TEST_F(SoulForgeTest, APieceThatIsForgedLeavesTheList) {
    wear({{1, {Sword20, 1, 0, 10, 12}}});
    // Of the three swords, the worn one and the first carried one have both 10 and 12, which is
    // what a forge needs here. The one with 9 stays behind as the piece that may not be forged.
    carry({{Scroll, 1}, {Sword20, 1, 0, 10, 12}, {Sword20, 1, 0, 9}});
    own({{Bearer, 60}, {Fox, 25}});
    play(R"(
        open UIRefineSoul
        wait for btn_xuexi
        expect no btn_duanzao
        tap btn_lianyao_cell 2
        tap btn_xuexi
        expect sent FIREMON_LEARN {"id": 14020702}
    )");
    play(R"(
        wait for text 消耗金币：{TB_equipment 15091002 forge_cost_num}
        expect text 内攻: {TB_equipment 15091002 attribute_1 2}
        expect text 暴击 +{TB_equipment 15091002 additive_attribute 2}
        expect text ×30
    )");
    EXPECT_EQ(countOf("btn_lianyao_cell"), 4);
    // The second tap comes 0.2 seconds after the first, before the answer, and must send nothing.
    // Once the first sword is done, the next tap sends the other one without a new choice from the
    // list. After that no piece is fit, so the cost turns to question marks and a tap sends
    // nothing.
    play(R"(
        tap btn_duanzao
        expect sent FIREMON_COMPOSE_EQ {"id": 15090103, "pos": 2, "idx": 1}
        wait 0.2
        tap btn_duanzao
        expect unsent FIREMON_COMPOSE_EQ
        wait for text 锻造成功
        expect gotItem
        tap btn_duanzao
        expect sent FIREMON_COMPOSE_EQ {"id": 15090103, "pos": 1, "idx": 2}
        wait 0.3
        expect btn_lianyao_cell_select
        wait for text 消耗：？？？
        expect text 锻造成功
        tap btn_duanzao
        expect unsent FIREMON_COMPOSE_EQ
    )");
    // The whole record is compared, so a 10 or 12 carried over from the old sword would fail here.
    EXPECT_EQ(*the<DTRole>().getBodyItem(1), (ItemRecord{Forged, 1})) << "it begins anew";
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(Forged), 1);
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(Scroll), 0);
    // Fox began with 25, so the two forges together took 20 of them.
    EXPECT_EQ(soulsOf(Fox), 5);
}

TEST_F(SoulForgeTest, ThePieceOnViewStaysChosenAndIsForgedForNothingButSouls) {
    carry({{Scroll, 1}, {Sword20, 1, 0, 10}});
    play("open UIRefineSoul\ntap btn_xuexi\nwait for btn_duanzao");
    play("tap btn_duanzao\nwait for text 进阶到顶才能锻造\nexpect unsent FIREMON_COMPOSE_EQ");

    // A longer list, in which another piece has come before it.
    carry({{Sword20, 1, 0, 10, 12}, {Sword20, 1, 0, 10}});
    // The piece now in front has its 12 and could be forged. The same refusal as before shows that
    // the choice followed the piece and not its place in the list.
    play("tap btn_duanzao\nwait for text 进阶到顶才能锻造\nexpect unsent FIREMON_COMPOSE_EQ");
}

TEST_F(SoulForgeTest, NothingIsDoneWithTheBagWhileAForgeHasNotAnswered) {
    // Two kinds of request from each of the two caches. Each must hold the bag back by itself, so
    // the loop lets one be answered before it makes the next.
    const std::vector<std::function<void()>> requests = {
        [] { the<CacheRefineSoul>().client2ServerComposeRefineSoulData(BonePill, 1); },
        [] { the<CacheRefineSoul>().client2ServerComposeRefineSoulDataEquip(Sword20, {}); },
        [] { the<CacheSkyBook>().client2ServerComposeLianYaoData(1, 1); },
        [] { the<CacheSkyBook>().client2ServerComposeLianYaoDataEquit(1, {}); },
    };
    for (const auto& request : requests) {
        request();
        EXPECT_TRUE(tellToWaitForBag());
        // Time enough for the answer, which must lift the hold again.
        passSeconds(0.1);
        EXPECT_FALSE(tellToWaitForBag());
    }
}

TEST_F(SoulForgeTest, AMissingScrollIsBoughtOnlyAfterAsking) {
    carry({{Sword20, 1, 0, 10}});
    // With 749 the price of 750 is missed by one, yet the question is still asked and the shortage
    // is told only after BtnConfirm. Cancelling must send no FIREMON_LEARN.
    play(R"(
        server sets lock_gold 749
        open UIRefineSoul
        tap btn_xuexi
        expect text 需要花费 750绑元 购买学习锻造么！
        expect text {TB_propsItem 14020702 name}
        tap BtnCancel
        expect unsent FIREMON_LEARN
        tap btn_xuexi
        tap BtnConfirm
        wait for text 不足
        server sets lock_gold 800
        tap btn_xuexi
        tap BtnConfirm
        wait for btn_duanzao
    )");
    // 800 less the price of 750, so the scroll was paid for exactly once.
    EXPECT_EQ(truth("basic")["lock_gold"].whole(), 50);

    carry({{Sword10, 1}});
    play("tap btn_duanzao\nexpect unsent FIREMON_COMPOSE_EQ\nexpect text 消耗：？？？");
}

TEST_F(SoulForgeTest, OpensWithThePieceThatItIsToldOrTheFirstOfItsClass) {
    carry({{Oilskin, 1, 0, 10}, {15090605, 1, 0, 10}});
    // Both rounds name the same itemID and differ in the grid alone. With grid 1 the piece named
    // is shown. With grid 7 the screen falls back on 15090605, though Oilskin comes first in the
    // bag.
    for (const auto& [grid, piece] : {std::pair{"1", Oilskin}, {"7", 15090605}}) {
        play(R"(open UIRefineSoul {"pos": 1, "itemID": 15090204, "gridId": )" + std::string(grid) +
             "}\nwait for btnReturn");
        EXPECT_EQ(textOf("lab_itemname"), the<Tables>().TB_equipment.find(piece)->name);
        EXPECT_FALSE(isOn("btn_fangju"));
        play("tap btnReturn\nwait until gone UIRefineSoul");
    }
}

TEST_F(SoulForgeTest, APillIsShownWhenTheCauldronHasBurst) {
    carry({});
    own({{Bearer, 7}});
    openPills();
    // The request goes out at the tap, but 0.8 seconds later the success text must still be held
    // back while the brewing is shown. The button is off for that time, so a second brew cannot be
    // started.
    play(R"(
        expect text 成功率：100%
        expect text 气血上限：+120
        picture UIRefineSoul_pills.png
        tap btn_duanzao
        expect sent FIREMON_COMPOSE {"id": 14030001, "count": 1}
        wait 0.8
        picture UIRefineSoul_brewing.png
        expect no text 炼丹成功
    )");
    EXPECT_FALSE(isOn("btn_duanzao"));
    play(R"(
        wait for text 炼丹成功
        expect gotItem
        wait until gone gotItem
        tap btn_duanzao
        wait for text 所需道具不足
        server answers FIREMON_COMPOSE 2
        tap btn_duanzao
        wait for text 炼丹失败
        expect no gotItem
    )");
    EXPECT_TRUE(isOn("btn_duanzao"));
    // Of 7 souls 2 are left: the one brew that worked took 5, and the refused and the failed one
    // took nothing.
    EXPECT_EQ(soulsOf(Bearer), 2);
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(BonePill), 1);
}

TEST_F(SoulForgeTest, PillsKeepTheirSecretUntilTheyAreLearned) {
    openPills();
    EXPECT_EQ(colorOf("lab_success"), (Color{90, 255, 0}));
    play("tap btn_lv");
    EXPECT_EQ(colorOf("lab_success"), colors::White);
    play(
        "tap btn_hong\nexpect text 成功率：？？？\ntap btn_duanzao\nexpect unsent FIREMON_COMPOSE");
    EXPECT_FALSE(isOn("btn_lianyao_cell"));
    the<CacheRefineSoul>().client2ServerLearnRefineSoulData(14030009);
    // Going to btn_bai and back makes the screen show the pill anew, now with its chance of 30% in
    // place of the question marks.
    play("wait for text 学习成功\ntap btn_bai\ntap btn_hong\nexpect text 成功率：30%");
    EXPECT_EQ(colorOf("lab_success"), colors::Red);
    EXPECT_EQ(countOf("soul_count"), 3);
}

}  // namespace
}  // namespace game

/*
 * Leads a hero through the tabs of the smithy and the screens around it, and checks what he sees,
 * what is sent and what becomes of his pieces. A test lays out belongings with wear and carry,
 * which replace what was there, then plays a script of taps, waits and expectations. In a piece's
 * record the fourth number is its strengthening level and the fifth its step. An "expect sent"
 * uses up one request, so an "expect unsent" after it shows that no second one went out. Many
 * tests change the belongings, or hold back the server's news, between a choice and the tap that
 * acts on it.
 */
#include "engine/draw/PictureFile.h"
#include "practice/quests/Goals.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/ui/common/Grids.h"
#include "src/ui/smithy/UISmithy.h"
#include "tests/ui/smithy/AtTheSmithy.h"

using namespace engine;

namespace game {
namespace {

class SmithyTest : public AtTheSmithy {
protected:
    static constexpr int Stone = 14010001;
    static constexpr int BoundStone = 14010005;
    static constexpr int SecondStone = 14010002;

    /// The bag's first piece rises a step, or gives its level to the cape that he wears.
    static constexpr const char* ToForge = "UISmithy {\"tab\": 2}\ntap cell 1\nwait 0.4";
    // Needs a cape in slot 2 and a piece with a level in the bag's first cell. Afterwards only
    // btn_extend is left to tap.
    static constexpr const char* ToInherit = R"(UISmithy {"tab": 4}
        tap Button_ExtendBag
        tap cell 1
        tap Button_ExtendBody
        tap btnExtendBody_2
        wait 0.4
        tap cb_Rune1)";

    void SetUp() override { logInAsHero(20); }
    void openWeapon() { play("open UISmithy\ntap btnBody1\nwait 0.4"); }
    // This is the client's copy of slot 1, so a test that reads it also checks that the news of
    // the piece has arrived.
    static ItemRecord weapon() { return PointedItem::at({ItemPlace::Body, 1}).item; }
};

TEST_F(SmithyTest, TheRateFollowsTheStepAndTheStoneThatIsHeld) {
    wear({{1, {Sword10, 1, 0, 0, 8}}, {2, {Cape10, 1}}});
    carry({{SecondStone, 1}, {14010008, 1}});
    openWeapon();
    play("tap btnStr\nexpect text 请选择强化材料");
    // The bare rate at step 8 is 50. The second stone lifts it to 65, the third is not held and
    // leaves 50, and Image2 acts like its check box. The last tap takes that tick off again, so
    // the order of these rows matters.
    for (const auto& [box, rate] : {std::pair{"CheckBox4", "100"},
                                    {"CheckBox2", "65"},
                                    {"CheckBox3", "50"},
                                    {"Image2", "65"},
                                    {"CheckBox2", "50"}}) {
        play(std::string("tap ") + box);
        EXPECT_EQ(textOf("labSuccessRate"), rate) << box;
    }
    // The message about too little material comes from the tap on CheckBox3. A rate of 65 is below
    // 70, so the automatic run asks first and sends nothing after the cancel. The cape has neither
    // level nor step, and there the same stone goes beyond 100.
    play(R"(
        wait for text 材料不足
        expect no text 超过了100%
        tap CheckBox2
        tap btnAutoStr
        expect text 成功率低于70%,是否继续？
        tap BtnCancel
        expect unsent EQUIPMENT_STRENGTHEN
        tap btnClose
        wait 0.4
        tap btnBody2
        wait for text 您的强化成功率超过了100%.
    )");
}

// Two blows take the sword from 8 to 10. The single plain stone pays for one and a bound stone for
// the other, and no third request may follow, although four bound stones are left.
TEST_F(SmithyTest, AutomaticAttemptsSpendBothStonesAndEndAtTheMaximum) {
    wear({{1, {Sword20, 1, 0, 8}}, {2, {Cape10, 1}}});
    carry({{BoundStone, 5}, {Stone, 1}});
    openWeapon();
    play(R"(
        tap CheckBox1
        tap btnAutoStr
        expect text 取  消
        wait for text 装备强化成功.
        picture smithy-success.png
        wait for text （可升至1阶）
        wait 2
        expect sent EQUIPMENT_STRENGTHEN [2, 1, 14010001]
        expect sent EQUIPMENT_STRENGTHEN [2, 1, 14010005]
        expect unsent EQUIPMENT_STRENGTHEN
    )");
    // At 10 there is nothing more to strengthen, so the button goes off. It belongs to the piece
    // on view: the cape, still at 0, can be struck again.
    EXPECT_EQ(weapon().itemStr, 10);
    EXPECT_FALSE(isOn("btnAutoStr"));
    play("tap btnClose\nwait 0.4\ntap btnBody2\nwait 0.4");
    EXPECT_TRUE(isOn("btnStr"));
}

TEST_F(SmithyTest, AFailureTakesAllLevelsAndACancelEndsAfterTheAttempt) {
    // No row gives this step a chance, and the first stone adds none.
    wear({{1, {Sword10, 1, 0, 7, 13}}});
    // Five stones would pay for five blows. The 4 that are left at the end show that the second
    // tap on btnAutoStr let the running attempt finish and started no other.
    carry({{Stone, 5}});
    openWeapon();
    play(R"(
        tap CheckBox1
        tap btnAutoStr
        tap BtnConfirm
        tap btnAutoStr
        wait for text 装备强化失败.
        wait 0.45
        picture smithy-failure.png
        wait 3
        expect no UIConfirm
        expect no text +7
    )");
    EXPECT_EQ(weapon().itemStr, 0);
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(Stone), 4);
    EXPECT_TRUE(isOn("btnStr"));
}

// After the cancel btnStr is pressed while the blow is still under way. Neither that press nor the
// automatic run may send a second request, and the three seconds give one time to show itself.
TEST_F(SmithyTest, WhoeverStopsWhileTheHammerFallsPaysForNoFurtherBlow) {
    wear({{1, {Sword10, 1}}});
    carry({{Stone, 5}});
    openWeapon();
    play(R"(
        tap CheckBox1
        tap btnAutoStr
        wait 0.5
        tap text 取  消
        finger down btnStr
        finger up
        wait 3
        expect sent EQUIPMENT_STRENGTHEN
        expect unsent EQUIPMENT_STRENGTHEN
    )");
}

// Nine stones would pay for more blows, so only the change of tab can have ended the run after its
// first request.
TEST_F(SmithyTest, AutomaticAttemptsEndWhenHeLooksAtAnotherTab) {
    wear({{1, {Sword10, 1}}});
    carry({{Stone, 9}});
    openWeapon();
    play(R"(
        tap CheckBox1
        tap btnAutoStr
        tap btnCompose
        expect sent EQUIPMENT_STRENGTHEN
        wait 4
        expect unsent EQUIPMENT_STRENGTHEN
    )");
}

TEST_F(SmithyTest, TheRiskIsToldWhereThereIsOneAndNoGainWhereNothingGrows) {
    // Step, level, and whether a failure would take anything.
    for (const auto& [step, level, isRisky] :
         {std::tuple{0, 7, false}, {2, 0, false}, {2, 1, true}, {8, 9, true}}) {
        // A failure costs something only where there is both a step and a level to lose: step 0
        // with level 7 carries no risk, nor does step 2 with level 0, but step 2 with level 1
        // does.
        wear({{1, {Sword20, 1, 0, level, step}}});
        openWeapon();
        EXPECT_EQ(countOf("labRisk"), isRisky) << step << " " << level;
        // A line that stays as it is has one child, and a line that changes has three.
        EXPECT_EQ(part("LVMainAttr").children().size(), 1u) << "the attack stays as it is";
        EXPECT_EQ(part("LVStr").children().size(), 3u) << "the level rises";
        play("expect text +10后可进阶（属性不变）\ntap BtnBack\nwait 0.3");
    }
    // Two pieces have nothing ahead of them: Sword20 one level short of full at its highest step,
    // which is read from the table, and Sword10, which can't rise by steps at all.
    const int most = the<Tables>().TB_equipment.find(Sword20)->max_step;
    for (const ItemRecord& last : {ItemRecord{Sword20, 1, 0, 9, most}, {Sword10, 1}}) {
        wear({{1, last}});
        openWeapon();
        play("expect text 属性不变，也不可进阶\ntap BtnBack\nwait 0.3");
    }
}

TEST_F(SmithyTest, ALostAnswerFreesThePanelAndTheTrueLevelIsShown) {
    wear({{1, {Sword10, 1, 0, 3}}});
    carry({{Stone, 5}});
    openWeapon();
    // Only the answer to the blow is dropped. The blow itself counts, and the piece's new level
    // comes in a message of its own, so the client still learns of 4 and offers +5 as the next.
    server->setCourier([](const Value& message) -> std::vector<practice::Server::Delivery> {
        if (message["m"].whole() == protocolno::EQUIPMENT_STRENGTHEN) return {};
        return {{message}};
    });
    play(R"(
        tap CheckBox1
        tap btnStr
        patience 30
        wait for text 服务器没有回应
        expect text +5
    )");
    EXPECT_EQ(weapon().itemStr, 4);
    EXPECT_TRUE(isOn("btnStr") && isOn("btnAutoStr") && isOn("btnClose"));
    server->setCourier({});
}

TEST_F(SmithyTest, ACancelFreesTheButtonsWhenTheQuestionWasPushedAside) {
    wear({{1, {Sword10, 1, 0, 0, 8}}});
    carry({{Stone, 5}});
    openWeapon();
    play("tap CheckBox1\ntap btnAutoStr\nexpect text 成功率低于70%");
    // Another question takes the place of the smithy's own, and its callbacks are empty, so the
    // cancel reaches nobody in the smithy. The panel must free its buttons all the same, or the
    // next tap on btnAutoStr would do nothing.
    the<UIMgr>().openConfirm("", {.textContent = "别的事"}, {}, {});
    play("wait 0.1\ntap BtnCancel\ntap btnAutoStr\nexpect unsent EQUIPMENT_STRENGTHEN");
    EXPECT_TRUE(isOn("btnStr") && isOn("btnClose"));
}

TEST_F(SmithyTest, AYesComesToNothingWhenTheStonesHaveGoneUnderTheQuestion) {
    wear({{1, {Sword10, 1, 0, 0, 8}}});
    carry({{Stone, 5}});
    openWeapon();
    play("tap CheckBox1\ntap btnAutoStr\nexpect text 成功率低于70%");
    // The stones were there when the question was asked and are gone when it is answered, so they
    // have to be counted again after the yes.
    carry({});
    play("tap BtnConfirm\nexpect text 请选择强化材料\nexpect unsent EQUIPMENT_STRENGTHEN");
    EXPECT_TRUE(isOn("btnStr") && isOn("btnClose"));
}

TEST_F(SmithyTest, TheSmithOpensItAndBothSmithiesCountForTheDailyGoal) {
    constexpr int Smith = 11000003;
    wear({{1, {Sword10, 1}}});
    // The talk is asked for directly, without walking up to the smith. His answer opens the
    // dialogue from which the script goes on.
    the<GnetMgr>().send(protocolno::COMMON_SCENE_QUERY_NPC,
                        Value::table({{"npc_id", Smith}, {"open_ui", 1}}));
    play(R"(
        wait for UINpcDialogue
        tap text 打铁
        wait for UISmithy
        tap btnBody1
        wait 0.4
        tap CheckBox1
        tap btnStr
        wait for text 装备强化成功.
        picture smithy-from-talk.png
        tap BtnBack
        wait until gone UISmithy
        open UISmithy2
        tap btnStrengthen
        tap btn_strengthen
        wait 2
    )");
    // One blow was struck in UISmithy and one in UISmithy2, and the server's own count has to hold
    // both.
    EXPECT_EQ(truth("goals")["done"][static_cast<int>(practice::Goal::Strengthened)].whole(), 2);
}

TEST_F(SmithyTest, EveryRefusalFreesTheButtons) {
    constexpr int WithoutText = -99;
    openWeapon();
    play("tap CheckBox1");
    for (const int code : {int{msgno::FAILED}, WithoutText}) {
        server->refuse(protocolno::EQUIPMENT_STRENGTHEN, code);
        for (const std::string button : {"btnStr", "btnAutoStr"}) {
            // The label that must be gone is the one btnAutoStr bears during an automatic run, so
            // a refusal has to end the run as well as free the buttons.
            play("tap " + button +
                 "\nwait 0.3\nexpect sent EQUIPMENT_STRENGTHEN\nexpect no text 取  消");
            EXPECT_TRUE(isOn("btnStr") && isOn("btnAutoStr") && isOn("btnClose")) << code << button;
        }
    }
}

// The request names the bag's grid 1. The push then puts another sword on that grid, at level 9
// and step 8, and a run that went by the place alone would strike it next.
TEST_F(SmithyTest, AutomaticAttemptsStopWhenAnotherPieceHasTakenThePlace) {
    carry({{Sword10, 1}, {Stone, 9}});
    play(R"(
        open UISmithy
        tap btn_bag
        tap cell 1
        wait 0.4
        tap CheckBox1
        tap btnAutoStr
        wait for text 装备强化成功.
        expect sent EQUIPMENT_STRENGTHEN [1, 1]
        server pushes BAG_ITEM_CHANGE {"1": [15090103, 1, 0, 9, 8]}
        wait until gone layTipDetail
        expect unsent EQUIPMENT_STRENGTHEN
    )");
}

TEST_F(SmithyTest, ManyAttemptsHeatTheAnvilUntilItHasToCool) {
    wear({{1, {Sword10, 1, 0, 0, 13}}});
    carry({{Stone, 99}, {Stone, 99}});
    // The answer tells whether the blow was accepted, not whether the level rose. At step 13 the
    // blows fail, so the piece never becomes full and the loop can go on. Asking the server
    // directly also saves the time of the hammer.
    const auto isStruck = [this] {
        const Value blow = Value::list({ItemPlace::Body, 1, Stone});
        return whole(ask(protocolno::EQUIPMENT_STRENGTHEN, blow)["r"]) ==
               msgno::EQUIP_STRENGTHEN_SUC;
    };
    int attempts = 0;
    while (isStruck()) ++attempts;
    // Eight slots with ten levels each make 80 blows. The 198 stones leave room for more than
    // that, and the loop ends at the latest when they run out.
    EXPECT_GT(attempts, 8 * 10) << "enough for all that a hero wears";
    openWeapon();
    play("tap CheckBox1\ntap btnStr\nwait for text 冷却中,请等待或者花费元宝消除CD时间");
    // Moving the server's clock on by 330 lets the anvil cool. A failed blow is proof enough here,
    // because it shows that the attempt was accepted.
    server->setTime(server->calendar().now() + 330);
    play("wait 1.5\ntap btnStr\nwait for text 装备强化失败.");
}

// Covers three pieces in turn: a cape at its highest step, which can't be forged, a full sword,
// and a sword whose level is above 10.
TEST_F(SmithyTest, AFullPieceRisesAStepForTheStonesOnView) {
    constexpr int Recipe = 14020702, Oilskin = 15090204;
    wear({{1, {Sword20, 1, 0, 10}}, {2, {Oilskin, 1, 0, 0, 12}}});
    carry({{Stone, 6}, {BoundStone, 4}, {Recipe, 1}});
    play(R"(
        open UISmithy {"tab": 2}
        tap btn_equip
        expect no panel_detail
        tap cell 2
        wait for text 已到达最高阶
        wait 0.4
        expect text 不可进阶
    )");
    EXPECT_FALSE(isOn("btn_forge"));
    play(R"(
        tap btn_scroll
        wait 0.4
        tap cell 1
        wait 0.4
        expect text （不变）
        tap btn_forge
        expect sent FIREMON_COMPOSE_EQ {"id": 15090103, "pos": 2, "idx": 1}
        wait for text 进阶成功
        expect gotItem
        wait until gone gotItem
        expect no panel_detail
    )");
    // The step takes all levels with it: level 10 at step 0 becomes level 0 at step 1.
    EXPECT_EQ(weapon(), (ItemRecord{Sword20, 1, 0, 0, 1}));

    // Whoever has learned what else it can become pays for the step on view all the same. This one
    // was strengthened when more was allowed.
    wear({{1, {Sword20, 1, 0, 12, 1}}});
    the<CacheRefineSoul>().client2ServerLearnRefineSoulData(Recipe);
    carry({{Stone, 10}});
    play(R"(
        tap btnCompose
        tap btnAdvanced
        tap cell 1
        wait 0.4
        tap btn_close
        wait 0.4
        expect no panel_detail
        tap btn_equip
        wait 0.4
        expect text 10/10
        tap btn_forge
        wait 0.2
    )");
    // Level 12 counts as full just as 10 does, and the two levels above are not carried over: the
    // sword stands at step 2 with level 0.
    EXPECT_EQ(weapon(), (ItemRecord{Sword20, 1, 0, 0, 2}));
}

TEST_F(SmithyTest, MarksLeadToWhatCanBeComposedUntilItsMaterialsAreSpent) {
    // These amounts are enough for one piece. That matters at the end, where a single composition
    // has to put out all marks.
    carry({{14020301, 3}, {14020342, 7}, {14020362, 2}});
    play(R"(
        open UISmithy
        expect composeFlag
        tap btnCompose
        expect no gridFlag
        tap BtnHigh
        expect gridFlag
    )");
    EXPECT_EQ(countOf("qualityBtnFlag"), 1);
    const auto marks = the<DTBag>().getCanFuseEquip();
    const auto pieces = the<DTBag>().getCanFuseEquipListByQuality(EQUIPTYPE_HIGHGUALITY);
    // Marks count their places from 1 and the list from 0, hence the subtraction.
    EXPECT_TRUE(std::ranges::none_of(marks, [&](const DTBag::FuseChoice& mark) {
        return pieces.at(mark.gridIndex - 1)->id == Sword10;
    })) << "the same materials make a sword, which he can't wear";
    play(R"(
        tap cell 5
        wait 0.4
        expect text 剑客
        expect text 等级  {TB_equipment 15090102 lv}
        tap BtnCloseC
        wait 0.4
        tap cell 1
        wait 0.4
        tap IconEqu_1
        wait for UIBagItem
    )");
    EXPECT_EQ(textOf("labName"), the<DTBag>().getName(14020301));
    // The gift raises one material to 77 where 7 are needed, and the open panel must follow. The
    // other two are still enough for one piece only, so the marks go out although 70 of this one
    // remain.
    play(R"(
        tap btnClose
        server gives 14020342 70
        wait for text 77/7
        tap btn_Compose
        expect sent EQUIPMENT_FUSE [15090002]
        wait for text 合成成功
        expect no composeFlag
        expect no qualityBtnFlag
        expect no gridFlag
    )");
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(Knife10), 1);
}

TEST_F(SmithyTest, ASecondTapComposesNothingWhileTheHammerFalls) {
    // This is enough for three pieces, so the second press fails because of the hammer and not for
    // lack of materials. Once the first piece is done, a further tap has to work again.
    carry({{14020301, 9}, {14020342, 21}, {14020362, 6}});
    play(R"(
        open UISmithy {"tab": 3}
        tap BtnHigh
        tap cell 1
        wait 0.4
        tap btn_Compose
        wait 0.5
        finger down btn_Compose
        finger up
        wait for text 合成成功
        expect sent EQUIPMENT_FUSE
        expect unsent EQUIPMENT_FUSE
        wait 0.5
        tap cell 1
        wait 0.4
        tap btn_Compose
        expect sent EQUIPMENT_FUSE
    )");
}

TEST_F(SmithyTest, WhatWasComposedFliesOffThoughAnotherPieceIsOnView) {
    carry({{14020301, 3}, {14020342, 7}, {14020362, 2}});
    server->setMood(practice::Server::Mood::Slow);
    play(R"(
        open UISmithy {"tab": 3}
        tap BtnHigh
        tap cell 1
        wait 0.4
        tap btn_Compose
        tap BtnCloseC
        wait 0.35
        tap cell 2
        wait for gotItem
    )");
    // The answer comes when cell 2 is already on view. The piece that flies off must bear the
    // picture of what was asked for, not of what is being looked at.
    const auto* icon = dynamic_cast<const Picture*>(part("gotItem").childByTag(GridIconTag));
    ASSERT_NE(icon, nullptr);
    EXPECT_EQ(icon->picture(), the<DTBag>().getIcon(Knife10));
}

TEST_F(SmithyTest, APieceStaysOnViewWhenOneThatWasAskedForBeforeIsComposed) {
    carry({{14020301, 3}, {14020342, 7}, {14020362, 2}});
    server->setMood(practice::Server::Mood::Slow);
    const std::string chooseFirst = R"(
        open UISmithy {"tab": 3}
        tap BtnHigh
        tap cell 1
        wait 0.4
    )";
    // The same piece is chosen again in a newly opened panel before the old answer arrives. That
    // answer must not close the new view, but it does have to bring the amount down to 0/7.
    play(chooseFirst + "tap btn_Compose\ntap BtnBack\nwait until gone UISmithy" + chooseFirst);
    play("wait for text 合成成功\nwait 3\nexpect btn_Compose\nexpect text 0/7");
}

// The first tap chooses the giver and the second the heir. Taking off the heir keeps the giver and
// asks for another heir, while taking off the giver, or closing the panel, starts again with the
// question for a giver.
TEST_F(SmithyTest, ATapOnHeirOrGiverTakesItOffTheAnvil) {
    wear({{1, {Sword20, 1, 0, 2, 3}}, {7, {15090701, 1, 0, 10, 1}}});
    play(R"(
        open UISmithy {"tab": 4}
        tap btnExtendBody_7
        tap btnExtendBody_1
        wait 0.4
        tap Image_ExtendTargetIcon
        wait 0.4
        expect text 请再选择需要继承的装备
        # Whoever looks for another heir in the bag takes this one off, too.
        tap btnExtendBody_1
        wait 0.4
        tap Button_ExtendBag
        wait until gone panel_ExtendDetail
        expect text 请再选择需要继承的装备
        tap Image_ExtendIcon
        expect text 请选择作为消耗的装备
        tap Button_ExtendBody
        tap btnExtendBody_7
        tap btnExtendBody_1
        wait 0.4
        tap btn_close_extend
        expect text 请选择作为消耗的装备
    )");
}

TEST_F(SmithyTest, APieceIsSeenInTheFrameThatMarksIt) {
    const Pixels frame = readPicture(PACKAGE_FOLDER "/res/public/bag_box.png");
    // A pixel has four bytes, the last of which is its opacity. In a frame of 10 by 10 the centre
    // would begin at (5 * 10 + 5) * 4 = 220 and its opacity lie at 223. A value of 0 lets the
    // piece beneath show through.
    const std::size_t centre = (frame.height / 2 * frame.width + frame.width / 2) * 4;
    EXPECT_EQ(frame.bytes.at(centre + 3), 0);
}

TEST_F(SmithyTest, AnHeirTakesLevelAndStepWithARuneThatIsBoughtOnTheSpot) {
    // The hat's level 10 is above the sword's 2, but its step 1 is below the sword's 3. So the
    // second rune, for steps, can do nothing, and the third, for both, does no more than the
    // first.
    wear({{1, {Sword20, 1, 0, 2, 3}}, {2, {Cape10, 1}}, {7, {15090701, 1, 0, 10, 1}}});
    carry({});
    play(R"(
        open UISmithy {"tab": 4}
        tap btnExtendBody_7
        tap btnExtendBody_1
        wait 0.4
        # He is sold none that does nothing.
        tap cb_Rune2
        expect text 材料装备阶数太低，操作无效
        expect no text 是否花费
    )");
    // A rune that was refused must not stay ticked, or the work could be started with it.
    EXPECT_FALSE(dynamic_cast<const CheckBox&>(part("cb_Rune2")).isSelected());
    play(R"(
        tap cb_Rune3
        # Nor does he pay for both before he knows that he gains one.
        expect text 只能继承强化，用转灵符·人就够
        expect no text 是否花费
        tap BtnConfirm
        wait for text 是否花费
        wait 0.4
    )");
    // The price is read from the shop's table, so the test still holds when the price changes.
    const int price = the<Tables>().TB_shop.find(27)->price;
    play("expect text 是否花费" + std::to_string(price) + "元宝购买");
    // The bought rune is 14010103, but the request names the 14010106 that was given afterwards.
    // Ahead of it stand the places, the heir in slot 1 before the giver in slot 7.
    play(R"(
        tap BtnConfirm
        expect sent SHOP_BUY [99, 14010103, 1]
        wait for text +10(满)
        server gives 14010106 1
        wait 0.2
        tap btn_extend
        tap BtnConfirm
        expect sent EQUIPMENT_MIGRATE [2, 1, 2, 7, 14010106]
        wait 0.95
        picture smithy-inherit.png
        wait for text 继承成功
        wait for text 请选择作为消耗的装备
        wait 0.4
        tap btnExtendBody_1
        tap btnExtendBody_2
        wait 0.4
        tap btn_close_extend
        expect text 请选择作为消耗的装备
        wait 0.4
        tap btnStrengthen
    )");
    // The level comes from the hat and the step stays the sword's own, since 3 is more than 1.
    EXPECT_EQ(weapon(), (ItemRecord{Sword20, 1, 0, 10, 3}));
    EXPECT_EQ(countOf("labStr"), 2) << "the hat that was used up is gone from its slot";
}

TEST_F(SmithyTest, ARuneIsSoldOnceThoughItComesLate) {
    wear({{1, {Sword20, 1, 0, 2, 3}}, {7, {15090701, 1, 0, 10, 1}}});
    carry({});
    const std::string wish = R"(
        tap btnExtendBody_7
        tap btnExtendBody_1
        wait 0.4
        tap cb_Rune1
        wait 0.4
    )";
    // The news of the bag is held back for 5 seconds, so after the purchase the client still
    // counts no rune. The detour to another tab must not lead to a second offer.
    play("server holds BAG_ITEM_CHANGE 5\nopen UISmithy {\"tab\": 4}" + wish);
    play("tap BtnConfirm\nexpect sent SHOP_BUY\ntap btnStrengthen\ntap btnExtend" + wish);
    play("expect no text 是否花费\ntap BtnBack\nwait until gone UISmithy");
    // The panel was closed and is opened anew, so the purchase has to be remembered outside it.
    // After the further wait the rune is there and can be spent.
    play("open UISmithy {\"tab\": 4}" + wish);
    play("expect no text 是否花费\nwait 4\ntap cb_Rune1\ntap btn_extend\ntap BtnConfirm");
    play("expect sent EQUIPMENT_MIGRATE");
}

TEST_F(SmithyTest, TheNewPowerIsToldWhenTheWorkIsDone) {
    // At +5 it has a gift of its own.
    constexpr int Heavy = 15091001;
    wear({{1, {Heavy, 1, 0, 4}}, {2, {Cape10, 1, 0, 6}}});
    carry({{14010004, 1}, {14010101, 1}});
    // The hero's power changes in the client as soon as the news arrives, but the number may
    // appear only with the text about the finished work. The old power has to be read before the
    // tap, or there would be nothing to compare with.
    const auto expectLate = [this](const std::string& deed, const std::string& done) {
        const std::int64_t before = the<DTRole>().mFight;
        play("tap " + deed);
        ASSERT_TRUE(passUntil([&] { return the<DTRole>().mFight != before; }));
        const std::int64_t gain = the<DTRole>().mFight - before;
        // A gain of 12 is looked for as ":12" and a loss of 12 as ";12". Both can happen, as the
        // second deed uses up a cape that he wears.
        const std::string number =
            "text " + std::string(gain > 0 ? ":" : ";") + std::to_string(std::abs(gain));
        play("wait 0.6\nexpect no " + number + "\nwait for text " + done + "\nwait for " + number);
    };
    openWeapon();
    play("tap CheckBox4");
    expectLate("btnStr", "装备强化成功.");
    play("wait 3\ntap btnExtend\ntap btnExtendBody_2\ntap btnExtendBody_1\nwait 0.4\ntap cb_Rune1");
    play("tap btn_extend");
    expectLate("BtnConfirm", "继承成功");
}

TEST_F(SmithyTest, WhoHandsOnHisWeaponIsOfferedTheHeirWhenHeHasSeenTheWork) {
    wear({{1, {Knife10, 1, 0, 5}}});
    carry({{Knife20, 1}, {14010101, 1}});
    // The worn knife is used up and leaves slot 1 empty, while its heir lies in the bag. The offer
    // to wear it may not come together with the success text, only after it.
    play(R"(
        wait 3
        open UISmithy {"tab": 4}
        tap btnExtendBody_1
        tap Button_ExtendBag
        tap cell 1
        wait 0.4
        tap cb_Rune1
        tap btn_extend
        wait for text 继承成功
        expect no wearBtn
        wait for wearBtn
        wait 0.2
        picture smithy-heir.png
        tap wearBtn
        wait for text 装备穿戴成功
    )");
    EXPECT_EQ(weapon(), (ItemRecord{Knife20, 1, 0, 5}));
}

TEST_F(SmithyTest, ARuneThatIsToldWhileHeLooksAtAnotherTabCanBeChosen) {
    wear({{1, {Sword20, 1, 0, 2, 3}}, {7, {15090701, 1, 0, 10, 1}}});
    carry({});
    // The rune is told one second late, when he has already gone to another tab. Back on this tab
    // it must count as held, so that the tap ticks it instead of offering another.
    play(R"(
        server holds BAG_ITEM_CHANGE 1
        open UISmithy {"tab": 4}
        tap btnExtendBody_7
        tap btnExtendBody_1
        wait 0.4
        tap cb_Rune1
        wait 0.4
        tap BtnConfirm
        tap btnStrengthen
        wait 2
        tap btnExtend
        tap btnExtendBody_7
        tap btnExtendBody_1
        wait 0.4
        tap cb_Rune1
        tap btn_extend
        tap BtnConfirm
        expect sent EQUIPMENT_MIGRATE
    )");
}

TEST_F(SmithyTest, WhatAnAttemptHasReachedStaysInSightUntilThePieceIsTold) {
    wear({{1, {Sword20, 1, 0, 2}}});
    carry({{Stone, 9}});
    openWeapon();
    // The news of the worn piece is held back for 6 seconds, longer than the first wait of 3.
    // Until it comes, the panel can go only by the answer to the blow.
    play(R"(
        server holds PLAYER_EQUIP_UPDATE 6
        tap CheckBox1
        tap btnStr
        wait for text 装备强化成功.
        wait 3
        expect text +3
        tap btnStr
        expect sent EQUIPMENT_STRENGTHEN
        wait for text 装备强化成功.
        wait 4
        expect text +4
    )");
}

TEST_F(SmithyTest, WhoeverInheritsSeesBeforehandWhetherItAddsPower) {
    constexpr int WithSkills = 15091002;
    // The cape gives level 10 to two heirs in turn. The weapon in slot 1 gains power by it, while
    // the piece in slot 3 rises in level and adds none, which has to be said before anything is
    // spent.
    wear({{1, {WithSkills, 1}}, {2, {Cape10, 1, 0, 10}}, {3, {15090301, 1}}});
    carry({{14010101, 1}});
    play(R"(
        open UISmithy {"tab": 4}
        tap btnExtendBody_2
        tap btnExtendBody_1
        wait 0.4
        tap cb_Rune1
        expect text +10(满)
        expect no text （不变）
        tap Image_ExtendTargetIcon
        wait 0.4
        tap btnExtendBody_3
        wait 0.4
        tap cb_Rune1
        expect text （不变）
        # He knows it before he buys a rune, too.
        tap cb_Rune3
        tap BtnConfirm
        expect text 战力不变
    )");
}

TEST_F(SmithyTest, NoRuneIsSoldOrSpentForAnHeirWhoCannotRise) {
    // The cape can have no steps.
    wear({{1, {Sword20, 1, 0, 10, 3}}, {2, {Cape10, 1, 0, 10}}});
    const std::string choose = R"(
        open UISmithy {"tab": 4}
        tap btnExtendBody_1
        tap btnExtendBody_2
        wait 0.4
    )";
    play(choose);
    for (const std::string rune : {"cb_Rune2", "cb_Rune3"}) {
        play("tap " + rune + "\nexpect text 继承的装备不能再提升\nexpect no text 是否花费\nwait 3");
    }
    // At level 9 the cape can gain one level and still no step. So the third rune is answered with
    // the hint that the first is enough, and no longer with a flat refusal.
    wear({{1, {Sword20, 1, 0, 10, 3}}, {2, {Cape10, 1, 0, 9}}});
    play("tap BtnBack\nwait until gone UISmithy" + choose);
    play("tap cb_Rune3\nexpect text 只能继承强化，用转灵符·人就够\ntap BtnCancel");

    // Nor for one who has got what he was to have while the question stood.
    play(R"(
        server gives 14010101 1
        wait 0.4
        tap cb_Rune1
        tap btn_extend
        tap BtnConfirm
        tap cb_Rune3
        expect text 只能继承强化，用转灵符·人就够
        wait for text 继承成功
        tap BtnConfirm
        wait 0.4
        expect no text 是否花费
    )");
    // The sword was used up just before, so both pieces are laid out again for the next case.
    wear({{1, {Sword20, 1, 0, 10, 3}}, {2, {Cape10, 1, 0, 9}}});
    play("tap BtnBack\nwait until gone text 继承成功" + choose);
    play("tap cb_Rune3\ntap BtnConfirm\nexpect text 是否花费");
    // The giver vanishes while the question of the price stands open. His yes must then buy
    // nothing, as the rune would have no use.
    wear({{2, {Cape10, 1, 0, 9}}});
    play("wait 0.4\ntap BtnConfirm\nwait 0.2\nexpect unsent SHOP_BUY");
}

TEST_F(SmithyTest, WhoeverWouldUseUpTheBestThatHeWearsIsAskedBefore) {
    const std::string inherit = "\ntap cell 1\nwait 0.4\ntap cb_Rune1\ntap btn_extend\n";
    wear({{1, {Sword20, 1, 0, 5}}});
    carry({{Knife10, 1}, {Sword20, 1, 0, 5}, {14010101, 1}});
    play("open UISmithy {\"tab\": 4}\ntap btnExtendBody_1\ntap Button_ExtendBag" + inherit);
    // A cancel does not count as an answer for later: the second tap has to ask again.
    play("expect text 更强，会消失\ntap BtnCancel\ntap btn_extend\nexpect text 更强，会消失");
    // His yes is not meant for what has taken its place meanwhile.
    wear({{1, {Sword20, 1, 0, 6}}});
    play("tap BtnConfirm\nwait 0.2\nexpect unsent EQUIPMENT_MIGRATE");

    // Now the giver is the sword from the bag's second cell, and the one he wears is better.
    // Nothing he would miss is lost, so the request goes out without a question, with the heir on
    // grid 1 before the giver on grid 2.
    play("tap Image_ExtendIcon\nwait 0.4\ntap cell 2" + inherit +
         "expect sent EQUIPMENT_MIGRATE [1, 1, 1, 2]");
}

TEST_F(SmithyTest, WhoeverHandsOnWhatHeWearsIsToldWhyHeWillMissIt) {
    constexpr int Knife60 = 15090007;
    wear({{1, {Knife20, 1, 0, 5}}, {2, {Cape10, 1, 0, 2}}});
    carry({{Knife60, 1}, {Sword20, 1}, {14010101, 1}});
    play("open UISmithy {\"tab\": 4}\ntap btnExtendBody_1");
    // None of these heirs can fill the place of the knife: the cape belongs in another slot, one
    // knife needs level 60, and the sword is for another class. The last row taps its cell without
    // opening the bag, which the row before has done, so their order matters.
    for (const auto& [heir, reason] : {std::pair{"btnExtendBody_2", "该部位就空了"},
                                       {"Button_ExtendBag\ntap cell 1", "要60级才能穿戴"},
                                       {"cell 2", "只有剑客能穿戴"}}) {
        play(std::string("tap ") + heir + "\nwait 0.4\ntap cb_Rune1\ntap btn_extend\nexpect text " +
             reason + "\ntap BtnCancel\ntap Image_ExtendTargetIcon\nwait 0.4");
    }
    // The cape can't be replaced by a knife, however good.
    play("tap Image_ExtendIcon\ntap Button_ExtendBody\ntap btnExtendBody_2\ntap Button_ExtendBag");
    play("tap cell 1\nwait 0.4\ntap cb_Rune1\ntap btn_extend\nexpect text 该部位就空了");
    play("expect unsent EQUIPMENT_MIGRATE");
}

TEST_F(SmithyTest, APieceIsNotItsOwnHeirWhereverItsCellHasMoved) {
    // The giver lies on grid 2. The push sets the count on grid 1 to 0, so the giver moves up to
    // the first cell while its grid stays the same. Whoever compared cell numbers would take it
    // for another piece.
    carry({{Sword20, 1}, {Sword10, 1, 0, 5}});
    play(R"(
        open UISmithy
        tap btnExtend
        tap Button_ExtendBag
        tap cell 2
        server pushes BAG_ITEM_CHANGE {"1": [15090103, 0, 0, 0, 0]}
        wait 0.1
        tap cell 1
        expect text 无法继承同一件装备
        expect no panel_ExtendDetail
    )");
}

TEST_F(SmithyTest, APieceIsSeenWhereverItCanBeChosenAndSoIsWhatTakesItsPlace) {
    for (const auto& [way, holder] :
         {std::pair<std::string, std::string>{"UIRole", "btnBody1"},
          {"UIBag", "btnBody1"},
          {"UIBag", "pagBag"},
          {"UISmithy", "btnBody1"},
          {"UISmithy\ntap btn_bag", "pagBag"},
          {"UISmithy {\"tab\": 2}", "forgePageView"},
          {"UISmithy {\"tab\": 4}", "btnExtendBody_1"},
          {"UISmithy {\"tab\": 4}\ntap Button_ExtendBag", "PageView_ExtendBag"},
          {"UISmithy2", "btnBody1"}}) {
        // The same piece is both worn and in the bag, so one layout serves the screens that show
        // either.
        const auto have = [this](int piece) {
            wear({{1, {piece, 1, 0, 10}}});
            carry({{piece, 1, 0, 10}});
        };
        have(Sword20);
        play("open " + way);
        EXPECT_TRUE(shows(holder, Sword20)) << way;
        have(Knife20);
        // Nothing is tapped or opened between the new belongings and this check. The open screen
        // has to follow the news by itself, and the old picture must be gone.
        EXPECT_TRUE(shows(holder, Knife20) && !shows(holder, Sword20)) << way;
        the<UIMgr>().closeAll();
        passSeconds(0.1);
    }
}

TEST_F(SmithyTest, WhatIsCalledAPiecesPowerIsWhatItAdds) {
    wear({{2, {Cape10, 1}}});
    const std::int64_t without = the<DTRole>().mFight;
    wear({{1, {Sword20, 1, 0, 10}}, {2, {Cape10, 1}}});
    // The hero's power is read with the cape alone and then with the sword as well. The difference
    // is what the sword adds, and each of the four labels has to show it to within 1.
    const auto added = static_cast<double>(the<DTRole>().mFight - without);
    for (const auto& [way, label] :
         {std::pair<std::string, std::string>{"UIBag\ntap btnBody1", "labFight"},
          {"UISmithy\ntap btnBody1", "labFighting"},
          {"UISmithy {\"tab\": 2}\ntap cell 1", "labFighting2"},
          {"UISmithy {\"tab\": 4}\ntap btnExtendBody_2\ntap btnExtendBody_1", "Label_zdl"}}) {
        play("open " + way + "\nwait 0.4");
        EXPECT_NEAR(std::stod(textOf(label)), added, 1) << way;
        the<UIMgr>().closeAll();
        passSeconds(0.1);
    }
}

TEST_F(SmithyTest, TheSmithSaysHowManyStonesAndRunesAreLeft) {
    wear({{1, {Sword10, 1}}, {2, {Cape10, 1}}});
    carry({{Stone, 5}, {14010101, 2}});
    openWeapon();
    EXPECT_EQ(textOf("LabelLastNum1") + textOf("LabelLastNum2"), "剩[5]剩[0]");
    play(R"(
        tap btnExtend
        tap btnExtendBody_2
        tap btnExtendBody_1
        wait 0.4
        tap cb_Rune1
        expect text 材料装备强化太低，操作无效
    )");
    // The tap on a rune that would do nothing was refused, so both are still there. Joining the
    // two labels checks them in one comparison.
    EXPECT_EQ(textOf("lab_RuneNum1") + textOf("lab_RuneNum2"), "剩[2]剩[0]");
}

TEST_F(SmithyTest, NothingIsUsedUpWhileTheBagIsBeingSorted) {
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {"UISmithy\ntap btnBody2\nwait 0.4\ntap CheckBox1", "btnStr", "EQUIPMENT_STRENGTHEN"},
        {ToForge, "btn_forge", "FIREMON_COMPOSE_EQ"},
        {ToInherit, "btn_extend", "EQUIPMENT_MIGRATE"},
        {"UIBag\ntap btnBatchSale", "btnConfirm", "BAG_QUICK_SELL_ITEM"}};
    for (const auto& [way, button, request] : cases) {
        // Laid out anew for each case, because the request that finally goes out uses things up.
        wear({{2, {Cape10, 1}}});
        carry({{Sword20, 1, 0, 10}, {Sword10, 1}, {14010101, 1}, {Stone, 20}});
        the<DTBag>().sendArrangeItems();
        // The first sorting is over before the screen opens, so the chosen cells are settled. The
        // answer to the second is held back for a second, and during that time the button must
        // send nothing.
        play("wait 0.2\nopen " + way + "\nserver holds BAG_COLLATING_ITEM_LIST 1");
        the<DTBag>().sendArrangeItems();
        play("tap " + button + "\nwait 0.2\nexpect unsent " + request);
        // The same tap goes through once the sorting has been answered, so the choice has outlived
        // the wait.
        play("wait 1\ntap " + button + "\nexpect sent " + request);
        play("server holds BAG_COLLATING_ITEM_LIST 0\nwait 3");
        the<UIMgr>().closeAll();
        passSeconds(0.1);
    }
}

TEST_F(SmithyTest, WhatHasTakenTheChosenPiecesPlaceIsLeftAlone) {
    wear({{2, {Cape10, 1}}});
    for (const auto& [way, button] :
         {std::pair<std::string, std::string>{ToForge, "btn_forge"}, {ToInherit, "btn_extend"}}) {
        carry({{Sword20, 1, 0, 10}, {Stone, 20}, {14010101, 1}});
        play("open " + way);
        // The new piece has the same grid, level and step as the chosen one and differs only in
        // its id. Comparing the place or the level would not notice the exchange.
        carry({{Knife20, 1, 0, 10}, {Stone, 20}, {14010101, 1}});
        play("tap " + button + "\nwait 0.2");
        play("expect unsent FIREMON_COMPOSE_EQ\nexpect unsent EQUIPMENT_MIGRATE");
        the<UIMgr>().closeAll();
        passSeconds(0.1);
    }
}

TEST_F(SmithyTest, TheGuideIsPointedAtTheBestOfTheFirstSixSlots) {
    // A piece in slot 8 does not count, even at step 5, and with the first six slots empty the
    // answer is slot 1. Equal pieces in slots 1 and 2 give slot 1. In the last row a piece at step
    // 1 comes before Sword20 at step 0.
    const std::pair<std::map<int, ItemRecord>, int> cases[] = {
        {{{8, {15090801, 1, 0, 0, 5}}}, 1},
        {{{1, {Sword10, 1}}, {2, {Cape10, 1}}}, 1},
        {{{1, {Knife1, 1}}, {6, {15090604, 1}}}, 6},
        {{{1, {Sword20, 1}}, {4, {15090401, 1, 0, 0, 1}}}, 4}};
    play("open UISmithy");
    for (const auto& [worn, slot] : cases) {
        wear(worn);
        const Point corner = part("btnBody" + std::to_string(slot)).toWorld({});
        // The guide is given a point on the screen and not a slot, so it is compared with the
        // corner of that slot's button.
        EXPECT_EQ(UISmithy::getTheBestChoose(), corner) << slot;
    }
}

}  // namespace
}  // namespace game

/*
 * Plays the bag screen UIBag with its side screens for looking at, wearing, using and selling
 * things. Requests name a grid by number, not the thing in it, so many tests change a grid between
 * the tap and the answer and expect that nothing goes out. The bag exists twice, as the practice
 * server's truth and as the client's DTBag, and a test has to set both before it starts. From then
 * on the server's pushes keep them alike, and the last test checks that they still are.
 */
#include "engine/base/Random.h"
#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/bag/UIBag.h"
#include "src/ui/bag/UIBagOcc.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

// The names carry the level. For the hero of 20 the pieces of 10 are outgrown and Knife60 is out
// of reach; the sword belongs to another profession.
constexpr int Knife10 = 15090002;
constexpr int Knife20 = 15090003;
constexpr int Knife60 = 15090007;
constexpr int Sword10 = 15090102;
constexpr int Cape10 = 15090202;
constexpr int Noodles = 14000002;
constexpr int Chest = 14110101;
constexpr int Ribbon = 14090304;

class BagScreenTest : public ScreenTest {
protected:
    /// The hero of level 20 opens a bag that holds just these, from grid 1 on.
    UIBag& openWith(const std::vector<ItemRecord>& items) {
        logInAsHero(20);
        Value grids = Value::list({});
        for (const ItemRecord& item : items) grids.append(item.values());
        // The server needs the goods to act on requests, and the client needs the message to show
        // them. With one alone the two would disagree from the start.
        setTruth("bag", grids);
        push(protocolno::BAG_GET_ITEM_LIST, grids, msgno::BAG_GET_ITEM_LIST_SUC);
        return *the<UIMgr>().open<UIBag>();
    }

    // Adds up the table's sale prices for the text of the batch sale, so the order of the pieces
    // doesn't matter.
    static std::string offerFor(std::initializer_list<int> equipment) {
        int price = 0;
        for (const int id : equipment) price += the<Tables>().TB_equipment.find(id)->sell_money;
        return "售出可获得 " + std::to_string(price) + " 金币";
    }
};

TEST_F(BagScreenTest, ABagReachedFromTheBagTakesItsPlace) {
    openWith({{Noodles, 7}});
    // The way leads from the bag over two other screens back to a bag. It must replace the first
    // one, and the count of one screen below shows that nothing is left under it.
    play(R"(
        open UIBagItem {"itemID": 14020343}
        open UIHeCheng
        tap changeBtn
        server gives 15090002 1
        wait 0.3
    )");
    EXPECT_EQ(the<UIMgr>().getUICount(), 1);
    EXPECT_EQ(countOf("com_fightDown"), 1) << "the new piece is drawn";
}

TEST_F(BagScreenTest, TabsShowTheirKindsAndPagesTurn) {
    openWith({{Ribbon, 1}, {Noodles, 7}, {Knife10, 1}});
    EXPECT_EQ(countOf("labCount"), 2);
    play(R"(
        tap btnRight
        expect text 2 / 5
        tap btnMed
        expect text 1 / 5
        expect no labNoItems
    )");
    EXPECT_EQ(countOf("labCount"), 1) << "what a quest needs is under all alone";
    // The empty tab fills by itself when something of its kind arrives. The drag to the left turns
    // the page as btnRight does.
    play(R"(
        tap btnOther
        expect text 没有相应的物品
        server gives 14020401 5
        wait until gone labNoItems
        wait 1
        drag 900 330 to 600 330 in 0.3
        wait for text 2 / 5
        tap btnReturn
        wait until gone UIBag
    )");
}

TEST_F(BagScreenTest, WearsAndTakesOffAndMarksWhatIsBetter) {
    openWith({{Sword10, 1}, {Knife10, 1}});
    // Reads the label afresh at each call, since the power changes with what is worn.
    const auto power = [] {
        return findNodeByName<Text>(the<UIMgr>().get<UIBag>(), "labPower")->text();
    };
    const std::string before = power();
    EXPECT_EQ(countOf("com_fightDown"), 1) << "another profession's piece has no mark";
    // With the knife off the slot is empty, and the mark on Knife10 turns from worse to better.
    // Cell 1 then shows the knife, yet the request names grid 2: cells follow the order on view,
    // not the grids. The second number is the slot on the body.
    play(R"(
        server pushes PLAYER_UPDATE_BASIC {"equip_up_data": {"up_lev": {"1": 7}}}
        wait 0.2
        tap btnBody1
        expect text 部位强化 +7
        expect text 穿戴中
        tap text 脱下
        expect sent BAG_UNEQUIP_ITEM [1]
        wait for text 你脱下了
        expect no com_fightDown
        expect com_fightUp
        tap cell 1
        expect no text 穿戴中
        expect text {TB_equipment 15090002 name}
        tap action 1
        expect sent BAG_EQUIP_ITEM [2, 1]
        wait for text 你穿上了
        expect no UIBagEquip
    )");
    EXPECT_EQ(the<DTRole>().getBodyItemID(1), Knife10);
    EXPECT_LT(std::stoi(power()), std::stoi(before));

    // Only what is worn changes here, not the bag, and the marks must still be drawn anew.
    const Value worn = Value::table({{1, ItemRecord{Knife60, 1}.values()}});
    push(protocolno::PLAYER_GET_EQUIP_DATA, worn, msgno::PLAYER_GET_EQUIP_DATA_SUC);
    play("expect com_fightDown\nexpect no com_fightUp");
}

TEST_F(BagScreenTest, ThePageTurnsToWhatHeTakesOffUnlessHeLeafsHimself) {
    // Ten swords and the knife make eleven things. The gift leaves the page alone, but a piece
    // taken off leads to page 2, where it lands. When he leafs back himself before the delayed
    // news arrives, his page counts.
    openWith(std::vector<ItemRecord>(10, {Sword10, 1}));
    play(R"(
        server gives 15090002 1
        wait 0.4
        expect text 1 / 5
        tap btnBody1
        tap action
        wait for text 2 / 5
        tap btnEquip
        expect text 1 / 5
        server holds BAG_ITEM_CHANGE 1
        tap btnBody2
        tap action
        wait for text 2 / 5
        tap btnBody3
        tap action
        tap btnLeft
        wait 2
        expect text 1 / 5
    )");
    // Ten swords, the knife given and three pieces taken off.
    EXPECT_EQ(the<DTBag>().mBagGrid.size(), 14u);
}

TEST_F(BagScreenTest, WhatIsAboveTheLevelCanOnlyBeSold) {
    openWith({{Knife60, 1}});
    const std::int64_t money = the<DTRole>().money;
    // Wearing is refused before anything is sent. The sale names the grid and the number of
    // pieces.
    play(R"(
        tap cell 1
        tap action 1
        expect unsent BAG_EQUIP_ITEM
        tap action 2
        tap BtnConfirm
        expect sent BAG_SELL_ITEM [1, 1]
        wait for text 出售道具成功
    )");
    EXPECT_EQ(the<DTRole>().money, money + the<DTBag>().getSellMoney(Knife60));
}

TEST_F(BagScreenTest, OnlyWhatIsOutgrownIsSoldWithoutAQuestion) {
    openWith({{Knife20, 1}, {Knife10, 1}});
    // With Knife10 worn, Knife20 would be a gain and its sale needs a question, while the second
    // Knife10 is no better and goes at once.
    push(protocolno::PLAYER_EQUIP_UPDATE, Value::table({{1, Value::list({Knife10, 1, 0, 0, 0})}}));
    play(R"(
        tap cell 1
        tap action 2
        expect text 穿上会更强
        tap BtnCancel
        expect unsent BAG_SELL_ITEM
        tap btnClose
        tap cell 2
        tap action 2
        expect sent BAG_SELL_ITEM [2, 1]
    )");
}

TEST_F(BagScreenTest, NoLevelOrStepIsSoldWithoutAQuestion) {
    // Both pieces have been worked on, as their later fields show: 12 in the fifth of one and 3 in
    // the fourth of the other. That alone calls for the question, and cancelling sends nothing.
    openWith({{Knife20, 1, 0, 0, 12}, {Knife10, 1, 0, 3}});
    play(R"(
        tap cell 1
        tap action 2
        tap text 取消
        tap action 2
        expect unsent BAG_SELL_ITEM
        tap BtnConfirm
        expect sent BAG_SELL_ITEM [1, 1]
        wait for text 出售道具成功
        tap cell 2
        tap action 2
        expect unsent BAG_SELL_ITEM
        tap BtnConfirm
        expect sent BAG_SELL_ITEM [2, 1]
    )");
}

TEST_F(BagScreenTest, UsesOneOrManyAndShowsWhatAPackageHeld) {
    openWith({{Chest, 1}, {Noodles, 7}});
    // The number starts at all 7, so one tap on btnSub makes it 6. Plain use ends with a text; the
    // package shows what it held, and its things fly into the bag after the list is closed.
    play(R"(
        tap cell 2
        tap text 批量使用
        tap btnSub
        tap text 使用
        expect sent BAG_USE_ITEM [2, 6]
        wait for text 使用道具成功
        expect Armature
        expect no UIBagItem
        expect no UIChestShow
        tap cell 1
        tap action 1
        wait for text 你开启了[{TB_propsItem 14110101 name}]，获得了：
        tap entry 1
        tap btnClose
        tap okBtn
        expect no UIChestShow
        wait 0.5
        expect flyingCell
        wait until gone flyingCell
        expect UIBag
    )");
}

TEST_F(BagScreenTest, ABagThatWasOpenedAnewHearsOfWhatWasUsedBefore) {
    openWith({{Noodles, 7}});
    // The answer comes when the bag that asked is gone. The new one must take it up.
    play(R"(
        server slow
        tap cell 1
        tap action 1
        expect sent BAG_USE_ITEM
        tap btnReturn
        wait until gone UIBag
        open UIBag
        wait for text 使用道具成功
        expect UIBag
    )");
}

TEST_F(BagScreenTest, TheBagTellsOfALevelGainedMeanwhile) {
    const UIBag& bag = openWith({});
    // Looks inside this very bag, so it has to stay open while the labels are read.
    const auto label = [&bag](const char* name) { return partOf<Text>(&bag, name)->text(); };
    EXPECT_EQ(label("labLevel"), "20 级");
    const std::string power = label("labPower");
    practice::earn(role(), Value::table({{"exp", 100000}}));
    passSeconds(0.2);
    EXPECT_NE(label("labLevel"), "20 级");
    EXPECT_NE(label("labPower"), power);
}

TEST_F(BagScreenTest, AHornLeadsToTheChatInsteadOfBeingUsedUp) {
    Value told;
    // Puts a bare screen in place of the chat and keeps the arguments it is opened with. The
    // variable must live as long as the screen can be opened, as it is caught by reference.
    the<UIMgr>().addScreenType("UIChat", [&told](const Value& arguments) {
        told = arguments;
        return make<UIBase>("");
    });
    openWith({{Horn, 1}});
    play(
        "tap cell 1\ntap action 1\nexpect unsent BAG_USE_ITEM\nexpect no UIBag\nexpect no "
        "UIBagItem");
    EXPECT_EQ(told["channel"].whole(), 6);
}

TEST_F(BagScreenTest, TheBlankBookLeadsToThePassiveSkills) {
    openWith({{14000022, 1}});
    play("tap cell 1\ntap action 1\nwait for UISkill\nexpect unsent BAG_USE_ITEM");
    play("wait for text {TB_skill_lev 20110101 name}");
}

TEST_F(BagScreenTest, SortingRestsForTenSeconds) {
    openWith({{Noodles, 7}, {Noodles, 2}});
    // The tap at 1 second left must still be ignored; a second later the button has its own text
    // back.
    play(R"(
        tap btnArrange
        expect sent BAG_COLLATING_ITEM_LIST
        expect text 整理(10)
        wait 9
        tap btnArrange
        expect unsent BAG_COLLATING_ITEM_LIST
        expect text 整理(1)
        wait 1
        expect text 整  理
    )");
    // The piles of 7 and 2 have become one.
    EXPECT_EQ(countOf("labCount"), 1);
}

TEST_F(BagScreenTest, ABatchSaleSellsWhatIsOutgrownAndLeftInIt) {
    // The grids are numbered from 1 in this order. Three pieces are outgrown, in grids 2 to 4;
    // Knife20 and the noodles must not be on offer.
    openWith({{Knife20, 1}, {Knife10, 1}, {Sword10, 1}, {Cape10, 1}, {Noodles, 1}});
    const int marksInBag = countOf("com_fightDown");
    play("tap btnBatchSale\ntap btnCancel\nexpect no UIBagBatchSale");
    play("tap btnBatchSale\nexpect text " + offerFor({Knife10, Sword10, Cape10}) + ", 是否继续?");
    play("tap imgItem2\nexpect text " + offerFor({Knife10, Cape10}));
    EXPECT_EQ(countOf("com_fightDown"), marksInBag + 2) << "knife and cape, each shown once";
    // With the sword taken out, grids 4 and 2 go, and the sword in grid 3 remains. Taking out the
    // last piece closes the offer. Then grid 3 becomes a Knife60 under the open offer, so
    // confirming must send nothing.
    play(R"(
        tap btnConfirm
        expect sent BAG_QUICK_SELL_ITEM [[4, 2]]
        wait for text 一键出售成功
        tap btnBatchSale
        tap imgItem1
        expect no UIBagBatchSale
        expect unsent BAG_QUICK_SELL_ITEM
        tap btnBatchSale
        server pushes BAG_ITEM_CHANGE {"3": [15090007, 1, 0, 0, 0]}
        wait 0.1
        tap btnConfirm
        expect unsent BAG_QUICK_SELL_ITEM
        tap btnBatchSale
        expect text 没有适合的物品可以出售
    )");
}

TEST_F(BagScreenTest, ABatchSaleOffersNothingBetterThanWhatIsWornNorWorkedOn) {
    openWith({{Knife10, 1}, {Cape10, 1}, {Sword10, 1}, {Sword10, 1, 0, 3}, {Sword10, 1, 0, 0, 1}});
    // The lesser piece in slot 1 makes Knife10 a gain, and the empty slot 2 does the same for the
    // cape. Of the swords two have been worked on, so grid 3 alone is left.
    push(protocolno::PLAYER_EQUIP_UPDATE, Value::table({{1, Value::list({15090001, 1, 0, 0, 0})}}));
    push(protocolno::PLAYER_EQUIP_UPDATE, Value::table({{2, Value::list({0, 0, 0, 0, 0})}}));
    play("tap btnBatchSale\nexpect text " + offerFor({Sword10}));
    play("tap btnConfirm\nexpect sent BAG_QUICK_SELL_ITEM [[3]]");
}

TEST_F(BagScreenTest, ABatchSaleLeavesAloneWhatLiesInGridZero) {
    openWith({});
    // A list counts from 1, so it takes a table to put something into grid 0. This goes to the
    // client only.
    const Value grids =
        Value::table({{0, ItemRecord{Knife20, 1}.values()}, {1, ItemRecord{Knife10, 1}.values()}});
    push(protocolno::BAG_GET_ITEM_LIST, grids, msgno::BAG_GET_ITEM_LIST_SUC);
    play("tap btnBatchSale\nexpect text " + offerFor({Knife10}));
    play("tap btnConfirm\nexpect sent BAG_QUICK_SELL_ITEM [[1]]");
}

TEST_F(BagScreenTest, NothingIsSentAboutAGridThatHoldsSomethingElseByNow) {
    openWith({{Knife10, 1}, {Noodles, 7}});
    // First the knife keeps its id but gains a 9 in a later field, then the noodles become another
    // item while their number is being chosen. Either is enough to close the view without a sale.
    play(R"(
        tap cell 1
        server pushes BAG_ITEM_CHANGE {"1": [15090002, 1, 0, 9, 0]}
        wait 0.1
        tap action 2
        expect no UIBagEquip
        tap cell 2
        tap action 3
        expect UIUpDown
        server pushes BAG_ITEM_CHANGE {"2": [14000006, 7, 0, 0, 0]}
        wait 0.1
        tap text 出售
        expect no UIBagItem
        expect unsent BAG_SELL_ITEM
    )");
}

TEST_F(BagScreenTest, FoodCountsDownAndSpoils) {
    constexpr int Chicken = 14999001;
    // 259200 seconds are three days, so two seconds after the gift 2 days, 23 hours and 59 minutes
    // are left.
    addRows(the<Tables>().TB_propsItem,
            "14999001\n    name: 烧鸡\n    icon: res/icon/item/14000002.png\n"
            "    valid_time: 259200");
    openWith({});
    play(R"(
        server gives 14999001 2
        wait 2
        tap cell 1
        expect text 剩余: 2天23时59分
        tap btnClose
    )");
    // Three days on from now is past the end, since some of the time had gone already.
    server->setTime(server->calendar().now() + 3 * SecondsOfDay);
    passSeconds(0.1);
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(Chicken), 0);
}

TEST_F(BagScreenTest, InReplaceModeAWornSlotTakesThePieceTappedLast) {
    UIBag& bag = openWith({{Knife10, 1}});
    // The view is closed again, but the knife stays the piece tapped last, and the replacing goes
    // by that.
    play("tap cell 1\ntap btnClose");
    bag.setReplaceMode(true);
    play("tap 900 500\nexpect no layOcc\nexpect unsent BAG_EQUIP_ITEM");
    const auto veil = make<UIBagOcc>(bag);
    bag.addChild(veil, 2000);
    // A copy, so the 7 is seen on the veil and what he really wears is unchanged. It needs
    // something in slot 1 to copy.
    ItemRecord worn = *the<DTRole>().getBodyItem(1);
    worn.itemStr = 7;
    veil->drawSlot(1, worn);
    // A tap beside the slots asks him to choose again and keeps the veil. The slot then sends grid
    // 1 to slot 1 and ends the mode.
    play(R"(
        expect text +7
        picture bag-replacing.png
        tap 270 300
        expect text 请重新选择
        tap btnBody1
        expect sent BAG_EQUIP_ITEM [1, 1]
        expect no UIBagOcc
    )");
    EXPECT_FALSE(bag.isReplaceMode());
}

TEST_F(BagScreenTest, WithASlowServerNothingGoesThatWasNotPointedAt) {
    logInAsHero(20);
    server->setMood(practice::Server::Mood::Slow);
    auto& screens = the<UIMgr>();
    std::string pointedAt;
    int requests = 0;
    // Looks at each request to sell, use or wear as it reaches the server. The second part of the
    // payload is the grid; what the server holds there must bear the name that the player last saw
    // on the screen.
    server->overhear([&](const practice::Request& request) {
        const int message = request.message;
        if (message != protocolno::BAG_SELL_ITEM && message != protocolno::BAG_USE_ITEM &&
            message != protocolno::BAG_EQUIP_ITEM) {
            return;
        }
        ++requests;
        EXPECT_EQ(the<DTBag>().getName(whole(truth("bag")[request.payload[1].whole()][1])),
                  pointedAt);
    });
    Random chance;
    // A fixed seed makes each run take the same choices, so a failure can be repeated.
    chance.seed(7);
    const auto any = [&chance](int most) { return chance.whole(1, most); };
    for (int deed = 0; deed < 300; ++deed) {
        const std::string top = screens.getTopUIType();
        // Now and then something arrives, and below the bag is sorted, so grids change under the
        // open screens.
        if (any(12) == 1) practice::give(role(), {{any(2) == 1 ? Knife10 : Noodles, 1}}, {});
        if (top == "UIBag" && any(5) == 1) {
            the<DTBag>().sendArrangeItems();
        } else if (top == "UIBag") {
            play("tap cell " + std::to_string(any(9)));
            // The name on the right, where equipment is compared.
            const char* page = screens.getTopUIType() == "UIBagEquip" ? "pagEquip2" : "pagEquip1";
            if (const auto* view = findNodeByName<Node>(screens.getTopUI(), page)) {
                pointedAt = partOf<Text>(view, "labName")->text();
            }
        } else if (top == "UIUpDown") {
            play("tap btnSure");
        } else if (top == "UIBagEquip" || top == "UIBagItem") {
            const int buttons = countOf("action");
            // A screen without buttons can only be closed; otherwise one time in five it is closed
            // and the rest of the time a button is chosen by chance.
            play(buttons == 0 || any(5) == 1 ? "tap btnClose"
                                             : "tap action " + std::to_string(any(buttons)));
        } else {
            // Whatever else has come up is cleared away, so the next step finds a bag again.
            screens.closeAll();
            play("open UIBag");
        }
        passSeconds(0.05 * static_cast<double>(any(4)));
    }
    // Lets the last answers arrive before the two bags are compared.
    passSeconds(2);
    // Without enough requests the check above would have proved little.
    EXPECT_GT(requests, 10);
    Value held = Value::table();
    // Both sides are brought into the same form, grid to id and number, because the records
    // themselves are of different types.
    for (auto [grid, item] : the<DTBag>().mBagGrid)
        held.set(grid, Value::list({item.itemID, item.itemCount}));
    Value kept = Value::table();
    for (const auto& [grid, item] : truth("bag").entries())
        kept.set(grid, Value::list({item[1], item[2]}));
    EXPECT_TRUE(held == kept);
    EXPECT_EQ(the<DTRole>().money, truth("basic")["money"].whole());
}

}  // namespace
}  // namespace game

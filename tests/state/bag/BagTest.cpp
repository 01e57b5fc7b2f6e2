/*
 * Drives the bag, the smithy, the forge, the mail and the gear offers through a logged-in role,
 * and checks what the caches hold afterwards. Most tests fill both sides with the same grids, push
 * a change or send a request, let settle() bring the answer, and then compare caches, notices and
 * events. Two numberings meet here: a grid is the server's key for a thing, a cell is its place in
 * the order shown, and mAllMap leads from cell to grid. Notices are compared as a whole list, so
 * earlier ones must be cleared first.
 */
#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "src/rules/items/SmithyRules.h"
#include "src/state/bag/CacheWearEquipTips.h"
#include "src/state/bag/DTBag.h"
#include "src/state/bag/ItemNotice.h"
#include "src/state/growth/CacheRefineSoul.h"
#include "src/state/social/CacheMail.h"
#include "tests/state/Played.h"
#include "tests/state/TestScene.h"

namespace game {

namespace {

constexpr int Knife = 15090001;
constexpr int BetterKnife = 15090002;
/// These are at their highest level at 10, and rise by steps from there.
constexpr int Sword = 15090103;
constexpr int BetterSword = 15090107;
constexpr int Stone = 14010001;

// The fields are known by their place: item, count, time left, strengthening, step. Time is fixed
// at 0 here, so a test about time writes its list out itself.
Value stack(int itemId, int count, int strengthen = 0, int step = 0) {
    return Value::list({itemId, count, 0, strengthen, step});
}

}  // namespace

class BagTest : public Played {
protected:
    /// Empties the bag on both sides and puts these in.
    void fill(const Value& grids) {
        // The push alone would leave the server with other grids than the client, and its later
        // answers would not fit. Clearing the notices leaves a test with what it causes itself.
        setTruth("bag", grids);
        push(protocolno::BAG_GET_ITEM_LIST, grids, msgno::BAG_GET_ITEM_LIST_SUC);
        tips->notices.clear();
    }
    DTBag& bag = the<DTBag>();
};

TEST_F(BagTest, ThingsStayWhereTheyAreUntilTheyAreArranged) {
    fill(Value::table({{3, stack(Stone, 5)}, {5, stack(Stone, 9)}, {9, stack(Knife, 1)}}));
    // Cells are handed out in the order of the grids: 3, 5 and 9 land in cells 1, 2 and 3.
    EXPECT_EQ(bag.mAllMap, (std::map<int, int>{{1, 3}, {2, 5}, {3, 9}}));
    Heard changes(DTBag::GRID_CHANGED);
    // Emptying grid 5 frees cell 2, and nothing moves up to close the gap. Grid 77 was never held,
    // yet its change is still told, with cell 0.
    push(protocolno::BAG_ITEM_CHANGE, Value::table({{5, stack(Stone, 0)}, {77, stack(Stone, 0)}}));
    // The new grid takes the free cell 2 although its number is higher than 9, which keeps cell 3.
    push(protocolno::BAG_ITEM_CHANGE, Value::table({{30, stack(BetterKnife, 1, 3, 1)}}));
    EXPECT_EQ(bag.mAllMap, (std::map<int, int>{{1, 3}, {2, 30}, {3, 9}}));
    std::vector<std::int64_t> cells;
    for (const Value& change : changes.told) cells.push_back(change["cell"].whole());
    EXPECT_EQ(cells, (std::vector<std::int64_t>{2, 0, 2}));
    // What a shorter record leaves out stays.
    push(protocolno::BAG_ITEM_CHANGE, Value::table({{"30", Value::list({BetterKnife, 1})}}));
    // The strengthening of 3 came with the first record of grid 30. The second one gives just item
    // and count, under a key written as text, and must reach the same grid.
    EXPECT_EQ(bag.getBagItemStr(30), 3);
    // Arranging does move things: the better knife comes first, then the knife, then the stones.
    bag.arrangeItem();
    EXPECT_EQ(bag.mAllMap, (std::map<int, int>{{1, 30}, {2, 9}, {3, 3}}));
}

TEST_F(BagTest, SortingDoublesNothingWhicheverGridsTheAnswerNames) {
    fill(Value::table({{1, stack(Knife, 1)}, {4, stack(Stone, 5)}, {7, stack(Stone, 9)}}));
    // Replaces the server's payload when it names grid 7, and leaves other traffic alone. Whatever
    // form the answer takes, the totals must stay at one knife and 5 + 9 = 14 stones.
    const auto sortTelling = [this](const Value& grids) {
        server->retell([grids](const Value& payload) { return payload.has(7) ? grids : payload; });
        bag.sendArrangeItems();
        settle();
        EXPECT_EQ(bag.getItemCountByItemID(Knife), 1);
        EXPECT_EQ(bag.getItemCountByItemID(Stone), 14);
    };
    // What has changed, and then the whole bag without the grids that are empty now.
    sortTelling(Value::table({{4, stack(Stone, 14)}, {7, stack(Stone, 0)}}));
    EXPECT_EQ(bag.mAllMap, (std::map<int, int>{{1, 1}, {2, 4}}));
    // Changes the server's side alone, so that its next sort has something to move out of grid 7
    // and the replacement above takes hold. The client still has the knife in grid 1 and 14 stones
    // in grid 4.
    setTruth("bag", Value::table({{7, stack(Knife, 1)}}));
    // Grid 4 is not named, but its stones have to go: kept beside the new grid 1 they would make
    // 28.
    sortTelling(Value::table({{1, stack(Stone, 14)}, {2, stack(Knife, 1)}}));
    EXPECT_EQ(bag.mAllMap, (std::map<int, int>{{1, 2}, {2, 1}}));

    // What has changed, without the grids that are empty now.
    server->retell({});
    // The knives differ in strengthening alone, 0 and 5. The answer will name just grid 2, so the
    // client has to empty grid 7 by itself and yet keep grid 1, which is not named either.
    fill(Value::table({{1, stack(Knife, 1)}, {7, stack(Knife, 1, 5)}}));
    server->retell([](const Value& payload) {
        return payload.has(7) ? Value::table({{2, stack(Knife, 1, 5)}}) : payload;
    });
    bag.sendArrangeItems();
    settle();
    EXPECT_EQ(bag.mAllMap, (std::map<int, int>{{1, 1}, {2, 2}}));
}

TEST_F(BagTest, WhatIsUsedUpRightAfterSortingIsGone) {
    fill(Value::table({{1, stack(Knife, 1)}, {2, stack(Stone, 5)}}));
    bag.sendArrangeItems();
    // Lets the answer to the sort arrive before the stones are spent on the server's side. All 5
    // are used up, and comparing the whole bag with the server's would reveal a grid left behind.
    settle();
    practice::Belongings items(role());
    items.spend({Stone}, 5);
    items.settle();
    settle();
    EXPECT_EQ(bag.mBagGrid, practice::Belongings(role()).bag());
}

TEST_F(BagTest, ANumberThatIsTooLargeIsNoOtherGrid) {
    fill(Value::table({{1, stack(Stone, 5)}}));
    // Cut to 32 bits, this key would be 1, and the 5 stones in grid 1 would be wiped out.
    push(protocolno::BAG_ITEM_CHANGE, Value::table({{(1LL << 32) + 1, stack(Stone, 0)}}));
    EXPECT_EQ(bag.getBagItemCount(1), 5);
}

TEST_F(BagTest, AFullBagKeepsWhatItCannotShow) {
    Value grids = Value::table();
    // Two more grids than there are cells: all 47 stay in mBagGrid, while mAllMap stops at 45,
    // before and after arranging.
    for (int grid = 1; grid <= 47; ++grid) grids.set(grid, stack(Knife, 1));
    fill(grids);
    EXPECT_EQ(bag.mBagGrid.size(), 47u);
    EXPECT_EQ(bag.mAllMap.size(), 45u);
    bag.arrangeItem();
    EXPECT_EQ(bag.mAllMap.size(), 45u);
}

TEST_F(BagTest, TimeRunsOutOnceASecond) {
    const Value grids = Value::table({{1, Value::list({Stone, 1, 100, 0, 0})}});
    fill(grids);
    // The list is told twice on purpose. If each telling started a countdown of its own, ten
    // seconds would take 20 off the 100 and leave 80, not 90.
    fill(grids);
    push(protocolno::PLAYER_EQUIP_UPDATE, Value::table({{1, Value::list({Knife, 1, 100, 0, 0})}}));
    for (int second = 0; second < 10; ++second) the<engine::Scheduler>().step(1);
    EXPECT_EQ(bag.getBagItemTime(1), 90);
    EXPECT_EQ(the<DTRole>().mBodyGrid.at(1).itemTime, 90) << "what is worn grows old, too";
}

TEST_F(BagTest, TheAnswerNamesWhatWasAskedFor) {
    show<engine::Node>("UIBag");
    fill(Value::table({{1, stack(Knife, 1)}, {2, stack(BetterKnife, 1)}}));
    EXPECT_TRUE(bag.sendWearItem(1, 1));
    // Turned down while the first request is still unanswered, so the notice can name the first
    // knife alone. Once that is settled, the same call goes through and ends in the notice for
    // BAG_CANNOT_WEAR, with the worn knife left in place.
    EXPECT_FALSE(bag.sendWearItem(2, 1));
    settle();
    EXPECT_EQ(tips->notices, (std::vector<std::string>{"你穿上了[" + bag.getName(Knife) + "]"}));
    EXPECT_EQ(the<DTRole>().getBodyItemID(1), Knife);

    tips->notices.clear();
    bag.sendWearItem(2, 1);
    settle();
    EXPECT_EQ(tips->notices,
              (std::vector<std::string>{msgno::get_content(msgno::BAG_CANNOT_WEAR)}));
    EXPECT_EQ(the<DTRole>().getBodyItemID(1), Knife);
}

TEST_F(BagTest, AGiftBoxTellsWhatWasInIt) {
    Heard used(DTBag::USED);
    fill(Value::table({{1, stack(14110005, 1)}}));
    bag.sendUseItem(1, 1);
    settle();
    ASSERT_EQ(used.times, 1);
    const Value& shown = used.told[0];
    EXPECT_EQ(shown["item"].whole(), 14110005);
    // What comes out of the box is not fixed here. The item and its count are taken from the
    // event, and since the bag held nothing but the box, it must now hold exactly that many.
    const int gained = static_cast<int>(shown["items"].entries()[0].first.whole());
    EXPECT_EQ(bag.getItemCountByItemID(gained), shown["items"][gained].whole());
    EXPECT_EQ(bag.getItemCountByItemID(14110005), 0);

    // Some are opened or merged by the server itself.
    tips->notices.clear();
    // A gift is told as item and count, a merge as a bare list of items, which is why the second
    // notice has no amount.
    push(protocolno::ITEM_GIFT_OPEN, Value::table({{Stone, 2}}));
    push(protocolno::ITEM_AUTO_FUSEITEM, Value::list({Stone}));
    const std::string stone = itemTip(Stone).text;
    EXPECT_EQ(tips->notices, (std::vector<std::string>{"获得 " + stone + " *2", "合成 " + stone}));
}

TEST_F(BagTest, StrengtheningIsAppliedToTheItemThatWasSent) {
    Heard strengthened(DTBag::STRENGTHENED);
    Heard refused(DTBag::SMITHY_REFUSED);
    fill(Value::table({{1, stack(Knife, 1)}, {2, stack(Stone, 2)}}));
    bag.sendStrEquip({ItemPlace::Bag, 1}, Stone);
    // Sent before the first request is answered, this one leaves no trace: one of the two stones
    // remains, the one success names grid 1 of the bag, and no refusal is heard for it.
    bag.sendStrEquip({ItemPlace::Body, 1}, Stone);
    settle();
    const Value first = Value::table({{"where", ItemPlace::Bag}, {"index", 1}, {"isTaken", true}});
    EXPECT_EQ(strengthened.told, std::vector<Value>{first});
    EXPECT_EQ(bag.getBagItemStr(1), 1);
    EXPECT_EQ(bag.getItemCountByItemID(Stone), 1);
    // Nothing lies in grid 3. The refusal comes as an event that carries the text of the message.
    bag.sendStrEquip({ItemPlace::Bag, 3}, Stone);
    settle();
    EXPECT_EQ(refused.told, std::vector<Value>{msgno::get_content(msgno::BAG_NOT_ITEM)});
}

TEST_F(BagTest, ARuneHandsOnNothingButItsOwn) {
    const ItemRecord giver{.itemID = Sword, .itemStr = 5, .itemStep = 2};
    const auto heirBy = [&](smithy::Rune rune) {
        // The heir starts without strengthening or step, so whatever the result shows came from
        // the giver: 5 by the level rune, 2 by the step rune, both by the last.
        const ItemRecord heir = smithy::inherited(bag, {.itemID = BetterSword}, giver, rune);
        return std::pair(heir.itemStr, heir.itemStep);
    };
    EXPECT_EQ(heirBy(smithy::LevelRune), std::pair(5, 0));
    EXPECT_EQ(heirBy(smithy::StepRune), std::pair(0, 2));
    EXPECT_EQ(heirBy(smithy::BothRune), std::pair(5, 2));
}

TEST_F(BagTest, BetterGearIsOfferedAsTheServerTellsItAndNotInAFight) {
    TestScene scene(SCENE_TYPE_ONE);
    const Value offered =
        Value::table({{Knife, Value::table({{"bag_index", 7}, {"add_fighting", 40}})}});
    Heard offers(CacheWearEquipTips::OFFERED);
    push(protocolno::PUSH_HIGHFIGHTING_EQUIP, offered);
    // Here the offer is held back, not dropped. After the scene has changed to a town, the first
    // call tells it and the second finds nothing more to tell.
    the<CacheWearEquipTips>().offer();
    EXPECT_EQ(offers.times, 0);
    scene.type = SCENE_TYPE_TOWN;
    for (int time = 0; time < 2; ++time) the<CacheWearEquipTips>().offer();
    EXPECT_EQ(offers.told, std::vector<Value>{offered}) << "though the bag has yet to hear of it";
}

TEST_F(BagTest, AFullBagIsToldAtOnceAndAgainWithEachLetter) {
    Value grids = Value::table();
    // Stops one grid short, so that the gift of one better knife fills the bag and brings the
    // warning by itself.
    for (int grid = 1; grid < DTBag::DTBAG_GRID; ++grid) grids.set(grid, stack(Knife, 1));
    fill(grids);
    tips->notices.clear();
    practice::give(role(), {{BetterKnife, 1}}, {});
    settle();
    EXPECT_EQ(tips->notices, std::vector<std::string>{"背包已满，先清理几格吧"});
    tips->notices.clear();
    practice::give(role(), {{Stone, 1}}, {});
    // Neither gift can join a stack, as the bag holds knives alone. Both go to the mail and are
    // told one by one, yet they end up in a single letter.
    practice::give(role(), {{14010002, 2}}, {});
    settle();
    constexpr int LetterOfAFullBag = 3;
    const std::string title = the<Tables>().TB_mail.find(LetterOfAFullBag)->mailTittle;
    EXPECT_EQ(tips->notices, std::vector<std::string>(2, title + "：东西在邮件里"));
    EXPECT_EQ(the<CacheMail>().getInstance().size(), 2u) << "one letter beside the welcome";
}

TEST_F(BagTest, OfAllThatARewardBringsItIsToldLastWhatHeWearsNow) {
    constexpr int Belt = 15090301, BetterBelt = 15090302;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_COMPLETE);
    practice::earn(role(), Value::table({{"exp", 50000}}));
    setTruth("worn", Value::table({{3, stack(Belt, 1)}}));
    settle();
    tips->notices.clear();
    // The better belt is put on by itself, which frees the worn one, and the plain belt in the
    // gift is not needed. Both are sold, and their price joins the 500 in a single notice that
    // comes before the one about wearing.
    practice::give(role(), {{BetterBelt, 1}, {Belt, 1}}, Value::table({{"money", 500}}));
    settle();
    // Both old belts are paid for.
    const auto& gear = the<Tables>().TB_equipment;
    const int coins = 500 + 2 * gear.find(Belt)->sell_money;
    EXPECT_EQ(tips->notices,
              (std::vector<std::string>{"你获得了" + std::to_string(coins) + "金币",
                                        "已为您自动穿上 " + gear.find(BetterBelt)->name}));
}

TEST_F(BagTest, TheForgeListsLowStepsFirst) {
    setTruth("worn", Value::table());
    push(protocolno::PLAYER_GET_EQUIP_DATA, Value::table({{1, stack(Sword, 1, 10, 4)}}),
         msgno::PLAYER_GET_EQUIP_DATA_SUC);
    // Steps 2, 4 and 12 decide the order, with worn and carried gear mixed. Grid 3, strengthened
    // to 9, is missing from the list, and so are the stones.
    fill(Value::table({{1, stack(Sword, 1, 0, 12)},
                       {2, stack(BetterSword, 1, 10, 2)},
                       {3, stack(Sword, 1, 9, 2)},
                       {4, stack(Stone, 5)}}));
    std::vector<ItemPlace> places;
    for (const auto& candidate : the<CacheRefineSoul>().getEquipList()) {
        places.push_back(candidate.place);
    }
    EXPECT_EQ(places, (std::vector<ItemPlace>{
                          {ItemPlace::Bag, 2}, {ItemPlace::Body, 1}, {ItemPlace::Bag, 1}}));
}

TEST_F(BagTest, TheForgeHasOneOrderWhereverThingsLie) {
    // 1 can rise no more, 3 comes before 2 in the bag: no two of them say where the third belongs.
    ASSERT_TRUE(the<Tables>()
                    .TB_equipment
                    .read("id | quality | can_step | max_step\n"
                          "1  | 1       | 1        | 3\n"
                          "2  | 2       | 1        | 9\n"
                          "3  | 3       | 1        | 9\n")
                    .empty());
    push(protocolno::PLAYER_GET_EQUIP_DATA, {}, msgno::PLAYER_GET_EQUIP_DATA_SUC);
    const Value full = stack(1, 1, 0, 3);
    const Value low = stack(2, 1, 0, 2);
    const Value high = stack(3, 1, 0, 4);
    // The same three things in different grids must give one order. If the comparison ran in a
    // circle, the result would hang on where they lay. Steps alone would put 2 first, then 1, then
    // 3.
    for (const Value& grids : {Value::list({full, high, low}), Value::list({low, full, high}),
                               Value::list({high, low, full})}) {
        fill(grids);
        std::vector<int> items;
        for (const auto& candidate : the<CacheRefineSoul>().getEquipList()) {
            items.push_back(candidate.item.itemID);
        }
        EXPECT_EQ(items, (std::vector<int>{1, 3, 2}));
    }
}

TEST_F(BagTest, TheForgeRaisesWhatWasSentAndShowsWhatWasLearned) {
    auto& forge = the<CacheRefineSoul>();
    Heard changes(CacheRefineSoul::CHANGED);
    const Value worn = Value::table({{1, stack(Sword, 1, 10)}});
    setTruth("worn", worn);
    push(protocolno::PLAYER_GET_EQUIP_DATA, worn, msgno::PLAYER_GET_EQUIP_DATA_SUC);
    // A second sword of the same kind lies in the bag. The request names item and place, so the
    // step must rise from 0 to 1 on the body and stay 0 in grid 1.
    fill(Value::list({stack(Sword, 1, 10), stack(Stone, 10)}));
    forge.client2ServerComposeRefineSoulDataEquip(Sword, {ItemPlace::Body, 1});
    settle();
    EXPECT_EQ(the<DTRole>().getBodyItemStep(1), 1);
    EXPECT_EQ(bag.getBagItemStep(1), 0);

    EXPECT_FALSE(forge.isLearnedPharmaceuticalRecipe(14030001));
    forge.client2ServerLearnRefineSoulData(14030001);
    settle();
    EXPECT_TRUE(forge.isLearnedPharmaceuticalRecipe(14030001));
    EXPECT_EQ(changes.times, 1);
}

TEST_F(BagTest, ASoulThatTheTablesLackIsLeftOut) {
    constexpr int Bearer = 12010001;
    tips->notices.clear();
    // Number 77 has no row in TB_soul. It must be passed over without a notice and without costing
    // the known soul in the same message its own.
    push(protocolno::SOUL_CREATE_OUT, Value::table({{77, 1}, {Bearer, 2}}));
    const std::string name = the<Tables>().TB_soul.find(Bearer)->name;
    EXPECT_EQ(tips->notices, std::vector<std::string>{"获得【魂·" + name + "】 *2"});
}

TEST_F(BagTest, PillsCanOnlyBeTakenSoOften) {
    fill(Value::table({{1, stack(14030001, 2)}}));
    bag.sendUseItem(1, 1);
    settle();
    EXPECT_EQ(tips->notices,
              (std::vector<std::string>{"你还需要提升4级才能服用" + bag.getName(14030001)}));
    // The limit is read from the table, so the test holds for other values too. With use_count at
    // that limit, the levels still needed come to 0, where the attempt above was told 4.
    const int most = the<Tables>().TB_pharmaceutical.find(14030001)->use_limit;
    push(protocolno::FIREMON_UPDATE_LIST,
         Value::table({{"data", Value::table({{14030001, Value::table({{"use_count", most}})}})}}));
    EXPECT_EQ(the<CacheRefineSoul>().getNeedAdvanceLevel(14030001), 0);
}

}  // namespace game

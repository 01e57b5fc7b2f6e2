/*
 * Uses items from a hero's bag and checks what becomes of hero and stack: boxes, books, pills, and
 * an item that cannot be used. Each test builds its own server, and most send the request through
 * usedBy, which also fills the bag. Outcomes are read from the answer, with its code in "r" and
 * gains in "p", and from the hero's record, where a refused use must leave the stack whole.
 */
#include <gtest/gtest.h>

#include "practice/bag/Belongings.h"
#include "practice/role/Growth.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {
namespace {

/// Has a hero use so many of an item, which are all that he carries, and gives the answer.
Value usedBy(Adventurer& hero, int item, int count) {
    // Replacing the bag puts the item in slot 1, the slot that the request names, and drops
    // whatever earlier calls brought in.
    hero.record().set("bag", Value::list({Value::list({item, count, 0, 0, 0})}));
    return hero.ask(protocolno::BAG_USE_ITEM, Value::list({1, count}));
}

TEST(PracticeGiftTest, ABoxHoldsWhatItsOpenerCanUseWithItsBagsOpened) {
    constexpr int FirstDay = 14110005;
    const std::pair<int, std::set<int>> openers[] = {
        {14, {14020401, 14020522, 14020102}},
        {55, {14020401, 14020402, 14020403, 14020541, 14020102}},
        {110, {14020402, 14020403, 14020404, 14020542, 14020543, 14020544, 14020102}}};
    Server server({.tables = packagedTables()});
    for (const auto& [level, fitting] : openers) {
        Adventurer hero(server, level);
        std::set<int> found;
        const Value answer = usedBy(hero, FirstDay, 60);
        for (const auto& [item, count] : answer["p"].entries()) found.insert(whole(item));
        // Equality fails for an item that does not fit the level as well as for one that none of
        // the 60 boxes gave.
        EXPECT_EQ(found, fitting) << level;
    }
}

TEST(PracticeGiftTest, ABookIsWorthTheSamePartOfALevelToEverybody) {
    constexpr int Book = 14000009;
    Server server({.tables = packagedTables()});
    for (const int level : {12, 100}) {
        Adventurer hero(server, level);
        const std::int64_t before = hero.record()["basic"]["exp"].whole();
        usedBy(hero, Book, 2);
        // Each book is worth a tenth of a level. The level's worth is read after the use, so two
        // books must not lift the hero to the next level.
        EXPECT_EQ(hero.record()["basic"]["exp"].whole() - before,
                  experienceOfLevel(server.tables(), hero.record()) * 2 / 10)
            << level;
    }
}

TEST(PracticeGiftTest, ManyBooksAtOnceTeachWhatTheyTeachOneByOneAndNothingAtTheHighestLevel) {
    constexpr int Book = 14000008, Books = 50;
    Server server({.tables = packagedTables()});
    Adventurer hero(server, 20);
    const auto before = hero.has("exp");
    usedBy(hero, Book, Books);
    const auto taught = hero.has("exp") - before;
    hero.hold("exp", before);
    for (int book = 0; book < Books; ++book) usedBy(hero, Book, 1);
    EXPECT_EQ(hero.has("exp") - before, taught);

    Adventurer veteran(server, 129);
    EXPECT_EQ(usedBy(veteran, Book, Books)["r"].whole(), msgno::BAG_USE_ITEM_SUC);
    EXPECT_EQ(server.playing(veteran.id)->level(), 130);
    const auto left = veteran.record()["bag"][1][2].whole();
    // At most 100 / 5 = 20 books may go into the last level, so at least 30 of the 50 must remain.
    EXPECT_GE(left, Books - 100 / 5);
    EXPECT_EQ(veteran.tries(protocolno::BAG_USE_ITEM, Value::list({1, 1})), msgno::GROWTH_AT_TOP);
    EXPECT_EQ(veteran.record()["bag"][1][2].whole(), left);
}

TEST(PracticeGiftTest, WhatOnlyAnotherServerKnowsHowToUseCanBeBoughtAndIsNotUsedUp) {
    constexpr int Tonic = 14999999, Shop = 2;
    const ChangedTables tables;
    tables.add("TB_propsItem", "14999999\n    isCanUse: 1\n    effect: AddCourage: 5");
    tables.add("TB_shop", "id | shop_id | goods_id | price\n999 | 2 | 14999999 | 1");
    Server server({.package = tables});
    Adventurer hero(server, 130);
    EXPECT_EQ(hero.tries(protocolno::SHOP_BUY, Value::list({Shop, Tonic, 1})),
              msgno::SHOP_BUY_SUCCESS);
    // usedBy replaces the tonic just bought with one of its own, and it is that one which must
    // still be there.
    EXPECT_EQ(usedBy(hero, Tonic, 1)["r"].whole(), msgno::BAG_CANNOT_USE);
    EXPECT_EQ(hero.record()["bag"][1][2].whole(), 1);
}

TEST(PracticeGiftTest, GiftsThatTheBagHasNoRoomForStayClosed) {
    constexpr int FirstDay = 14110005, Sword = 15090001, Gifts = 30;
    Server server({.tables = packagedTables()});
    Adventurer hero(server, 14);
    Value bag = Value::list({Value::list({FirstDay, Gifts, 0, 0, 0})});
    while (bag.length() < Belongings::Grids - 1) bag.append(Value::list({Sword, 1, 0, 0, 0}));
    // With gifts in slot 1 and swords up to Grids - 1, just one slot is free, so only one kind of
    // thing finds room.
    hero.record().set("bag", bag);

    const Value answer = hero.ask(protocolno::BAG_USE_ITEM, Value::list({1, Gifts}));
    EXPECT_EQ(answer["r"].whole(), msgno::BAG_USE_ITEM_SUC);
    EXPECT_EQ(answer["p"].size(), 1u);
    const auto left = hero.record()["bag"][1][2].whole();
    EXPECT_GT(left, 0);
    EXPECT_LT(left, Gifts);
    // Takes the last slot, so that no further gift can join a stack there.
    hero.record().at("bag").set(Belongings::Grids, Value::list({Sword, 1, 0, 0, 0}));
    EXPECT_EQ(hero.tries(protocolno::BAG_USE_ITEM, Value::list({1, 1})), msgno::BAG_FULL);
}

TEST(PracticeGiftTest, APillWorksOnlySoOftenAtALevelAndIsNotUsedUpInVain) {
    constexpr int Pill = 14030001, Level = 14;
    Server server({.tables = packagedTables()});
    Adventurer hero(server, Level);
    // The division rounds down: if level_diff were 5, 14 / 5 would allow two pills and refuse the
    // third. The count outlasts the bag, which usedBy replaces each time.
    const int most = Level / server.tables().TB_pharmaceutical.find(Pill)->level_diff;
    for (int use = 0; use < most; ++use)
        EXPECT_EQ(usedBy(hero, Pill, 1)["r"].whole(), msgno::BAG_USE_ITEM_SUC);
    EXPECT_EQ(usedBy(hero, Pill, 1)["r"].whole(), msgno::FORGE_DRUG_COUNT_ERR);
    EXPECT_EQ(hero.record()["bag"][1][2].whole(), 1);
}

}  // namespace
}  // namespace practice

/*
 * Checks what happens to belongings: wearing, collating, recommending, selling, spoiling and the
 * work at the smithies. Most tests write the bag and the worn pieces into the record, act through
 * a request or through Belongings on the server's side, and compare the record and the pushes
 * afterwards. An item is a list of its kind, count, remaining seconds, strengthening and step, in
 * that order. Places in the bag count from 1. A told or heard push is used up, so a second look
 * finds only what came later.
 */
#include "practice/bag/Belongings.h"
#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "tests/practice/Adventurer.h"
#include "tests/support/Packaged.h"

namespace practice {
namespace {

// Follows a knife from the bag to the hand and back, with the two refusals on the way.
TEST(PracticeBagTest, EquipmentChangesPlaces) {
    Server server({.tables = packagedTables()});
    Client mei(server);
    const std::int64_t id = mei.enterAs("小梅");
    const auto item = [](int kind) { return Value::list({kind, 1, 0, 0, 0}); };
    constexpr int knife = 15090001;
    constexpr int stone = 14010001;
    server.between([&] {
        server.world().player(id).set("worn", Value::table());
        // Scattered cells, so that collating has gaps to close and two single stones to unite.
        server.world().player(id).set(
            "bag", Value::table({{3, item(stone)}, {5, item(knife)}, {7, item(stone)}}));
    });
    const auto keeps = [&](const char* feature) { return server.world().players()[id][feature]; };

    const auto wear = [&](int grid, int slot) {
        return mei.ask(protocolno::BAG_EQUIP_ITEM, Value::list({grid, slot}))["r"].whole();
    };
    // Grid 3 holds a stone, which nobody can wear. The knife in grid 5 is then refused because
    // slot 2 is not made for it.
    EXPECT_EQ(wear(3, 1), msgno::BAG_NOT_ITEM);
    EXPECT_EQ(wear(5, 2), msgno::BAG_CANNOT_WEAR);
    // The update is a push and may come before the answer, so nothing here waits for the answer,
    // which would drop it.
    mei.say(protocolno::BAG_EQUIP_ITEM, Value::list({5, 1}));
    EXPECT_EQ(mei.hear(protocolno::PLAYER_EQUIP_UPDATE)["p"], Value::list({item(knife)}));
    EXPECT_EQ(keeps("worn"), Value::list({item(knife)}));

    EXPECT_EQ(mei.ask(protocolno::BAG_UNEQUIP_ITEM, Value::list({1}))["r"].whole(),
              msgno::BAG_UNEQUIP_ITEM_SUC);
    const Value collated = mei.ask(protocolno::BAG_COLLATING_ITEM_LIST, Value::list({}));
    // Five items' worth of grids shrink to two: the knife in 1 and a stack of two stones in 2.
    EXPECT_EQ(keeps("bag"), Value::list({item(knife), Value::list({stone, 2, 0, 0, 0})}));
    EXPECT_EQ(collated["p"][7][2].whole(), 0);
}

TEST(PracticeBagTest, TheBestFindForEachPlaceIsRecommendedOnce) {
    constexpr int Knives[] = {15090001, 15090002};
    constexpr int Clothes = 15090201;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 20);
    // With nothing worn, every find would be an improvement, so only the comparison among the
    // finds can hold one back.
    mei.record().set("worn", Value::table());
    Belongings items(*server.playing(mei.id));
    // The better knife comes first, so the weaker one after it must not take its place in the
    // recommendation.
    for (const int piece : {Knives[1], Knives[0], Clothes}) items.add(piece, 1);
    // Recommendations go out here, after all pieces are in, and not with each single one.
    items.settle();
    const Value better = mei.told(protocolno::PUSH_HIGHFIGHTING_EQUIP);
    EXPECT_EQ(better.size(), 2u);
    EXPECT_TRUE(better.has(Knives[1]) && better.has(Clothes));
    EXPECT_TRUE(mei.told(protocolno::PUSH_HIGHFIGHTING_EQUIP).isNothing()) << "once is enough";
}

TEST(PracticeBagTest, NothingIsRecommendedThatLacksTheSkillsOfTheWornPiece) {
    constexpr int Better = 15090507, WithSkills = 15091006;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 60);
    // Wears the piece with that strengthening, finds the other one and tells whether it is
    // recommended.
    const auto isRecommendedAtLevel = [&](int strengthened) {
        mei.record().set("worn",
                         Value::table({{5, Value::list({WithSkills, 1, 0, strengthened, 0})}}));
        Belongings items(*server.playing(mei.id));
        items.add(Better, 1);
        items.settle();
        return mei.told(protocolno::PUSH_HIGHFIGHTING_EQUIP).has(Better);
    };
    EXPECT_TRUE(isRecommendedAtLevel(0));
    // At strengthening 10 the worn piece has skills that the other lacks; at 0 it has nothing to
    // lose.
    EXPECT_FALSE(isRecommendedAtLevel(10));
}

TEST(PracticeBagTest, ARewardReplacesNoPieceWithStepsAndTellsWhatIsSold) {
    constexpr int Knife20 = 15090003, Knife30 = 15090004;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 30);
    Role& role = *server.playing(mei.id);
    // Resets both places, so that what an earlier reward left behind does not count.
    const auto wear = [&](int step) {
        role.keep("bag", {});
        role.keep("worn", Value::list({Value::list({Knife20, 1, 0, 0, step})}));
    };
    // Steps are work put into a piece. With two of them it stays on, and the reward goes into the
    // bag.
    wear(2);
    give(role, {{Knife30, 1}}, {});
    EXPECT_EQ(role.kept("worn")[1][1].whole(), Knife20);
    EXPECT_EQ(Belongings(role).count(Knife30), 1);
    // The bag outlives whoever has only fetched it.
    for (const auto& [grid, item] : Belongings(role).bag()) EXPECT_EQ(item.itemID, Knife30);

    const std::string name = Belongings(role).catalogue.getName(Knife20);
    const std::string price = std::to_string(Belongings(role).catalogue.getSellMoney(Knife20));
    // Without steps it gives way even to a piece of its own kind. The old one is sold at once,
    // which leaves the bag empty and puts name and price into the message.
    for (const int reward : {Knife20, Knife30}) {
        wear(0);
        give(role, {{reward, 1}}, {});
        EXPECT_EQ(role.kept("worn")[1][1].whole(), reward);
        EXPECT_EQ(Belongings(role).bag().size(), 0u);
        const std::string told = mei.told(protocolno::CHAT_SYSTEM_PUBLISH)["message"].text();
        EXPECT_NE(told.find(name), std::string::npos);
        EXPECT_NE(told.find(price + "金币"), std::string::npos) << told;
    }
}

TEST(PracticeBagTest, WhatHeHasMadeForALaterLevelIsOnlyOffered) {
    constexpr int Knives[] = {15090002, 15090003, 15090004};
    Server server({.tables = packagedTables()});
    // Once with a weaker and once with a stronger knife than the one he makes.
    for (const int worn : {Knives[0], Knives[2]}) {
        Adventurer mei(server, 19);
        Role& role = *server.playing(mei.id);
        role.keep("worn", Value::list({Value::list({worn, 1, 0, 0, 0})}));
        role.keep("bag", {});
        Belongings items(role);
        // Gathers what the recipe asks for; where several kinds would do, the first is taken.
        for (const auto& material : items.catalogue.isEquip(Knives[1])->fuse_material) {
            items.add(material.ids.front(), material.count);
        }
        items.settle();
        EXPECT_EQ(mei.tries(protocolno::EQUIPMENT_FUSE, Value::list({Knives[1]})),
                  msgno::EQUIP_FUSE_SUC);
        while (role.level() < 20) earn(role, Value::table({{"exp", 50000}}));
        // The offer comes when he reaches level 20, and only if the new knife beats the worn one.
        EXPECT_EQ(mei.told(protocolno::PUSH_HIGHFIGHTING_EQUIP).has(Knives[1]), worn == Knives[0]);
        // What he makes himself never changes places unasked, unlike a reward: it stays in the
        // bag.
        EXPECT_EQ(role.kept("worn")[1][1].whole(), worn);
        EXPECT_EQ(Belongings(role).count(Knives[1]), 1);
    }
}

TEST(PracticeBagTest, WhoHandsOnWhatHeWearsIsOfferedTheHeirAndNoPlainTwin) {
    constexpr int Knife = 15090003, Knife30 = 15090004, Rune = 14010101;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 20);
    const auto knife = [](int level) { return Value::list({Knife, 1, 0, level, 0}); };
    mei.record().set("worn", Value::list({knife(7)}));
    mei.record().set("bag", Value::list({knife(0), knife(0), Value::list({Rune, 1, 0, 0, 0})}));
    // Hands the strengthening of 7 on to the knife in grid 1, at the price of the rune.
    mei.say(protocolno::EQUIPMENT_MIGRATE, Value::list({1, 1, 2, 1, Rune}));
    const Value better = mei.told(protocolno::PUSH_HIGHFIGHTING_EQUIP);
    // Both knives in the bag are of one kind, so the index tells them apart: the heir lies in grid
    // 1, the plain twin in 2.
    EXPECT_EQ(better[Knife]["bag_index"].whole(), 1);
    EXPECT_EQ(mei.record()["bag"][1], knife(7));

    // An heir for a later level leaves him what he has.
    mei.record().set("worn", Value::list({knife(7)}));
    mei.record().set("bag", Value::list({Value::list({Knife30, 1, 0, 0, 0}), knife(0),
                                         Value::list({Rune, 1, 0, 0, 0})}));
    mei.say(protocolno::EQUIPMENT_MIGRATE, Value::list({1, 1, 2, 1, Rune}));
    // The heir in grid 1 is for level 30 and he has only 20, so the offer names the plain knife in
    // grid 2.
    EXPECT_EQ(mei.told(protocolno::PUSH_HIGHFIGHTING_EQUIP)[Knife]["bag_index"].whole(), 2);
    Role& role = *server.playing(mei.id);
    while (role.level() < 30) earn(role, Value::table({{"exp", 50000}}));
    // Once he has reached the level, the heir is offered after all.
    EXPECT_TRUE(mei.told(protocolno::PUSH_HIGHFIGHTING_EQUIP).has(Knife30));
}

TEST(PracticeBagTest, WhoComesBackBareHandedIsOfferedAWeaponAgain) {
    constexpr int Knife10 = 15090002, Knife20 = 15090003;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 20);
    const auto knife = [](int id) { return Value::list({id, 1, 0, 0, 0}); };
    mei.record().set("bag", Value::list({knife(Knife20)}));
    // The order matters little, as each round sets the worn pieces anew before the login that
    // looks at them.
    for (const bool isArmed : {true, false}) {
        mei.record().set("worn", isArmed ? Value::list({knife(Knife10)}) : Value::table());
        Client again(server);
        again.enterAsHero(20);
        // For the armed hero no push is expected: hearing then gives up after its 20 steps and
        // yields nothing, in which no knife is found.
        const Value better = again.hear(protocolno::PUSH_HIGHFIGHTING_EQUIP)["p"];
        EXPECT_EQ(better.has(Knife20), !isArmed);
    }
}

TEST(PracticeBagTest, WhatHasWaitedForItsRowTakesTheCellThatBecomesFreeAndIsTold) {
    constexpr int Knife = 15090003, Sold = 7;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 60);
    const Value worked = Value::list({Knife, 1, 0, 7, 2});
    // Without a free cell the waiting piece has to stay apart until the sale.
    mei.fillBag();
    mei.record().set("apart", Value::list({Value::table({{"item", worked}})}));
    mei.say(protocolno::BAG_SELL_ITEM, Value::list({Sold, 99}));
    // The same grid that the sale has emptied is told with the piece now in it, its strengthening
    // of 7 and step of 2 kept.
    EXPECT_EQ(mei.told(protocolno::BAG_ITEM_CHANGE)[Sold], worked);
    EXPECT_EQ(mei.record()["apart"].length(), 0u);
}

TEST(PracticeBagTest, WhatSpoilsTakesNothingElseWithIt) {
    constexpr int Knife = 15090003, Noodles = 14000002, GoneFood = 14999001;
    Server server({.tables = packagedTables()});
    Adventurer mei(server, 60);
    const auto food = [](int id, int seconds) { return Value::list({id, 1, seconds, 0, 0}); };
    const Value knife = Value::list({Knife, 1, 0, 7, 2});
    // The first two run out within the ten seconds, and the third does not. Two cells become free
    // for the two knives that wait.
    mei.record().set("bag", Value::list({food(Noodles, 5), food(GoneFood, 5), food(Noodles, 60)}));
    mei.record().set(
        "apart", Value::list({Value::table({{"item", knife}}), Value::table({{"item", knife}})}));
    server.setTime(server.calendar().now() + 10);
    server.step(1);
    const Value bag = mei.record()["bag"];
    EXPECT_EQ(bag[1], knife);
    EXPECT_EQ(bag[2], knife);
    // 60 seconds less 10 by the clock and 1 by the step leave 49.
    EXPECT_EQ(bag[3], food(Noodles, 49));

    // A stack keeps as long as the freshest in it.
    mei.record().set("bag", Value::list({food(Noodles, 500), food(Noodles, 900)}));
    mei.ask(protocolno::BAG_COLLATING_ITEM_LIST);
    EXPECT_EQ(mei.record()["bag"][1][2].whole(), 2);
    // Fresh from 900 and not from 500. The bound lies well below 900 because the request itself
    // takes a little time.
    EXPECT_GT(mei.record()["bag"][1][3].whole(), 800);
}

TEST(PracticeBagTest, NothingIsUsedUpWhoseOutcomeTheTablesLack) {
    constexpr int Knife = 15999001, Scroll = 15999002, Pill = 14999001, WithSteps = 15090007;
    const ChangedTables tables;
    // The only row is for step 2. The piece in grid 3 is at step 0, so the step that comes next
    // has none.
    tables.write("data/TB_equipadvance.txt",
                 "id | step | cost_material\n2 | 2 | 14010001, 14010005, 10");
    tables.add("TB_equipment", R"(
15999001 like 15090007
    can_step: 0
    max_strengthen: 0
    forge_goal_id: 15999404
    scroll_id: 15999002)");
    tables.add("TB_propsItem", "14999001 like 14030001");
    Server server({.package = tables});
    Adventurer mei(server, 60);
    const Value before =
        Value::list({Value::list({Knife, 1, 0, 0, 0}), Value::list({Pill, 1, 0, 0, 0}),
                     Value::list({WithSteps, 1, 0, 10, 0})});
    mei.record().set("bag", before);
    // He knows the recipe, so a missing one cannot be the reason for the refusal.
    mei.record().at("forge").set("recipes", Value::list({Scroll}));
    for (const auto& [piece, grid] : {std::pair(Knife, 1), {WithSteps, 3}}) {
        const Value order =
            Value::table({{"id", piece}, {"pos", Belongings::Place::Bag}, {"idx", grid}});
        EXPECT_EQ(mei.tries(protocolno::FIREMON_COMPOSE_EQ, order), msgno::EQUIP_AT_TOP);
    }
    EXPECT_EQ(mei.tries(protocolno::BAG_USE_ITEM, Value::list({2, 1})), msgno::BAG_CANNOT_USE);
    // Neither the pieces nor the pill may be gone, in whole or in part.
    EXPECT_EQ(mei.record()["bag"], before);
}

TEST(PracticeBagTest, WorkAtTheSmithiesCountsForQuests) {
    constexpr int StrengthenTwice = 16999001, AdvanceOnce = 16999002, StrengthenThrice = 16999003;
    constexpr int Whetstone = 14010001;
    const ChangedTables tables;
    tables.add("TB_plotQuest", R"(
16999001
    target: (orderType: strengthen, strengCount: 2)

16999002
    target: (orderType: advance, promoteCount: 1)

16999003
    target: (orderType: strengthen, strengCount: 3))");
    Server server({.package = tables});
    Adventurer mei(server, 20);
    // All three are accepted before any work, so each strengthening counts for both quests that
    // ask for it.
    for (const int quest : {StrengthenTwice, AdvanceOnce, StrengthenThrice}) mei.accept(quest);
    mei.record().set("worn", Value::table({{1, Value::list({15090001, 1, 0, 0, 0})}}));
    const Value weapon = Value::table({{"idx", 1}});
    // Does the work first and looks at the quest afterwards, so the order of the checks below is
    // part of the count.
    const auto isDoneBy = [&mei](int request, const Value& piece, int quest) {
        mei.ask(request, piece);
        return mei.hasDone(quest);
    };
    // One of two; the same request once more completes it.
    EXPECT_FALSE(isDoneBy(protocolno::EQUIP_UP_LEV, weapon, StrengthenTwice));
    EXPECT_TRUE(isDoneBy(protocolno::EQUIP_UP_LEV, weapon, StrengthenTwice));
    EXPECT_TRUE(isDoneBy(protocolno::EQUIP_UP_STEP, weapon, AdvanceOnce));
    // The third strengthening comes through another request, with a whetstone, and must go into
    // the same count: 2 + 1 = 3.
    EXPECT_TRUE(isDoneBy(protocolno::EQUIPMENT_STRENGTHEN,
                         Value::list({Belongings::Place::Body, 1, Whetstone}), StrengthenThrice));
}

}  // namespace
}  // namespace practice

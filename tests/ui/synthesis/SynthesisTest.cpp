/*
 * These tests drive the merging screen by script and then compare requests sent, texts shown and
 * node states. Each test logs a hero in and most fill his bag first, since marks, counters and
 * pop-ups follow from what he carries. The screen is reached from the bag, by its own name or
 * through the way that an item's get-method leads.
 */
#include "src/ui/items/UIBagGetMethodProfile.h"
#include "tests/ui/smithy/AtTheSmithy.h"

using namespace engine;

namespace game {
namespace {

class SynthesisTest : public AtTheSmithy {
protected:
    static constexpr int RawIron = 14020342;
    static constexpr int Iron = 14020343;
};

TEST_F(SynthesisTest, MarksFollowWhatTheStacksTogetherSufficeFor) {
    logInAsHero(20);
    // Neither stack reaches the 5 pieces that the recipe asks for, but 3 + 4 = 7 does, so the
    // marks appear only if stacks are added up.
    carry({{RawIron, 3}, {RawIron, 4}});
    play("open UIBag\ntap changeBtn\nexpect menu_he_1\nexpect no menu_he_2\ntap item_one_name 2");
    EXPECT_EQ(countOf("item_one_he"), 1);
    EXPECT_EQ(countOf("item_two_he"), 1);
    play(R"(
        tap heBtn_one
        tap item_two_name 1
        expect text 7/5
        expect unsent MERGE_ITEM
    )");
    EXPECT_EQ(textOf("labProduct"), the<DTBag>().getName(Iron));
    EXPECT_TRUE(shows("grid_1", RawIron) && shows("grid_6", Iron));
    // Ten merges would take 50 pieces, yet the request still goes out. One merge takes 5 of the 7
    // and leaves 2/5, so the next tap must send nothing. Folding menu_3 does not drop the chosen
    // recipe.
    play(R"(
        tap heBtn_ten
        wait for text 所需道具不足
        expect sent MERGE_ITEM {"item_id": 14020343, "count": 10}
        tap menu_3
        expect no item_one_name
        tap heBtn_one
        wait for text 2/5
        expect sent MERGE_ITEM {"item_id": 14020343, "count": 1}
        expect no menu_he_1
        tap heBtn_one
        wait 0.2
        expect unsent MERGE_ITEM
        tap changeBtn
        wait for UIBag
    )");
    EXPECT_EQ(the<DTBag>().getItemCountByItemID(Iron), 2);
}

TEST_F(SynthesisTest, APopUpSellsTheItemThatItShowsOrNothing) {
    logInAsHero(20);
    carry({{Knife10, 1}, {RawIron, 3}});
    // The expected 2 and 3 match the raw iron's place in the carried list and its count.
    play(R"(
        open UIHeCheng
        tap item_one_name 2
        tap item_two_name 1
        tap item_one_name 2
        expect no item_two_name
        tap grid_6
        wait for UIBagItem
        expect no text 出售
        tap btnClose
        tap grid_1
        tap text 出售
        tap btnSure
        expect sent BAG_SELL_ITEM [2, 3]
    )");
}

TEST_F(SynthesisTest, WhoLacksAMaterialIsLedToItsRecipe) {
    logInAsHero(20);
    carry({{RawIron, 3}});
    play("open UIBagItem {\"itemID\": 14020343, \"mode\": \"GETMETHOD\"}");
    UIBagGetMethodProfile::wayTo({4}, Iron).go();
    play(R"(
        expect text {TB_propsItem 14020343 name}
        expect text 3/5
        tap item_two_name 2
        expect no text 3/5
    )");
}

TEST_F(SynthesisTest, APriceThatThePurseCannotPayAnyMoreTurnsRed) {
    logInAsHero(20);
    play("open UIHeCheng 14020343");
    // The reference is read again after the push, so this very node has to be recoloured in place.
    const auto& price = dynamic_cast<const Text&>(part("labGold"));
    EXPECT_EQ(price.textColor(), colors::White);
    play("server sets money 0\nwait 0.1");
    EXPECT_EQ(price.textColor(), colors::Red);
}

TEST_F(SynthesisTest, TheRecipeThatAPlayerIsLedToIsInSight) {
    logInAsHero(60);
    const auto isChosenInSight = [] {
        return std::ranges::any_of(allShown(), [](const Node* node) {
            return node->name() == "item_two_right" && isWithinReach(*node);
        });
    };
    for (const HechengdaojuRow& recipe : the<Tables>().TB_hechengdaoju) {
        UIBagGetMethodProfile::wayTo({4}, recipe.id).go();
        passSeconds(0.1);
        EXPECT_TRUE(isChosenInSight()) << recipe.id;
    }
}

}  // namespace
}  // namespace game

/*
 * Checks the window that offers better equipment as soon as a piece reaches the bag or the server
 * recommends one. The fixture undresses the hero and empties his bag, so any piece is an
 * improvement; find() then adds pieces on the server's side and lets the client hear of them. The
 * tests cover which piece is offered and what a tap on wearBtn sends. They also cover what makes
 * the window wait: a fight, another window, a cut scene, or a Hold on FightUpEffect.
 */
#include "practice/bag/Belongings.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/notices/FightUpEffect.h"
#include "src/world/story/PlotMgr.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

constexpr int Knife = 15090001, BetterKnife = 15090002;
constexpr int Clothes = 15090201;

class WearEquipTipsTest : public ScreenTest {
protected:
    /// He wears nothing, and finds these.
    void find(std::initializer_list<int> pieces) {
        practice::Belongings items(role());
        for (const int piece : pieces) items.add(piece, 1);
        items.settle();
        settle();
    }
    void SetUp() override {
        logInAsHero(10);
        // Walks over a copy, because each undressing changes mBodyGrid. This has to come before
        // the bag is emptied, as the pieces taken off land there.
        for (const auto& [slot, item] : std::map(the<DTRole>().mBodyGrid)) {
            the<DTBag>().sendUndressItem(slot);
            settle();
        }
        practice::Belongings items(role());
        // A copy again, since put() changes the bag that is being walked over.
        for (const auto& [grid, item] : std::map(items.bag()))
            items.put({ItemPlace::Bag, grid}, {});
        items.settle();
        settle();
    }
    // The item number in that place as the client knows it; the weapon is in 1 and the clothes are
    // in 2.
    static int worn(int slot) { return the<DTRole>().getBodyItemID(slot); }
};

TEST_F(WearEquipTipsTest, OffersTheBestPieceOfEachPlaceOneAfterTheOther) {
    find({Knife, Clothes});
    play(R"(
        wait for UIWearEquipTips
        wait 0.5
        expect text {TB_equipment 15090001 name}
        picture wear-equip-tips.png
    )");
    // A better one comes while the player looks at the first.
    find({BetterKnife});
    play(R"(
        expect text {TB_equipment 15090002 name}
        server slow
        tap wearBtn
        # Nothing goes out for this one, so the second piece stays on offer.
        tap wearBtn
        server good
        wait for text 装备穿戴成功
        expect text {TB_equipment 15090201 name}
        tap wearBtn
        wait until gone UIWearEquipTips
        wait 0.5
    )");
    EXPECT_EQ(worn(1), BetterKnife);
    EXPECT_EQ(worn(2), Clothes);
}

TEST_F(WearEquipTipsTest, TakesTheServersWordAheadOfTheBagsButPutsOnNothingElse) {
    // Pushes the server's recommendation: the piece, the cell in which it should lie, and the gain
    // in power to show.
    const auto recommend = [this](int piece, int grid) {
        const Value told = Value::table({{"bag_index", grid}, {"add_fighting", 1234}});
        push(protocolno::PUSH_HIGHFIGHTING_EQUIP, Value::table({{piece, told}}));
    };
    // Cell 9 is empty for the client, yet the offer appears and the request names cell 9 and place
    // 1, as the server's word may come before the bag's contents.
    recommend(Knife, 9);
    play(R"(
        wait for text 1234
        tap wearBtn
        expect sent BAG_EQUIP_ITEM [9, 1]
        wait until gone UIWearEquipTips
    )");
    // No table knows this number, so there is nothing to show.
    recommend(99887766, 9);
    play("wait 0.2\nexpect no UIWearEquipTips");
    find({Clothes});
    play("tap wearCloseBtn\nwait until gone UIWearEquipTips");
    // The recommendation names the knife but points to the cell of the clothes. The tap closes the
    // window and sends nothing, otherwise he would put on something other than what he was shown.
    recommend(Knife, the<DTBag>().getItemListByItemID(Clothes).begin()->first);
    play("tap wearBtn\nwait until gone UIWearEquipTips\nexpect unsent BAG_EQUIP_ITEM");
}

TEST_F(WearEquipTipsTest, FindsThePieceThatHeHasTidiedAway) {
    find({Clothes});
    play("wait for UIWearEquipTips\ntap wearCloseBtn\nwait until gone UIWearEquipTips");
    find({Knife});
    play("wait for UIWearEquipTips\nserver slow");
    // Tidying may move the knife to another cell. Until the answer is there its place is
    // uncertain, so the first tap sends nothing; the second uses the new cell.
    the<DTBag>().sendArrangeItems();
    play(R"(
        tap wearBtn
        expect unsent BAG_EQUIP_ITEM
        server good
        wait for text 整理背包成功
        tap wearBtn
        wait until gone UIWearEquipTips
        wait 0.2
    )");
    EXPECT_EQ(worn(1), Knife);
}

TEST_F(WearEquipTipsTest, WaitsForTheEndOfAFight) {
    constexpr int BambooLevel = 18010001;
    the<GnetMgr>().send(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
                        Value::table({{"id", BambooLevel}}));
    play("wait for btnAutoFight");
    // Found in the middle of the fight. The offer is kept and comes after the return to the town.
    find({Knife});
    play("wait 1\nexpect no UIWearEquipTips");
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
    play("wait for UIWearEquipTips");
}

TEST_F(WearEquipTipsTest, WaitsForTheHammerAndComesAfterTheFightThatBeginsBeforeItLands) {
    constexpr int BambooLevel = 18010001;
    // As long as this handle lives, no offer appears. It is released during the fight, where the
    // fight itself must go on holding the offer back.
    FightUpEffect::Hold hammer = the<FightUpEffect>().hold();
    find({Knife});
    play("wait 1\nexpect no wearBtn");
    the<GnetMgr>().send(protocolno::COMMON_SCENE_ENTER_ONE_ECTYPE,
                        Value::table({{"id", BambooLevel}}));
    play("wait for btnAutoFight");
    hammer.reset();
    the<GnetMgr>().send(protocolno::COMMON_SCENE_CHANGE);
    play("wait for wearBtn");
}

TEST_F(WearEquipTipsTest, WaitsForAnotherWindowAndOffersNothingThatHeWearsByThen) {
    find({Knife, Clothes});
    play("open UIBag\nwait 1\nexpect no wearBtn");
    const int grid = the<DTBag>().getItemListByItemID(Knife).begin()->first;
    // He puts the knife on by himself while the bag is open. After it closes, the clothes must
    // come first and the knife not at all.
    the<DTBag>().sendWearItem(grid, 1);
    play("wait for text 你穿上了\ntap btnReturn\nwait for wearBtn");
    play("expect text {TB_equipment 15090201 name}\ntap wearBtn");
    play("wait until gone UIWearEquipTips\nwait 0.5");
    EXPECT_EQ(worn(2), Clothes);
}

TEST_F(WearEquipTipsTest, WaitsForTheEndOfACutScene) {
    constexpr int SceneAhead = 18020016;
    PlotMgr& plots = the<PlotMgr>();
    plots.isEnabled = true;
    ASSERT_TRUE(plots.hasOpenPlot(SceneAhead, Plots::BEGIN));
    find({Knife});
    play("wait for Plot\nexpect no UIWearEquipTips");
    // Taps through the scene until it is over. The limit of 100 ends the loop if the scene never
    // does, and the wait below then fails.
    for (int taps = 0; taps < 100 && plots.isPlayState(); ++taps) play("tap 568 400\nwait 0.2");
    play("wait for UIWearEquipTips\ntap wearBtn\nwait 0.5");
    EXPECT_EQ(worn(1), Knife);
}

}  // namespace
}  // namespace game

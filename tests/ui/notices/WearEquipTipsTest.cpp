#include "practice/bag/Belongings.h"
#include "src/state/bag/DTBag.h"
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
        for (const auto& [slot, item] : std::map(the<DTRole>().mBodyGrid)) {
            the<DTBag>().sendUndressItem(slot);
            settle();
        }
        practice::Belongings items(role());
        for (const auto& [grid, item] : std::map(items.bag()))
            items.put({ItemPlace::Bag, grid}, {});
        items.settle();
        settle();
    }
    static int worn(int slot) { return the<DTRole>().getBodyItemID(slot); }
};

TEST_F(WearEquipTipsTest, OffersTheBestPieceOfEachPlaceOneAfterTheOther) {
    find({Knife, Clothes});
    play(R"(
        wait for UIWearEquipTips
        wait 0.5
        picture wear-equip-tips.png
    )");
    // A better one comes while the player looks at the first.
    find({BetterKnife});
    play(R"(
        server slow
        tap wearBtn
        # Nothing goes out for this one, so the second piece stays on offer.
        tap wearBtn
        server good
        wait for text 装备穿戴成功
        tap wearBtn
        wait until gone UIWearEquipTips
        wait 0.5
    )");
    EXPECT_EQ(worn(1), BetterKnife);
    EXPECT_EQ(worn(2), Clothes);
}

TEST_F(WearEquipTipsTest, PutsOnNothingButWhatIsBetterAtTheTap) {
    find({Knife, BetterKnife});
    play("wait for UIWearEquipTips");
    // It is sold meanwhile; the player sees the other one before he puts it on.
    const int grid = the<DTBag>().getItemListByItemID(BetterKnife).begin()->first;
    the<DTBag>().sendSaleItem(grid, 1);
    settle();
    play("tap wearBtn\nwait 0.5\nexpect unsent BAG_EQUIP_ITEM\nexpect UIWearEquipTips");
    the<DTBag>().sendSaleItem(the<DTBag>().getItemListByItemID(Knife).begin()->first, 1);
    settle();
    play("tap wearBtn\nwait until gone UIWearEquipTips\nexpect unsent BAG_EQUIP_ITEM");
}

}  // namespace
}  // namespace game

#include "src/state/bag/DTBag.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

using WearEquipTipsTest = ScreenTest;

TEST_F(WearEquipTipsTest, PutsOnOnePieceAfterTheOther) {
    logIn("小梅");
    // Takes off two pieces, which are better than nothing.
    auto& bag = the<DTBag>();
    Value better = Value::table({{999, Value::table({{"bag_index", 1}, {"add_fighting", 5}})}});
    std::map<int, int> offered;
    for (const auto& [slot, item] : std::map(the<DTRole>().mBodyGrid)) {
        if (offered.size() == 2) break;
        offered[slot] = item.itemID;
        bag.sendUndressItem(slot);
        settle();
        const int grid = bag.getItemListByItemID(item.itemID).begin()->first;
        better.set(item.itemID, Value::table({{"bag_index", grid}, {"add_fighting", 120}}));
    }
    ASSERT_EQ(offered.size(), 2u);
    for (const auto& [slot, id] : offered) ASSERT_EQ(the<DTRole>().getBodyItemID(slot), 0);
    push(protocolno::PUSH_HIGHFIGHTING_EQUIP, better);
    play(R"(
        wait for UIWearEquipTips
        wait 0.5
        picture wear-equip-tips.png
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
    for (const auto& [slot, id] : offered) EXPECT_EQ(the<DTRole>().getBodyItemID(slot), id);
}

}  // namespace
}  // namespace game

/*
 * Checks the level gift on sale in UILevelGift: which gift is offered, what buying it costs, and
 * when the screen opens by itself. The state comes from the practice server's pushes and from
 * ActiveMgr, and the expected price and goods are read from the reward table.
 */
#include "src/state/role/DTRole.h"
#include "src/state/service/LevelGift.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

using LevelGiftTest = ScreenTest;

TEST_F(LevelGiftTest, SellsTheHighestGiftReachedAndFollowsThePushes) {
    logInAsHero(42);
    constexpr int Gift40 = 12;
    // At level 42 the gift on offer is row 12. Price and coins come from the table, so the test
    // follows when the row changes.
    const ActivityrewardRow& gift = *the<Tables>().TB_activityreward.find(Gift40);
    const int price = gift.gift_value.now;
    const std::string coins = std::to_string(gift.rewardItem.at(0).at(0).count);
    const std::int64_t gold = the<DTRole>().gold;
    play("open UILevelGift\ntap buyBtn\nexpect text 您将支付" + std::to_string(price) +
         "元宝购买该礼包, 确定吗?");
    // The coins stay on view after the purchase and vanish once the push makes the gift
    // unavailable. An empty status leaves no gift to show, and the screen closes itself.
    play(R"(
        tap text 确定
        expect sent ACTIVE_GET_REWARD {"activity_id": 12, "instance_id": 8}
        wait for text 购买成功, 物品已存入背包!
        expect text 已购买
        wait 5
        expect text )" +
         coins + R"(
        server pushes ACTIVE_REWARD_STATUS_CHANGE {"8": [{"reward_status": {"8": 0, "13": 1}}]}
        wait for text 不可购买
        expect no text )" +
         coins + R"(
        server pushes ACTIVE_REWARD_STATUS_CHANGE {"8": [{"reward_status": {}}]}
        wait for text 找不到当前礼包等级数据
        wait until gone UILevelGift
    )");
    EXPECT_EQ(the<DTRole>().gold, gold - price);
}

TEST_F(LevelGiftTest, BelowTheFirstGiftThereIsNothingToBuy) {
    // One level short of the first gift: no icon, and the button asks nothing.
    logInAsHero(9);
    EXPECT_FALSE(LevelGift::isShowLevelGiftIcon());
    play(
        "open UILevelGift\ntap buyBtn\nexpect no text 您将支付\ntap backBtn\nexpect no "
        "UILevelGift");
}

TEST_F(LevelGiftTest, PopsUpOnlyWhenSwitchedOnAndThenOnceADayOrAtItsLevel) {
    logInAsHero(20);
    ActiveMgr& activities = the<ActiveMgr>();
    the<NotifyMgr>().push(DTRole::LEVEL_UP);
    play("expect no UILevelGift");

    activities.isLevelGiftPopUpOn = true;
    activities.checkWhetherToOpenLevelGift();
    play("tap backBtn");
    // The second check on the same day opens nothing, yet a level gained still does.
    activities.checkWhetherToOpenLevelGift();
    play("wait 0.1\nexpect no UILevelGift");
    the<NotifyMgr>().push(DTRole::LEVEL_UP);
    play("expect UILevelGift");
}

}  // namespace
}  // namespace game

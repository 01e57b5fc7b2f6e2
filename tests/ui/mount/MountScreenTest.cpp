#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

using MountScreenTest = OnTracks;

TEST_F(MountScreenTest, AMountIsActivatedFedAndRidden) {
    logInAsHero(10);
    play("open UIMount\nexpect text 骑乘(1星)\nexpect no img_star_1");
    playToMorePower("tap text 激活\nwait for text 恭喜激活坐骑成功");
    playToMorePower("tap btn_upStar\nwait for img_star_2\nexpect text 15/5");
    playToMorePower(R"(
        tap text 培养
        tap img_prop_4
        expect sent MOUNT_LEV_UP {"mount_id": 1, "item_id": 14020521}
        wait for text 50/100
        tap img_prop_4
        wait for text 0/180)");
    // Two stars and the first level now, two stars and the second next.
    EXPECT_EQ(label("lb_addition_1") + ">" + label("lb_next_addition_1"), "72>84");
    play("tap img_prop_6\nwait for text 所需材料不足\ntap btn_show\nwait for text 休息");
    EXPECT_TRUE(hero().isMount());
    play("tap btn_show\nwait for text 坐骑已休息");
    EXPECT_FALSE(hero().isMount());
}

}  // namespace
}  // namespace game

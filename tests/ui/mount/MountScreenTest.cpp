/*
 * Checks the mount screen, from activating and feeding a mount to riding it, and then how mounting
 * fits in with walking. Numbers are compared with the tables rather than written out, so a change
 * of balance does not break the tests. The later tests start a way through FindWay or TaskMgr and
 * mount in the middle of it: the way must go on if it is still wanted, and must not come back once
 * the player has steered away or arrived.
 */
#include "src/state/bag/DTBag.h"
#include "src/ui/quests/TaskMgr.h"
#include "src/world/story/FindWay.h"
#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

using MountScreenTest = OnTracks;

TEST_F(MountScreenTest, AMountIsActivatedFedAndRidden) {
    logInAsHero(10);
    play("open UIMount\nexpect text 骑乘(1星)\nexpect no img_star_1");
    playToMorePower("tap text 激活\nwait for text 恭喜激活坐骑成功");
    playToMorePower(
        "tap btn_upStar\nwait for img_star_2\nexpect text /{TB_mount_star 3 up_cost 3}");
    EXPECT_EQ(label("lb_progress"), label("lb_propCount_1")) << "in the list as on the right";
    const auto& levels = the<Tables>().TB_mount_lev;
    // A mount starts at level 0, and row n holds what it takes to reach level n. Row 1 therefore
    // gives the price of the first feeding and the length of the bar.
    const ItemCount& hay = levels.find(1)->up_cost[0];
    std::string feeding = R"(
        tap text 培养
        tap img_prop_4
        expect sent MOUNT_LEV_UP {"mount_id": 1, "item_id": 14020521}
        wait for text )";
    feeding += std::to_string(hay.count) + "/{TB_mount_lev 1 up_exp}\n";
    // The first feeding was tapped above, so the count starts at hay.count. With 10 a time and a
    // bar of 30, for example, two more taps follow. Reaching the end raises the level, and the bar
    // then shows the length from row 2.
    for (int fed = hay.count; fed < levels.find(1)->up_exp; fed += hay.count)
        feeding += "tap img_prop_4\nwait 0.3\n";
    playToMorePower(feeding + "expect text /{TB_mount_lev 2 up_exp}");
    EXPECT_EQ(label("lb_level"), "1");
    EXPECT_EQ(part<Button>("btn_upLevel").title(), "升星") << "it leads back";
    EXPECT_EQ(label("lb_propCount_4"),
              "*" + std::to_string(the<DTBag>().getItemCountByItemID(hay.id)));
    // What a mount adds is the sum of its star row and its level row. At star 2 and level 1 the
    // next value differs in the level row alone.
    const double stars = the<Tables>().TB_mount_star.find(2)->add_property[0].value;
    EXPECT_EQ(label("lb_addition_1"), numberText(stars + levels.find(1)->add_property[0].value));
    EXPECT_EQ(label("lb_next_addition_1"),
              numberText(stars + levels.find(2)->add_property[0].value));
    play("tap img_prop_6\nwait for text 所需材料不足\ntap btn_show\nwait for text 休息");
    EXPECT_TRUE(hero().isMount());
    play("tap btn_show\nwait for text 坐骑已休息");
    EXPECT_FALSE(hero().isMount());
}

TEST_F(MountScreenTest, ARiderComesAsFarAsOnFoot) {
    logInAsHero(60);
    // Returns the signed distance of one second of running, including what he still covers in the
    // second after the key is released.
    const auto run = [this](const char* key) {
        const float from = hero().x();
        play(std::string("hold ") + key + " 1\nwait 1");
        return hero().x() - from;
    };
    const float onFoot = run("d");
    play("open UIMount\ntap btn_show\nwait for text 休息\ntap btn_back\nwait 1");
    ASSERT_TRUE(hero().isMount());
    EXPECT_NEAR(run("a"), -onFoot, 1);
    // Runs back to the right; 0.4 seconds after the key is released he must already be standing.
    play("hold d 1\nwait 0.4");
    EXPECT_EQ(hero().state, ROLESTATE_STAND) << "his mount gallops on the spot";
}

TEST_F(MountScreenTest, WhoMountsOnHisWayRidesOnAlsoToAnotherTown) {
    logInAsHero(60);
    for (const int level : {18010001, 18010005}) {
        SCOPED_TRACE(level);
        FindWay::findFuben(level);
        // Mounting and dismounting both happen on the way, and neither may end it. The way is
        // long, hence the patience of 40 seconds.
        play(R"(
            wait 0.5
            open UIMount
            tap btn_show
            wait for text 休息
            tap btn_show
            wait for text 骑乘
            tap btn_back
            patience 40
            wait for UITollgate
        )");
        the<UIMgr>().closeAll();
    }
}

TEST_F(MountScreenTest, WhoSteersAwayIsNotCarriedToHisGoalByTheMount) {
    logInAsHero(60);
    // Its town is reached by the door on the left.
    FindWay::findFuben(18010005);
    // The slow answer makes him mount while he is already running to the right. Mounting must not
    // take up the way to the left again.
    play("open UIMount\nwait for btn_show\nserver slow\ntap btn_show\ntap btn_back");
    const float start = hero().x();
    play("hold d 2.5");
    EXPECT_TRUE(hero().isMount());
    EXPECT_GT(hero().x(), start + 500);
}

TEST_F(MountScreenTest, WhoMountsAfterATalkIsNotSentBackToIt) {
    logInAsHero(60);
    the<TaskMgr>().goTask(16000008);
    // The way ended with the talk. Mounting must not start it anew, which would open UIFindNpc
    // again within the second that is waited.
    play(R"(
        patience 20
        wait for UIFindNpc
        tap bgPanel
        wait until gone UIFindNpc
        open UIMount
        tap btn_show
        wait for text 休息
        wait 1
        expect no UIFindNpc
    )");
}

}  // namespace
}  // namespace game

#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

using HeroBookScreenTest = OnTracks;

TEST_F(HeroBookScreenTest, ABookIsActivatedAndTrainedWhileTheBagCanPay) {
    logInAsHero(50);
    setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{3, 0}}));
    playToMorePower("open UIHeroBook\nexpect text 1/1\nexpect text 激活条件\ntap btn_up");
    play("expect text 1/2\nexpect text 0/10");
    playToMorePower("tap btn_up\nwait for text 进度增加");
    EXPECT_EQ(label("lb_propsCount"), "9");
    play(
        "tap btn_right\nexpect text 2.黑虎升至10级\ntap btn_up\nwait for text "
        "上一卷英雄录等级不足");

    setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{1, 450}}));
    play(R"(
        tap btn_up
        wait for text 2/3
        expect sent TPROMOTE_UP
        tap btn_up
        wait for text 升级所需材料不足
        expect unsent TPROMOTE_UP
    )");
}

}  // namespace
}  // namespace game

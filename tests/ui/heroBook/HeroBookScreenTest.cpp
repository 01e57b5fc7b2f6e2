/*
 * Plays the hero book screen by script: a book is activated, then trained step by step, until the
 * bag no longer holds the material for it.
 */
#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

using HeroBookScreenTest = OnTracks;

TEST_F(HeroBookScreenTest, ABookIsActivatedAndTrainedWhileTheBagCanPay) {
    logInAsHero(50);
    setTrack("books", protocolno::TPROMOTE_QUERY_LIST, Value::table({{3, 0}}));
    playToMorePower("open UIHeroBook\nexpect text 1/1\nexpect text 激活条件\ntap btn_up");
    play("expect text 1/2");
    EXPECT_EQ(label("lb_material"), "1级");
    EXPECT_EQ(label("lb_material_count"),
              "0/" + std::to_string(the<Tables>().TB_tpromote.find(1)->Exp));
    playToMorePower("tap btn_up\nwait for text 进度增加");
    EXPECT_EQ(label("lb_propsCount"), "9");
    // The first tap is sent and moves the track on; the second is refused for want of material, so
    // nothing may reach the server.
    play(R"(
        tap btn_right
        expect text 1.完成主线任务:{TB_plotQuest 16000042 name}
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

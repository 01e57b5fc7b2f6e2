/*
 * Trains a halo in UIHalo by the one step that gives it its first look, then shows and hides it,
 * checking the texts, the message sent and the hero's armature.
 */
#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

using HaloScreenTest = OnTracks;

TEST_F(HaloScreenTest, AHaloIsTrainedToItsFirstLookAndShown) {
    logInAsHero(60);
    const int needed = the<Tables>().TB_halo.find(10)->up_exp;
    // One point short of what row 10 asks for, so a single tap is enough. It uses one of the 60
    // materials, leaving 59.
    setHalo(0, 9, needed - 1);
    play("server gives 14020541 60\nopen UIHalo\nexpect no Image_left");
    play("expect text " + std::to_string(needed - 1) + "/{TB_halo 10 up_exp}");
    EXPECT_EQ(part<Button>("btn_show").title(), "1阶0级");
    EXPECT_EQ(label("lb_addition_3") + ">" + label("lb_next_addition_3"), "0>3");
    playToMorePower("tap btn_upLevel\nwait for text {TB_halo 11 halo_name} 1阶0级");
    EXPECT_EQ(label("lb_material"), "59");
    play("tap btn_show\nwait for text 显示成功\nwait for text 取消显示");
    EXPECT_NE(hero().haloEffectInstance.armature(), nullptr);
    play(R"(
        tap btn_show
        expect sent HALO_USE_HALO {"halo_id": 11, "show": 0}
        drag 450 330 to 120 330 in 0.3
        wait for Image_left
    )");
    EXPECT_EQ(hero().haloEffectInstance.armature(), nullptr);
    EXPECT_FALSE(part<Button>("btn_show").isTouchEnabled());
}

}  // namespace
}  // namespace game

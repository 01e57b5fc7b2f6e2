/*
 * Works the settings screen by touch and compares three things: the running game, what is on the
 * screen and what a fresh load reads from storage. Switches act at once and are stored at once,
 * while the slider's number is stored on the way back.
 */
#include "engine/sound/AudioPlayer.h"
#include "src/base/PlayerSettings.h"
#include "tests/play/ScreenTest.h"
#include "tests/support/HeardSounds.h"

namespace game {
namespace {

using namespace engine;

class SettingsTest : public ScreenTest {
protected:
    /// What the game would begin with after a restart.
    static PlayerSettings stored() {
        // A new object is loaded instead of asking the running one, so a setting that was changed
        // but not saved is noticed.
        PlayerSettings settings;
        settings.load();
        return settings;
    }
    void slideTo(float percent) {
        const Widget* slider = partOf(the<UIMgr>().getTopUI(), "SliderPlayer");
        // The percentage is turned into a world position because the drag command takes
        // coordinates. Values below 0 or above 100 end beside the slider.
        const Point place = slider->toWorld({slider->contentSize().width * percent / 100, 10});
        play("drag SliderPlayer to " + std::to_string(place.x) + " " + std::to_string(place.y) +
             " in 0.2");
    }
    static auto others() {
        // The hero himself is one of the players, hence the minus one.
        return std::ssize(the<SceneMgr>().getEntitiesByType(ENTITYTYPE::PLAYER)) - 1;
    }
};

TEST_F(SettingsTest, SwitchesActAndAreStoredWhenTouched) {
    const auto& speaker = static_cast<SilentPlayer&>(the<AudioPlayer>());
    logInAsHero(20);
    ASSERT_NE(speaker.music(), "");
    play("tap shezhi\ntap CBMusic\ntap CBRoll");
    EXPECT_EQ(speaker.music(), "");
    EXPECT_FALSE(stored().isOpenMusic || stored().isOpenRollShow);
    EXPECT_TRUE(stored().isOpenSound);

    play("tap BtnBack\nwait 0.1\ntap shezhi\ntap CBMusic\ntap CBSound");
    EXPECT_NE(speaker.music(), "");
    EXPECT_FALSE(the<PlayerSettings>().isOpenSound || stored().isOpenSound);
}

TEST_F(SettingsTest, StepsEndWhenSoundsAreSwitchedOff) {
    const HeardSounds& heard = HeardSounds::listen();
    logInAsHero(20);
    // Finger 2 is never lifted, so the hero is still walking and his steps still loop when the
    // settings open.
    play("finger 2 down 150 130\nfinger 2 move 260 130\nwait 0.3\ntap shezhi\nwait 0.3");
    ASSERT_FALSE(heard.looping.empty());
    play("tap CBSound\nwait 0.1");
    EXPECT_TRUE(heard.looping.empty());
}

TEST_F(SettingsTest, TheCrowdFollowsTheSliderOnTheWayBackButNotToTheLogin) {
    logInAsHero(20);
    Value crowd;
    for (int id = 901; id <= 912; ++id) {
        crowd.append(Value::list({id, "过客", 1, 5, 0, 300, 100, 1, 500}));
    }
    push(protocolno::COMMON_SYNC_DATA, Value::table({{"add_player", crowd}}));
    play("wait 2\ntap shezhi\nwait for UISetting");
    ASSERT_EQ(others(), 10);

    // The full slider stands for 20 players: 37 percent is 7.4 and gives 7, -3 ends at 0 and 103
    // at 20. Only 12 were sent, so 20 allowed can show no more than those.
    for (const auto& [percent, count, shown] : {std::tuple{37, 7, 7}, {-3, 0, 0}, {103, 20, 12}}) {
        slideTo(percent);
        play("tap BtnBack\nwait 2\ntap shezhi\nwait for UISetting");
        EXPECT_EQ(stored().screenPlayerNum, count);
        EXPECT_EQ(partOf(the<UIMgr>().getTopUI(), "LabelPlayer")->shownText(),
                  std::to_string(count));
        EXPECT_GE(others(), shown);
        EXPECT_LE(others(), count);
    }
    slideTo(25);
    play("tap BtnLoginAgain\nwait for UILoginEnter");
    // A quarter of the slider would be 5, but leaving for the login keeps the 20 of the last
    // round.
    EXPECT_EQ(stored().screenPlayerNum, 20);
}

}  // namespace
}  // namespace game

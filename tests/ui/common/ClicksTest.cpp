#include "engine/sound/AudioPlayer.h"
#include "tests/play/ScreenTest.h"

namespace game {
namespace {

using namespace engine;

struct ClickCounter : SilentPlayer {
    Handle playEffect(const std::string& path, bool loop, double volume) override {
        clicks += path == "res/sound/button.ogg";
        return SilentPlayer::playEffect(path, loop, volume);
    }
    int clicks = 0;
};

TEST_F(ScreenTest, WhatCanBeTappedClicksOnceAndNothingElseDoes) {
    const auto& speaker = static_cast<ClickCounter&>(
        Services::provide<AudioPlayer>(std::make_unique<ClickCounter>()));
    logInAsHero(60);
    for (const auto& [way, tap, clicks] :
         {std::tuple{"wait 1", "trackPlate", 1},
          {"open UISmithy\ntap btnBody1\nwait 0.4", "CheckBox2", 1},
          {"open UISmithy\ntap btnBody1\nwait 0.4", "Image3", 1},
          {"open UIHeCheng", "item_one_name 1", 1},
          {"open UITollgate", "name_18010002", 1},
          {"open UISkill", "skillItemBtn 2", 1},
          {"open UISetting", "CBRoll", 1},
          {"open UIteamRoom\ntap TfBtn", "cancleBtn", 1},
          {"open UIteamRoom\ntap CtBtn\ntap createBtn\nwait 1", "roleview1", 0},
          {"open UISociatyAlreadyJoin\nwait 1", "20 20", 0}}) {
        play(way);
        const int before = speaker.clicks;
        play(std::string("tap ") + tap + "\nwait 0.1");
        EXPECT_EQ(speaker.clicks - before, clicks) << tap;
        the<UIMgr>().closeAll();
    }
}

}  // namespace
}  // namespace game

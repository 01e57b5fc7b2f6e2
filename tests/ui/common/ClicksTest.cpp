/*
 * Brings up a screen with a short play script, taps one place on it and checks how many times the
 * button sound was heard for that tap.
 */
#include "tests/play/ScreenTest.h"
#include "tests/support/HeardSounds.h"

namespace game {
namespace {

TEST_F(ScreenTest, WhatCanBeTappedClicksOnceAndNothingElseDoes) {
    const HeardSounds& heard = HeardSounds::listen();
    const std::string click = "res/sound/button.ogg";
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
        // Taken only after the way there has been played, since its own taps may click as well;
        // the difference below then belongs to one tap.
        const auto before = heard.count(click);
        play(std::string("tap ") + tap + "\nwait 0.1");
        EXPECT_EQ(heard.count(click) - before, clicks) << tap;
        the<UIMgr>().closeAll();
    }
}

}  // namespace
}  // namespace game

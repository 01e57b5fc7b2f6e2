/*
 * Checks the notice that counts up a change of fighting power, written with ":" before a gain and
 * ";" before a loss. The first test sets the power in DTRole directly and counts frames; the
 * second gains levels in a fight and looks for the total back in town.
 */
#include "src/world/story/PlotMgr.h"
#include "tests/ui/InFight.h"

namespace game {

using FightUpEffectTest = InFight;

TEST_F(FightUpEffectTest, AChangeOfPowerIsCountedUpAboveTheFirstLevel) {
    logIn("小梅");
    const auto become = [](int power) { the<DTRole>().mFight = power; };
    become(1200);
    steps(2);
    play("expect no text :60");

    the<DTRole>().mLevel = 5;
    become(1250);
    // Both rises come before the next frame and are told as one: 1450 - 1200 = 250. It is reached
    // within 20 steps, at 250 / 20 = 12.5 rounded up to 13 a step, so 26 after two.
    become(1450);
    steps(2);
    play("expect text :26");
    steps(18);
    play("expect text :250\npicture power-up.png");

    become(1443);
    passSeconds(1.3);
    play("expect text ;7\nexpect no text :250");
    passSeconds(0.3);
    play("expect no text ;7");

    PlotMgr& plots = the<PlotMgr>();
    plots.isEnabled = true;
    constexpr int SceneAhead = 18020016;
    ASSERT_TRUE(plots.hasOpenPlot(SceneAhead, Plots::BEGIN));
    // A rise of 100 would stand at :10 after two steps. The open scene has to hold it back.
    become(1543);
    steps(2);
    play("expect no text :10");
}

TEST_F(FightUpEffectTest, WhatAFightHasBroughtIsToldInTheTownAfterItAsOneNumber) {
    enterQuietly();
    // Keeps the power from before the fight and works out the total at each call, so the last call
    // covers both rises.
    const auto gain = [before = the<DTRole>().mFight] {
        return "text :" + std::to_string(the<DTRole>().mFight - before);
    };
    for (int rise = 0; rise < 2; ++rise) {
        constexpr int SomeLevels = 1000000;
        push(protocolno::PLAYER_UPDATE_BASIC,
             Value::table({{"exp", the<DTRole>().exp + SomeLevels}}));
        play("wait 0.7\nexpect no " + gain());
    }
    play("tap btnBack\ntap BtnConfirm\nwait for " + gain());
}

}  // namespace game

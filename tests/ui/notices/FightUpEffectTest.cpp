#include "src/ui/notices/FightUpEffect.h"
#include "src/world/role/Player.h"
#include "src/world/scene/MapScene.h"
#include "src/world/story/PlotMgr.h"
#include "tests/play/ScreenTest.h"

namespace game {

using FightUpEffectTest = ScreenTest;

TEST_F(FightUpEffectTest, TheLatestChangeOfPowerIsCountedUpAndGoesAboveTheFirstLevel) {
    logIn("小梅");
    const auto become = [](int before, int now) {
        the<NotifyMgr>().push(DTRole::POWER_CHANGED,
                              Value::table({{"before", before}, {"now", now}}));
    };
    become(600, 1200);
    steps(2);
    play("expect no text :60");

    the<DTRole>().mLevel = 5;
    become(1200, 1450);
    steps(2);
    play("expect text :26");
    steps(18);
    play("expect text :250\npicture power-up.png");

    become(1450, 1443);
    passSeconds(1.3);
    play("expect text ;7\nexpect no text :250");
    passSeconds(0.3);
    play("expect no text ;7");

    PlotMgr& plots = the<PlotMgr>();
    plots.isEnabled = true;
    constexpr int SceneAhead = 18020016;
    ASSERT_TRUE(plots.hasOpenPlot(SceneAhead, Plots::BEGIN));
    become(1443, 1543);
    steps(2);
    play("expect no text :10");
}

TEST_F(FightUpEffectTest, TheLastBlowOfAFightIsSeenWithoutANumberAcrossIt) {
    logInAsHero(20);
    the<SceneMgr>().getMap()->slowMotion().slowPlay(*the<SceneMgr>().getCurrentPlayer());
    the<FightUpEffect>().playFightUpEffect(1200, 1450);
    steps(20);
    play("expect no text :250");
}

}  // namespace game

#include "src/state/followers/RoleFollowers.h"
#include "tests/play/ScreenTest.h"

namespace game {

using FightUpEffectTest = ScreenTest;

TEST_F(FightUpEffectTest, TheLatestChangeOfPowerIsCountedUpAndGoes) {
    logIn("小梅");
    auto& notice = engine::the<PowerNotice>();
    notice.playFightUpEffect(1200, 1450);
    steps(2);
    play("expect text :26");
    steps(18);
    play("expect text :250\npicture power-up.png");

    notice.playFightUpEffect(1450, 1443);
    passSeconds(1.3);
    play("expect text ;7\nexpect no text :250");
    passSeconds(0.3);
    play("expect no text ;7");
}

}  // namespace game

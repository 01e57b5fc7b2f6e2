/*
 * Plays effects through the mixer on SDL's dummy driver and judges by the number that comes back,
 * where 0 means that the effect was turned down.
 */
#include <cstdlib>

#include "engine/file/Files.h"
#include "engine/sound/MixerPlayer.h"
#include "tests/engine/Game.h"

namespace engine {
namespace {

class SoundTest : public Game {
protected:
    // The driver has to be chosen before openAudio(), since SDL reads this variable when its audio
    // starts.
    SoundTest() {
        ::setenv("SDL_AUDIODRIVER", "dummy", 1);
        Services::provide(std::make_unique<Files>(PACKAGE_FOLDER));
        Services::provide<AudioPlayer>(openAudio());
    }
};

TEST_F(SoundTest, ABlowThatTwoHearIsNoLouderThanOthers) {
    auto& speaker = the<AudioPlayer>();
    const std::string blow = "res/sound/hit_1.ogg";
    EXPECT_NE(speaker.playEffect(blow), 0);
    EXPECT_EQ(speaker.playEffect(blow), 0);
    EXPECT_NE(speaker.playEffect("res/sound/swing_1.ogg"), 0);
    // A tenth of a second later the same blow counts as a new one.
    clock->advance(0.1);
    EXPECT_NE(speaker.playEffect(blow), 0);
    // Each runner has steps of his own, which end with his run.
    EXPECT_NE(speaker.playEffect("res/sound/run.ogg", true), 0);
    EXPECT_NE(speaker.playEffect("res/sound/run.ogg", true), 0);
}

TEST_F(SoundTest, ACrowdLeavesRoomForOnesOwnBlows) {
    auto& speaker = the<AudioPlayer>();
    constexpr double soft = 0.4;
    int heard = 0;
    for (int other = 0; other < 40; ++other) {
        if (speaker.playEffect("res/sound/run.ogg", true, soft) != 0) ++heard;
    }
    // Soft effects get 16 of the 40 asked for; the loop below shows that 16 more at the default
    // volume still find room.
    EXPECT_EQ(heard, 16);
    for (int own = 0; own < 16; ++own) {
        EXPECT_NE(speaker.playEffect("res/sound/run.ogg", true), 0) << own;
    }
    speaker.stopAllEffects();
    EXPECT_NE(speaker.playEffect("res/sound/hit_1.ogg", false, soft), 0);
}

}  // namespace
}  // namespace engine

/*
 * Checks that after taps on two of the pet screen's buttons BtnSoul is bright, BtnBeckon is not,
 * and BtnBack closes it.
 */
#include "tests/ui/OnTracks.h"

using namespace engine;

namespace game {
namespace {

using PetScreenTest = OnTracks;

TEST_F(PetScreenTest, ThePetScreenOnlyChangesTabs) {
    play("open UIPet\ntap BtnBeckon\ntap BtnRank");
    EXPECT_TRUE(part<Button>("BtnSoul").isBright());
    EXPECT_FALSE(part<Button>("BtnBeckon").isBright());
    play("tap BtnBack\nwait until gone UIPet");
}

}  // namespace
}  // namespace game

#pragma once

#include <array>
#include <cstdint>

#include "engine/base/Geometry.h"
#include "engine/base/Random.h"

namespace engine {

/// Plays without sense or rest: taps whatever can be tapped and bare places too, with several
/// fingers at once, drags, lifts late, writes and presses keys. What a game stands from it, it
/// stands from people. The same seed does the same as long as the game shows the same.
class RestlessPlayer {
public:
    explicit RestlessPlayer(std::uint64_t seed) { mChance.seed(seed); }

    /// One deed, between two steps.
    void act();
    /// Takes all fingers off screen and keys, so that somebody else can go on.
    void letGo();

private:
    struct Finger {
        bool isDown = false;
        Point place;
    };
    void touch();
    void write();
    void pressKey();
    /// Mostly something that can be tapped.
    Point somewhere();
    bool happens(int percent) { return mChance.whole(1, 100) <= percent; }

    Random mChance;
    std::array<Finger, 3> mFingers;
};

}  // namespace engine

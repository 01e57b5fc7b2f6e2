#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "engine/scene/Node.h"

namespace journey {

/// Plays without sense or rest: taps whatever can be tapped and bare places too, with several
/// fingers at once, drags, lifts late, writes and presses keys. He is curious: what he has
/// seldom tapped comes first, which takes him deep into the screens. What a game stands from it, it
/// stands from people. The same seed does the same as long as the game shows the same.
class RestlessPlayer {
public:
    explicit RestlessPlayer(std::uint64_t seed) { mChance.seed(seed); }

    /// One deed, between two steps; mostly to what `front` holds.
    void act(const engine::Node& front);
    /// Takes all fingers off screen and keys, so that somebody else can go on.
    void letGo();

private:
    struct Finger {
        bool isDown = false;
        engine::Point place;
    };
    void touch(const engine::Node& front);
    void write();
    void pressKey();
    /// Mostly something that can be tapped.
    engine::Point somewhere(const engine::Node& front);
    bool happens(int percent) { return mChance.whole(1, 100) <= percent; }

    engine::Random mChance;
    std::array<Finger, 3> mFingers;
    /// How often he has gone for the widgets of each name, in each kind of front.
    std::map<std::string, int> mTries;
};

}  // namespace journey

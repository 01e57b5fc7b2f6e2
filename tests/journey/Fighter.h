#pragma once

#include "tests/journey/Hands.h"

namespace game {
struct NewGuideRow;
}

namespace journey {

/// The player in a fight. He does what the guide asks, then leaves it to auto-fight where that is
/// offered. Where it is not, he walks up to the nearest foe and combines; he never dodges.
class Fighter {
public:
    explicit Fighter(Hands& hands) : mHands(hands) {}

    /// For a moment.
    void fight();

private:
    /// False when the step asks for nothing but to fight on.
    bool obey(const game::NewGuideRow& step);
    void fightByHand();
    /// True when he stands within reach and has turned to it.
    bool closeIn(engine::Point foe);
    void walkOn();
    void combine(const std::vector<int>& buttons);

    Hands& mHands;
    std::size_t mBlows = 0;
};

}  // namespace journey

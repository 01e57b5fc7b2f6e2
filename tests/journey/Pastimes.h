#pragma once

#include <span>
#include <string>

#include "tests/journey/Hands.h"

namespace journey {

/// What the player does behind one entry of the town's menu, a button of the HUD or a person.
struct Pastime {
    enum class Habit { Once, Often };

    /// Of `TB_mainMenu`, where it has a row there.
    std::string key;
    std::string screen;
    /// With the screen open, which it may leave so. False when there was nothing in it for him; he
    /// then looks again a few levels later.
    bool (*enjoy)(Hands&);
    Habit habit = Habit::Once;
    /// The button that leads there, where it is not the key's own, and the tile behind it.
    std::string button{};
    std::string tile{};
    /// Whom he calls on in place of a button.
    int person = 0;
    /// What is there from the start has its first use at this level.
    int level = 0;

    /// The rest is for the thorough player alone.
    bool isInMenu() const;
    bool isInReach() const;
    /// False when a guide has come first.
    bool open(Hands& hands) const;
};

/// In the order in which he sees to them: first what brings something, then what spends it.
std::span<const Pastime> pastimes();

/// Taps a button of the town, and unfolds the menu for it if need be.
void tapInMenu(Hands& hands, const std::string& button);

}  // namespace journey

#pragma once

#include <span>
#include <string>

#include "tests/journey/Hands.h"

namespace journey {

/// What the player does behind one entry of the town's menu.
struct Pastime {
    enum class Habit { Once, EachDay, Often };

    /// Of `TB_mainMenu`.
    std::string key;
    std::string screen;
    /// With the screen open, which it may leave so. False when there was nothing in it for him; he
    /// then looks again a few levels later.
    bool (*enjoy)(Hands&);
    Habit habit = Habit::Once;
    /// The button that leads there, where it is not the key's own, and the tile behind it.
    std::string button{};
    std::string tile{};

    void open(Hands& hands) const;
};

/// In the order in which he sees to them: first what brings something, then what spends it.
std::span<const Pastime> pastimes();

/// Taps a button of the town, and unfolds the menu for it if need be.
void tapInMenu(Hands& hands, const std::string& button);

}  // namespace journey

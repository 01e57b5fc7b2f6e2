#pragma once

#include <string>

#include "src/tables/Tables.h"

namespace game {

/// One thing that the server has granted, with what the tables say about how it looks.
struct Loot {
    /// Of that kind. `rowKey` names it in the kind's related table; a potion's `amount` is in
    /// percent.
    Loot(const DropItemBehaviorRow& kind, int rowKey, double amount);

    /// That of its quality.
    engine::Color color() const;
    /// Tells the player that he has got it, if it has a name.
    void showObtainTip() const;

    int key;
    double value;
    int quality;
    /// The row of its kind, or the one that the kind has for this quality.
    const DropItemBehaviorRow* behaviorData;
    /// Either may be empty.
    std::string name;
    std::string icon;
};

}  // namespace game

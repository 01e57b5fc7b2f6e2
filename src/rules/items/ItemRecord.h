#pragma once

#include "engine/data/Value.h"

namespace game {

/// One stack of an item, in a grid of the bag or worn on the body.
struct ItemRecord {
    int itemID = 0;
    int itemCount = 0;
    /// Seconds until it expires; 0 for what has expired, and for what never does.
    int itemTime = 0;
    /// How often it was strengthened, and its step.
    int itemStr = 0;
    int itemStep = 0;

    /// Takes the values of a message: a list of the five in this order. What a shorter list leaves
    /// out stays as it was.
    void take(const engine::Value& values);
    static ItemRecord of(const engine::Value& values);
    /// The five values, as messages carry them.
    engine::Value values() const;

    bool operator==(const ItemRecord&) const = default;
};

/// Where a stack lies: a grid of the bag by the server's number, or a slot of the body.
struct ItemPlace {
    enum Where : int { Bag = 1, Body = 2 };
    Where where = Bag;
    int index = 0;

    bool operator==(const ItemPlace&) const = default;
};

}  // namespace game

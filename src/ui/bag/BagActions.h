#pragma once

#include <functional>

#include "src/rules/items/ItemRecord.h"
#include "src/ui/items/ItemDetail.h"

namespace game {

// Wearing, using and selling from an item's pop-up, for every screen that shows the role's items.

/// What the player has pointed at: a place, and what lay there then. Requests name only the place,
/// and a sort, a push or another request may have put something else there since. So whatever
/// wears, uses or sells asks `isStillThere` right before it sends.
struct PointedItem {
    ItemPlace place;
    ItemRecord item;

    /// What lies there now.
    static PointedItem at(const ItemPlace& place);
    /// The same item, as far strengthened and advanced; its count and its time may have changed.
    bool isStillThere() const;
};

/// Asks the player for patience while a request about items is unanswered, since the server may have
/// moved them already. False when there is nothing to wait for.
bool tellToWaitForBag();

/// Opens the pop-up of a stack of the bag, with the buttons that wear, use and sell it.
void showBagItem(int grid);
/// The same for the first stack of an item. When the bag holds none, there are no buttons.
void showFirstStackOf(int itemId);
/// The same for what is worn, with the button that takes it off. `takenOff` hears of the request.
void showWornItem(int slot, ItemMode mode = ItemMode::UNDRESS,
                  std::function<void(const ItemRecord& piece)> takenOff = {});

}  // namespace game

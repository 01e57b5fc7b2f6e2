#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/data/Value.h"
#include "src/rules/items/ItemRecord.h"

namespace game {

class UIBase;

/// Why an item is looked at, which settles the panels of its pop-up and its price line.
enum class ItemMode {
    /// Equipment of the bag, beside what is worn in its place.
    WEAR,
    /// What is worn: in the bag, on the own role sheet, on another's.
    UNDRESS,
    LOOKUP,
    LOOKUPOTHER,
    COMMON,
    /// With the ways to obtain it, also for equipment.
    GETMETHOD,
    SHOP,
    SHOPGOLD,
    /// Without a price, and always in the pop-up of plain items.
    PVPSHOP,
    GUILDSHOP,
    USE,
};

struct ItemPopupButton {
    std::string title;
    /// Closes the pop-up itself when it should close. The opener may have closed meanwhile: wrap
    /// what touches it in `whileAlive`.
    std::function<void(UIBase& popup)> handler{};
    /// Whether it waits until the hero has the item's level.
    bool needsLevel = false;
    /// As dark as a second choice, not green.
    bool isPlain = false;
};

/// All that a pop-up is told. It shows these values, and never asks its opener what is selected.
///
///     showItem({.item = {.itemID = id}});
///     showItem({.mode = ItemMode::SHOP, .item = {.itemID = id}, .offer = {price, unit},
///               .buttons = {{"购买", whileAlive(this, [this, goods](UIBase& popup) { ... })}}});
struct ItemDetail {
    /// What a shop asks.
    struct Offer {
        std::int64_t price = 0;
        /// A price unit, or the id of the item that is paid with.
        int unit = 0;
        /// How many one purchase brings.
        int bundle = 1;
    };

    ItemMode mode = ItemMode::COMMON;
    /// The count is not shown. Without one it is no stack, whose time may be over, but goods or a
    /// reward that have none yet.
    ItemRecord item{};
    Offer offer{};
    std::vector<ItemPopupButton> buttons{};

    /// For those who open by type: {mode, itemID, itemTime, itemStr, itemStep}, the mode by its
    /// name.
    static ItemDetail of(const engine::Value& arguments);
};

/// Opens the pop-up that fits: `UIBagEquip` for equipment, else `UIBagItem`.
UIBase* showItem(ItemDetail detail);

}  // namespace game

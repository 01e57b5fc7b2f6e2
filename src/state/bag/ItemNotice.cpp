/*
 * Joins an item's name and quality colour, with the default colour where none is found.
 */
#include "src/state/bag/ItemNotice.h"

#include "src/rules/items/ItemCatalogue.h"

namespace game {

TipLine itemTip(int itemId) {
    const ItemCatalogue catalogue;
    return {catalogue.getName(itemId), catalogue.getQualityColor(itemId).value_or(engine::Color{})};
}

}  // namespace game

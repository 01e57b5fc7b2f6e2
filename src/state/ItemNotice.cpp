/*
 * Builds an item's tip from its name and quality colour, or a default colour.
 */
#include "src/state/ItemNotice.h"

#include "src/rules/ItemCatalogue.h"

namespace game {

TipLine itemTip(int itemId) {
    const ItemCatalogue catalogue;
    return {catalogue.getName(itemId), catalogue.getQualityColor(itemId).value_or(engine::Color{})};
}

}  // namespace game

/*
 * Finds the name, colour and picture of a lottery prize. Ids covered by PursePrizes take their
 * name from TB_turn_card and their picture from the currency; for others both come from DTBag.
 */
#include "src/ui/lottery/TurnCardEntry.h"

#include <array>

#include "engine/base/Services.h"
#include "src/state/bag/DTBag.h"
#include "src/tables/Tables.h"
#include "src/ui/common/Grids.h"

namespace game {

using engine::the;

namespace {

// The order matters: an id stands at its own number less one, so id 3 is BoundIngots.
constexpr std::array PursePrizes{Currency::Ingots, Currency::Coins, Currency::BoundIngots,
                                 Currency::Honour};

bool isForThePurse(int itemId) {
    return itemId >= 1 && itemId <= std::ssize(PursePrizes);
}

std::string prizeNameOf(int itemId) {
    if (!isForThePurse(itemId)) return the<DTBag>().getName(itemId);
    for (const TurnCardRow& row : the<Tables>().TB_turn_card) {
        if (row.item_id == itemId) return row.itemName;
    }
    return "";
}

}  // namespace

// A prize without a quality colour gets the default Color.
TipLine TurnCardEntry::words() const {
    return {prizeNameOf(item_id) + " * " + std::to_string(item_count),
            the<DTBag>().getQualityColor(item_id).value_or(engine::Color{})};
}

std::string lotteryPictureOf(int itemId) {
    return isForThePurse(itemId) ? iconOf(PursePrizes[itemId - 1]) : the<DTBag>().getIcon(itemId);
}

}  // namespace game

/*
 * Maps stones and runes to item ids and back, and works out what a rune hands from one piece to
 * another. The reverse lookups search the lists that the forward ones build, so an id range is
 * changed in one place.
 */
#include "src/rules/items/SmithyRules.h"

#include <algorithm>

namespace game::smithy {

std::vector<int> stonesOf(int kind) {
    constexpr int BeforeFirst = 14010000;
    // Kind 2 gives 14010002 and 14010006.
    return {BeforeFirst + kind, BeforeFirst + kind + StoneKinds};
}

std::optional<int> kindOfStone(int itemId) {
    for (int kind = 1; kind <= StoneKinds; ++kind) {
        if (std::ranges::count(stonesOf(kind), itemId) > 0) return kind;
    }
    return {};
}

int baseChance(const Tables& tables, int step) {
    for (const EquipStrgSucRow& row : tables.TB_equipStrgSuc) {
        if (row.step == step) return row.success;
    }
    return 0;
}

int soldRune(Rune rune) {
    constexpr int BeforeFirst = 14010100;
    return BeforeFirst + rune;
}

std::vector<int> runesOf(Rune rune) {
    // LevelRune gives 14010104, then 14010101; the sold one is spent last.
    return {soldRune(rune) + static_cast<int>(Runes.size()), soldRune(rune)};
}

std::optional<Rune> runeOf(int itemId) {
    for (const Rune rune : Runes) {
        if (std::ranges::count(runesOf(rune), itemId) > 0) return rune;
    }
    return {};
}

ItemRecord inherited(const ItemCatalogue& items, ItemRecord heir, const ItemRecord& giver,
                     Rune rune) {
    const auto raise = [](int& own, int given, int most) {
        // Only the given value is capped: own 5, given 12, most 10 makes 10, while an own 12 stays
        // 12.
        own = std::max(own, std::min(given, most));
    };
    // BothRune passes this test and the next.
    if (rune != StepRune) raise(heir.itemStr, giver.itemStr, items.getMaxStrengthen(heir.itemID));
    if (rune != LevelRune) raise(heir.itemStep, giver.itemStep, items.getMaxStep(heir.itemID));
    return heir;
}

}  // namespace game::smithy

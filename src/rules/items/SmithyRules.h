#pragma once

#include <array>
#include <optional>
#include <vector>

#include "src/rules/items/ItemCatalogue.h"
#include "src/rules/items/ItemRecord.h"

/// The stones and runes of the smithy, as its screen promises and the practice server grants them.
/// Each is there twice, free and bound, and both serve alike.
namespace game::smithy {

/// In bound ingots: what learning a recipe costs a role that lacks its scroll.
constexpr int RecipePrice = 750;

/// From so many seconds of cool-down on, nothing is strengthened.
constexpr int MostCoolDown = 600;

/// Kinds count from 1; this is what each adds to the chance, in percent.
constexpr int StoneKinds = 4;
constexpr std::array<int, StoneKinds> StoneBonus = {0, 15, 30, 50};
/// The one that is spent first comes first.
std::vector<int> stonesOf(int kind);
std::optional<int> kindOfStone(int itemId);
/// In percent, for a piece of that step; 0 where the table has none.
int baseChance(const Tables& tables, int step);

/// What a rune hands on.
enum Rune : int { LevelRune = 1, StepRune = 2, BothRune = 3 };
constexpr std::array<Rune, 3> Runes = {LevelRune, StepRune, BothRune};
/// The one that is spent first comes first.
std::vector<int> runesOf(Rune rune);
int soldRune(Rune rune);
std::optional<Rune> runeOf(int itemId);
/// What becomes of `heir`: it loses nothing, and rises no higher than its kind can.
ItemRecord inherited(const ItemCatalogue& items, ItemRecord heir, const ItemRecord& giver,
                     Rune rune);

}  // namespace game::smithy

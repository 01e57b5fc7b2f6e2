#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "src/tables/Mistake.h"

namespace game {

class Tables;
struct MonsterRow;

// What a monster's row has to say for a mind to be made of it.

/// The minds that a monster's `aiClass` may name.
enum class AiClass { AiMonsterCommon, AiCure, AiSpreadFairy, AiStand, AiTouch, AiCoffin };
std::optional<AiClass> aiClassNamed(std::string_view name);

/// Why no mind can be made of the row. The designers are told before they ship it, and the game
/// asks again before it builds a tree.
std::vector<Mistake> mindMistakes(const MonsterRow& row, const Tables& tables);

}  // namespace game

#pragma once

#include "practice/fight/Passage.h"
#include "src/tables/Tables.h"

namespace practice {

// The dungeons of the story, as far as other features lead into them or count as having passed one.

/// That level of the story is passed: the role is paid by the tables, and the client hears how it
/// went and what is open now.
void passLevel(Role& role, int levelId, const Passage& passage);

/// Whether the story of one of the heroes begins with that level.
bool isFirstFight(const game::GamelevelRow& level);

/// Takes the role into the fight that its hero's story begins with. False when there is none.
bool enterFirstFight(Role& role);

}  // namespace practice

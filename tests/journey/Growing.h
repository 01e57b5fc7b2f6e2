#pragma once

#include "tests/journey/Hands.h"

/// How the player grows stronger in town. Each has its screen open, and tells whether it has
/// brought him anything.
namespace journey {

/// Opens chests, reads books, wears what is better than he has and sells what is not.
bool tidyBag(Hands& hands);
/// One of them, when the bag holds any.
bool useItem(Hands& hands, int itemId);
/// What he has in his bag that brings stamina back; 0 for nothing.
int foodAtHand();
/// All that show their arrow, active and passive.
bool raiseSkills(Hands& hands);
/// Advances, strengthens and refines slot after slot, as far as he can afford it.
bool workAtSmithy(Hands& hands);
/// The first thing that the bag suffices for.
bool synthesise(Hands& hands);
bool tendMount(Hands& hands);
bool readHeroBook(Hands& hands);
bool trainHalo(Hands& hands);

}  // namespace journey

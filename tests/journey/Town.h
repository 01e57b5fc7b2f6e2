#pragma once

#include "tests/journey/Hands.h"

/// The town's people, and what the player does at their counters. But for the first two, each has
/// its screen open and tells whether it has brought him anything.
namespace journey {

bool standsHere(int personId);
/// Walks up to that person and takes what he offers.
void callOn(Hands& hands, int personId);

/// What the smith will ask for.
bool buyWhetstones(Hands& hands);
bool whetWeapon(Hands& hands);
/// Buys something to eat, and eats it.
bool dine(Hands& hands);
/// To the first other town on the map.
bool takeFerry(Hands& hands);

}  // namespace journey

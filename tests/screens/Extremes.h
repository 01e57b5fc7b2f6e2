#pragma once

#include "practice/server/Server.h"

// The most that a screen may be asked to show, for any screen and without a word about which.

namespace game {

/// From now on every role and guild that the server names has the longest name there may be, and
/// others' fighting power, damage and points are huge. Names keep their beginning.
void lengthenWhatIsTold(practice::Server& server);

/// Fills the purse and every stack in the bag to the brim.
void makeRich(practice::Session& session);

}  // namespace game

#pragma once

#include "practice/server/Server.h"

// The most and the least that a screen may be asked to show, for any screen and without a word
// about which.

namespace game {

/// From now on every role and guild that the server names has the longest name there may be, and
/// others' fighting power, damage and points are huge. Names keep their beginning.
void lengthenWhatIsTold(practice::Server& server);

/// Fills the purse and every stack in the bag to the brim, and makes the role the highest VIP.
void makeRich(practice::Role& role);

/// Gives the role a past in the arena, won and lost, far down a long ladder.
void addDuels(practice::Role& role);

/// From now on the server's lists leave out all residents, their guilds and their teams.
void depopulateWhatIsTold(practice::Server& server);

/// What remains of a role's record when he has only his level and his place in the story.
engine::Value destitute(const engine::Value& role);

}  // namespace game

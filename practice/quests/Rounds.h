#pragma once

#include <utility>
#include <vector>

#include "practice/role/Role.h"

namespace practice {

/// Quests that come one after the other, so many a day: the daily ones and those of the guild.
struct Rounds {
    int type;
    const char* name;
    /// In a day. Their `ring` counts from 0.
    int count;
    std::vector<int> choices;
    /// What it costs to draw another.
    int price;

    /// Unless it is all that there is. The tables may name a quest several times.
    void leaveOut(int id);
};

/// Those of the role's level; without choices when it has none.
Rounds roundsOf(Role& role, int type);

/// Any of the choices with new stars, as its id and its entry. Who draws again keeps at least the
/// stars that he had.
std::pair<int, Value> drawRound(Role& role, const Rounds& rounds, int ring, int leastStars = 1);

/// Adds the next round of that type to `quests`, unless one is running or the day's are used up. It
/// is what he has handed in last only when there is nothing else.
void offerRound(Role& role, int type, Value& quests);

}  // namespace practice

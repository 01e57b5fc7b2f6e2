#pragma once

#include "practice/role/Role.h"

namespace practice {

// The daily goals. Each feature says when its deed is done, and need not know who counts it.

/// What the daily goals count: the `target_type` of their rows.
enum class Goal : int {
    StoryCleared = 1,
    EliteEntered = 2,
    TeamEntered = 3,
    Strengthened = 5,
    ArenaFought = 7,
    HornBlown = 8,
};

/// Counts it for today. The client hears when that leaves a goal to be claimed.
void noteGoal(Role& role, Goal goal);

}  // namespace practice

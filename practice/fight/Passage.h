#pragma once

#include <vector>

#include "practice/role/Prize.h"

namespace practice {

// The reckoning after a dungeon that is won: its stars and its pay, the same for every kind that
// has them.

constexpr int MostStars = 3;

/// How a role came through a dungeon.
struct Passage {
    /// Where it ended.
    int map = 0;
    int deaths = 0;
    int seconds = 0;
    /// What fell on the way and is the role's already.
    Prize loot{};

    /// One less for any number of deaths and one for being slow, as the result screen shows.
    int stars() const;
};

/// What the tables pay for a dungeon.
struct Pay {
    Prize always{};
    std::vector<game::ItemCount> firstTime{};
    /// The first time with all stars.
    std::vector<game::ItemCount> firstFlawless{};
};

/// Of a level, an elite level, an event or a team's dungeon.
template <class Row>
Pay payOf(const Row& row) {
    return {{.exp = row.dropexp, .SP = row.dropSP, .items = row.dropitem},
            row.first_through,
            row.first_reward};
}

/// Has the client show the result and pays the role. `starsBefore` is its best so far, 0 for a
/// dungeon that it has never passed. Gives its best now.
int settle(Role& role, const Passage& passage, const Pay& pay, int starsBefore);

}  // namespace practice

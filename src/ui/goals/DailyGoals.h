#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/Value.h"

namespace game {

struct TodaytargetRow;
struct TodaytargetarRow;

/// The goals of the day as the server has described them. Claiming one brings vitality, and so much
/// vitality opens a box. What the tables do not know is left out.
struct DailyGoals {
    /// Of a goal and of a box alike.
    enum class State { NotYet = 1, Claimable, Claimed };

    struct Goal {
        const TodaytargetRow* localData;
        /// How often it was done today.
        int finish;
        State seat;
    };
    struct Box {
        const TodaytargetarRow* localData;
        State status;
    };
    static constexpr std::size_t MostBoxes = 3;

    /// What can be claimed first and what was claimed last; within these by the level they are for.
    std::vector<Goal> goals;
    /// The lowest threshold first.
    std::vector<Box> boxes;
    int vitality = 0;
    /// Seconds until the day ends.
    std::int64_t time = 0;

    static DailyGoals of(const engine::Value& told);
    /// The boxes that it reaches can be claimed from now on.
    void setVitality(int total);
    /// The highest threshold; 0 without a box.
    int maxActive() const;
};

}  // namespace game

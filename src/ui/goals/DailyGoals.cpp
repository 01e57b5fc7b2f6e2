/*
 * Turns the server's account of the day into goals and boxes joined to their table rows, each with
 * a state and in display order. Both lists point at the table rows instead of copying them. A
 * later gain in vitality is applied to the boxes in place, and maxActive relies on the order in
 * which they were first sorted.
 */
#include "src/ui/goals/DailyGoals.h"

#include <algorithm>

#include "src/base/NumberHelpers.h"
#include "src/tables/Tables.h"

namespace game {

using namespace engine;

namespace {

using GoalState = DailyGoals::State;

// Without a whole number from 1 to 3 the state is Claimed, so nothing is offered for claiming.
GoalState goalStateOf(const Value& number) {
    return static_cast<GoalState>(wholeIn(number, 1, 3).value_or(3));
}

auto placeInList(const DailyGoals::Goal& goal) {
    const int rank = goal.seat == GoalState::Claimable ? 0 : goal.seat == GoalState::NotYet ? 1 : 2;
    return std::pair(rank, goal.localData->openlevel);
}

}  // namespace

DailyGoals DailyGoals::of(const Value& told) {
    const Tables& tables = the<Tables>();
    DailyGoals day{{}, {}, countOf(told["vitality"]), amountOf(told["time"])};
    for (const auto& [place, goal] : told["data"].entries()) {
        if (const auto* row = tables.TB_todaytarget.find(whole(goal["goal_id"]))) {
            day.goals.push_back({row, countOf(goal["finish"]), goalStateOf(goal["seat"])});
        }
    }
    std::ranges::stable_sort(day.goals, {}, placeInList);

    for (const TodaytargetarRow& row : tables.TB_todaytargetar) {
        const Value& status = told["reward"][row.active_point];
        if (!status.isNothing()) day.boxes.push_back({&row, goalStateOf(status)});
    }
    // Sorted before the cut, so that the lowest thresholds are the ones that stay.
    std::ranges::sort(day.boxes, {}, [](const Box& box) { return box.localData->active_point; });
    day.boxes.resize(std::min(day.boxes.size(), MostBoxes));
    return day;
}

void DailyGoals::setVitality(int total) {
    vitality = total;
    for (Box& box : boxes) {
        // With thresholds 30 and 60, a total of 45 frees the first; a claimed box stays claimed.
        if (box.status == State::NotYet && box.localData->active_point <= vitality) {
            box.status = State::Claimable;
        }
    }
}

int DailyGoals::maxActive() const {
    return boxes.empty() ? 0 : boxes.back().localData->active_point;
}

}  // namespace game

/*
 * Counts a role's deeds of the day against table rows, pays for the goals that are reached, and
 * opens reward boxes once the claimed goals have brought enough points. Everything works on the
 * one kept value "goals": noteGoal raises its counters, claimGoal and openGoalBox tick off what is
 * paid, and seats and vitality are worked out from it anew whenever they are asked for. At a new
 * day the rewards still unclaimed are paid before that value is emptied.
 */
#include "practice/quests/Goals.h"

#include <algorithm>

#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// A role keeps "goals" for one day: {done: kind to times, claimed: goal to 1, opened: box to 1}.

using game::TodaytargetarRow;
using game::TodaytargetRow;

// These numbers go to the client as they are, for goals and boxes alike, so their values must not
// shift.
enum GoalSeat : int { NotReached = 1, Claimable, Claimed };

int timesDone(const Value& day, const TodaytargetRow& goal) {
    // Capped at the goal's amount, which lets seatOf test for equality: 5 deeds for a goal of 3
    // count as 3.
    return std::min(whole(day["done"][goal.target_type]), goal.amount);
}

GoalSeat seatOf(const Value& day, const TodaytargetRow& goal) {
    // Has to come first, since a claimed goal still has its full count and would look claimable
    // again.
    if (day["claimed"][goal.id].flag()) return Claimed;
    return timesDone(day, goal) == goal.amount ? Claimable : NotReached;
}

/// What his level offers.
std::vector<const TodaytargetRow*> goalsOf(Role& role) {
    std::vector<const TodaytargetRow*> goals = role.tables().TB_todaytarget.byId();
    const int level = role.level();
    std::erase_if(goals, [&](const TodaytargetRow* goal) { return goal->openlevel > level; });
    return goals;
}

// Only claimed goals bring points; one that is merely reached adds nothing until it is fetched.
int vitalityOf(Role& role) {
    const Value day = role.kept("goals");
    int vitality = 0;
    for (const TodaytargetRow* goal : goalsOf(role)) {
        if (seatOf(day, *goal) == Claimed) vitality += goal->active_point;
    }
    return vitality;
}

GoalSeat statusOf(Role& role, const TodaytargetarRow& box) {
    if (role.kept("goals")["opened"][box.id].flag()) return Claimed;
    return vitalityOf(role) >= box.active_point ? Claimable : NotReached;
}

int claimableGoals(Role& role) {
    const Value day = role.kept("goals");
    int count = 0;
    for (const TodaytargetRow* goal : goalsOf(role)) {
        if (seatOf(day, *goal) == Claimable) ++count;
    }
    return count;
}

void tellClaimable(Role& role) {
    role.push(protocolno::GOAL_SEND_FINISH_NUM, Value::table({{"num", claimableGoals(role)}}));
}

void showGoals(Role& role, const Request& request) {
    const Value day = role.kept("goals");
    Value goals = Value::list({});
    for (const TodaytargetRow* goal : goalsOf(role)) {
        goals.append(Value::table({{"goal_id", goal->id},
                                   {"finish", timesDone(day, *goal)},
                                   {"seat", seatOf(day, *goal)}}));
    }
    Value boxes = Value::table();
    for (const TodaytargetarRow& box : role.tables().TB_todaytargetar) {
        // The client knows a box by its points, and openGoalBox finds it by them again, while
        // "opened" is kept by the row's id.
        boxes.set(box.active_point, statusOf(role, box));
    }
    request.reply(msgno::SUCCESS,
                  Value::table({{"data", goals},
                                {"reward", boxes},
                                {"time", role.server().calendar().secondsLeftToday()},
                                {"vitality", vitalityOf(role)}}));
}

Value goalPayOf(const TodaytargetRow& goal) {
    switch (goal.reward_type) {
        case TodaytargetRow::Reward_typeIs::exp: return Value::table({{"exp", goal.reward}});
        case TodaytargetRow::Reward_typeIs::money: return Value::table({{"money", goal.reward}});
        case TodaytargetRow::Reward_typeIs::boundGold:
            return Value::table({{"lock_gold", goal.reward}});
        case TodaytargetRow::Reward_typeIs::stamina: return Value::table({{"energy", goal.reward}});
        // A reward of another type yields an empty value, so the goal can be claimed but adds no
        // amount.
        default: return {};
    }
}

void tick(Role& role, const char* list, int id) {
    Value day = role.kept("goals");
    day.at(list).set(id, 1);
    // The change is made on the value read above and counts only once it is kept, so callers read
    // "goals" again after a tick.
    role.keep("goals", day);
}

void claimGoal(Role& role, const Request& request) {
    for (const TodaytargetRow* goal : goalsOf(role)) {
        // The client names the kind of deed, not the row, so the first open goal of that kind
        // decides the answer.
        if (goal->target_type != whole(request.payload["goal_type"])) continue;
        const GoalSeat seat = seatOf(role.kept("goals"), *goal);
        if (seat == Claimed) return request.reply(msgno::REWARD_TAKEN);
        if (seat == NotReached) break;
        // Ticked before the answer, so that its vitality includes this goal: with 40 points so far
        // and 10 for this one, the client hears 50.
        tick(role, "claimed", goal->id);
        request.reply(msgno::SUCCESS, Value::table({{"num", vitalityOf(role)}}));
        earn(role, goalPayOf(*goal), true);
        return tellClaimable(role);
    }
    // Reached for a goal that is not finished, and also for a kind that no goal open at his level
    // has.
    request.reply(msgno::GOAL_NOT_FINISHED);
}

void openGoalBox(Role& role, const Request& request) {
    for (const TodaytargetarRow& box : role.tables().TB_todaytargetar) {
        if (box.active_point != whole(request.payload["vit_id"])) continue;
        const GoalSeat status = statusOf(role, box);
        if (status == Claimed) return request.reply(msgno::REWARD_TAKEN);
        if (status == NotReached) break;
        // The tick precedes the reward, so a second request for the same box meets Claimed.
        tick(role, "opened", box.id);
        give(role, box.reward, {});
        return request.reply(msgno::SUCCESS);
    }
    request.reply(msgno::GOAL_NOT_VITALITY);
}

/// What the day has earned and nobody has fetched.
void payRestOfGoals(Role& role) {
    for (const TodaytargetRow* goal : goalsOf(role)) {
        if (seatOf(role.kept("goals"), *goal) != Claimable) continue;
        // Each tick raises the vitality, so the goals must be paid before the boxes: 90 points and
        // an unclaimed goal of 10 still open a box at 100.
        tick(role, "claimed", goal->id);
        give(role, {}, goalPayOf(*goal));
    }
    for (const TodaytargetarRow& box : role.tables().TB_todaytargetar) {
        // Boxes are not ticked here. That holds only because renewGoals empties the day right
        // afterwards; a second call before that would pay them again.
        if (statusOf(role, box) == Claimable) give(role, box.reward, {});
    }
}

void renewGoals(Role& role) {
    payRestOfGoals(role);
    role.keep("goals", {});
    tellClaimable(role);
}

}  // namespace

void noteGoal(Role& role, Goal goal) {
    const int before = claimableGoals(role);
    const int kind = static_cast<int>(goal);
    Value day = role.kept("goals");
    // Counted by kind, without a cap and whether or not a goal of that kind is open yet.
    const std::int64_t times = day["done"][kind].whole() + 1;
    day.at("done").set(kind, times);
    role.keep("goals", day);
    // For a goal of 3, the third deed changes the number and is told; the fourth, or one after the
    // claim, is not.
    if (claimableGoals(role) != before) tellClaimable(role);
}

void addGoals(Features& features) {
    features.atLogin(tellClaimable);
    // A higher level can open goals whose deeds are already counted, so the number may change
    // without a new deed.
    features.atRising(tellClaimable);
    features.atNewDay(renewGoals);
    features.inGame(protocolno::GOAL_GET_DATA, showGoals);
    features.inGame(protocolno::GOAL_GET_GOAL_REWARD, claimGoal);
    features.inGame(protocolno::GOAL_GET_VITALITY_REWARD, openGoalBox);
}

}  // namespace practice

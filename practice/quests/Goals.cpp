#include "practice/quests/Goals.h"

#include <algorithm>

#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

// A role keeps "goals" for one day: {done: kind to times, claimed: goal to 1, opened: box to 1}.

using game::TodaytargetarRow;
using game::TodaytargetRow;

enum GoalSeat : int { NotReached = 1, Claimable, Claimed };

int timesDone(const Value& day, const TodaytargetRow& goal) {
    return std::min(whole(day["done"][goal.target_type]), goal.amount);
}

GoalSeat seatOf(const Value& day, const TodaytargetRow& goal) {
    if (day["claimed"][goal.id].flag()) return Claimed;
    return timesDone(day, goal) == goal.amount ? Claimable : NotReached;
}

int vitalityOf(Session& session) {
    const Value day = session.kept("goals");
    int vitality = 0;
    for (const TodaytargetRow& goal : session.tables().TB_todaytarget) {
        if (seatOf(day, goal) == Claimed) vitality += goal.active_point;
    }
    return vitality;
}

GoalSeat statusOf(Session& session, const TodaytargetarRow& box) {
    if (session.kept("goals")["opened"][box.id].flag()) return Claimed;
    return vitalityOf(session) >= box.active_point ? Claimable : NotReached;
}

int claimableGoals(Session& session) {
    const Value day = session.kept("goals");
    int count = 0;
    for (const TodaytargetRow& goal : session.tables().TB_todaytarget) {
        if (seatOf(day, goal) == Claimable) ++count;
    }
    return count;
}

void tellClaimable(Session& session) {
    session.push(protocolno::GOAL_SEND_FINISH_NUM,
                 Value::table({{"num", claimableGoals(session)}}));
}

void showGoals(Session& session, const Request& request) {
    const game::Tables& tables = session.tables();
    const Value day = session.kept("goals");
    Value goals = Value::list({});
    for (const TodaytargetRow* goal : tables.TB_todaytarget.byId()) {
        goals.append(Value::table({{"goal_id", goal->id},
                                   {"finish", timesDone(day, *goal)},
                                   {"seat", seatOf(day, *goal)}}));
    }
    Value boxes = Value::table();
    for (const TodaytargetarRow& box : tables.TB_todaytargetar) {
        boxes.set(box.active_point, statusOf(session, box));
    }
    session.reply(request, msgno::SUCCESS,
                  Value::table({{"data", goals},
                                {"reward", boxes},
                                {"time", session.server().calendar().secondsLeftToday()},
                                {"vitality", vitalityOf(session)}}));
}

Value goalPayOf(const TodaytargetRow& goal) {
    switch (goal.reward_type) {
        case TodaytargetRow::Reward_typeIs::exp: return Value::table({{"exp", goal.reward}});
        case TodaytargetRow::Reward_typeIs::money: return Value::table({{"money", goal.reward}});
        case TodaytargetRow::Reward_typeIs::boundGold:
            return Value::table({{"lock_gold", goal.reward}});
        case TodaytargetRow::Reward_typeIs::stamina: return Value::table({{"energy", goal.reward}});
        default: return {};
    }
}

void tick(Session& session, const char* list, int id) {
    Value day = session.kept("goals");
    day.at(list).set(id, 1);
    session.keep("goals", day);
}

void claimGoal(Session& session, const Request& request) {
    for (const TodaytargetRow& goal : session.tables().TB_todaytarget) {
        if (goal.target_type != whole(request.payload["goal_type"])) continue;
        const GoalSeat seat = seatOf(session.kept("goals"), goal);
        if (seat == Claimed) return session.reply(request, msgno::REWARD_TAKEN);
        if (seat == NotReached) break;
        tick(session, "claimed", goal.id);
        session.reply(request, msgno::SUCCESS, Value::table({{"num", vitalityOf(session)}}));
        give(session, {}, goalPayOf(goal));
        return tellClaimable(session);
    }
    session.reply(request, msgno::GOAL_NOT_FINISHED);
}

void openGoalBox(Session& session, const Request& request) {
    for (const TodaytargetarRow& box : session.tables().TB_todaytargetar) {
        if (box.active_point != whole(request.payload["vit_id"])) continue;
        const GoalSeat status = statusOf(session, box);
        if (status == Claimed) return session.reply(request, msgno::REWARD_TAKEN);
        if (status == NotReached) break;
        tick(session, "opened", box.id);
        give(session, box.reward, {});
        return session.reply(request, msgno::SUCCESS);
    }
    session.reply(request, msgno::GOAL_NOT_VITALITY);
}

void renewGoals(Session& session) {
    session.keep("goals", {});
    tellClaimable(session);
}

}  // namespace

void noteGoal(Session& session, Goal goal) {
    const int before = claimableGoals(session);
    const int kind = static_cast<int>(goal);
    Value day = session.kept("goals");
    const std::int64_t times = day["done"][kind].whole() + 1;
    day.at("done").set(kind, times);
    session.keep("goals", day);
    if (claimableGoals(session) != before) tellClaimable(session);
}

void addGoals(Features& features) {
    features.atLogin(tellClaimable);
    features.atNewDay(renewGoals);
    features.inGame(protocolno::GOAL_GET_DATA, showGoals);
    features.inGame(protocolno::GOAL_GET_GOAL_REWARD, claimGoal);
    features.inGame(protocolno::GOAL_GET_VITALITY_REWARD, openGoalBox);
}

}  // namespace practice

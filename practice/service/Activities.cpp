#include "practice/service/Activities.h"

#include <algorithm>

#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/service/Recharge.h"
#include "src/rules/items/ActivityRewards.h"
#include "src/rules/items/Currency.h"

// A role keeps "activities": the day on which it came "first", on how many "days" it has come, the
// day on which its month "card" began, the rewards "taken", and what its client was "told".

namespace practice {

namespace {

/// The keys of TB_activity.
enum ActivityKey : int {
    Logins = 1,
    MonthCard = 2,
    FirstRecharge = 7,
    LevelGifts = 8,
    VipGifts = 10,
    DailyMeal = 11,
};
enum RewardState : int { Unearned, Claimable, Claimed };

constexpr int DaysOfLoginGifts = 14;
constexpr int DaysOfMonthCard = 30;
constexpr game::Time NoEnd = -1;

game::Time startOfActivities(Session& session) {
    return game::RelayDayNo2Sec(session.kept("activities")["first"].whole() - 1);
}

game::Time endOfActivity(Session& session, int activity) {
    if (activity != Logins) return NoEnd;
    return startOfActivities(session) + DaysOfLoginGifts * game::SecondsOfDay;
}

/// From 1; 0 for a role that never had one.
std::int64_t dayOfMonthCard(Session& session) {
    const std::int64_t began = session.kept("activities")["card"].whole();
    return began == 0 ? 0 : session.server().calendar().today() - began + 1;
}

/// How far the role has come in what the activity's `rewardConditions` count.
std::int64_t progressIn(Session& session, int activity) {
    const game::Time end = endOfActivity(session, activity);
    if (end != NoEnd && session.now() >= end) return 0;
    switch (activity) {
        case Logins: return session.kept("activities")["days"].whole();
        case MonthCard: return dayOfMonthCard(session);
        case FirstRecharge: return session.kept("basic")["recharge_gold"].whole();
        case LevelGifts: return session.level();
        case VipGifts: return session.kept("basic")["vip"].whole();
        case DailyMeal: return 1;
        default: return 0;
    }
}

Value rewardStates(Session& session, const game::ActivityRow& activity) {
    const std::int64_t progress = progressIn(session, activity.activityType);
    const Value taken = session.kept("activities")["taken"];
    Value states = Value::table();
    for (const int id : activity.activity_list) {
        const auto* reward = session.tables().TB_activityreward.find(id);
        const bool isEarned = reward && progress >= std::max(reward->rewardConditions, 1);
        states.set(id, taken[id].flag() ? Claimed : isEarned ? Claimable : Unearned);
    }
    return states;
}

/// Each activity has one instance, which is numbered like it.
Value activitiesOf(Session& session) {
    Value all = Value::table();
    for (const game::ActivityRow& activity : session.tables().TB_activity) {
        const int type = activity.activityType;
        const Value instance = Value::table({{"reward_status", rewardStates(session, activity)},
                                             {"start_time", startOfActivities(session)},
                                             {"end_time", endOfActivity(session, type)},
                                             {"instance_id", type}});
        all.set(type, Value::table({{"activity_main_type", activity.type}, {1, instance}}));
    }
    return all;
}

void tellActivities(Session& session) {
    session.push(protocolno::CONTACT_ACTIVE_REWARD_LIST, activitiesOf(session));
}

/// Looking every second spares levels, recharges and the calendar to know of activities.
void tellChangedActivities(Session& session) {
    Value kept = session.kept("activities");
    const Value all = activitiesOf(session);
    Value changed;
    for (const auto& [type, status] : all.entries()) {
        if (status != kept["told"][type]) changed.set(type, status);
    }
    if (changed.isNothing()) return;
    session.keep("activities", kept.set("told", all));
    session.push(protocolno::ACTIVE_REWARD_STATUS_CHANGE, changed);
}

void offerAgain(Session& session, int activity) {
    const game::ActivityRow* row = session.tables().TB_activity.find(activity);
    if (row == nullptr) return;
    Value kept = session.kept("activities");
    Value taken = kept["taken"];
    for (const int id : row->activity_list) taken.set(id, {});
    session.keep("activities", kept.set("taken", taken));
}

void beginDayOfActivities(Session& session) {
    Value kept = session.kept("activities");
    kept.set("first", kept["first"].whole(session.server().calendar().today()));
    session.keep("activities", kept.set("days", kept["days"].whole() + 1));
    offerAgain(session, DailyMeal);
}

void giveActivityReward(Session& session, const game::ActivityrewardRow& reward) {
    std::vector<game::ItemCount> items;
    Value amounts = Value::table();
    for (const auto& entry : game::rewardsOf(&reward, session.profession())) {
        if (const auto currency = game::currencyOfRewardKind(entry.kind)) {
            const char* const field = game::fieldOf(*currency);
            amounts.set(field, amounts[field].whole() + entry.count);
        } else {
            items.push_back({entry.item, entry.count});
        }
    }
    give(session, items, amounts);
}

/// None for a reward that no activity lists.
Value stateOfReward(Session& session, int rewardId) {
    for (const game::ActivityRow& activity : session.tables().TB_activity) {
        const Value state = rewardStates(session, activity)[rewardId];
        if (!state.isNothing()) return state;
    }
    return {};
}

/// A request that names an instance is a purchase.
void claimActivityReward(Session& session, const Request& request) {
    const int id = whole(request.payload["activity_id"]);
    const std::int64_t state = stateOfReward(session, id).whole(Unearned);
    if (state == Claimed) return session.reply(request, msgno::ACTIVE_REWARD_TAKEN);
    if (state == Unearned) return session.reply(request, msgno::ACTIVE_REWARD_UNEARNED);
    const auto& reward = *session.tables().TB_activityreward.find(id);
    const bool isBought = request.payload["instance_id"].whole() != 0;
    if (isBought && !pay(session, "gold", reward.gift_value.now)) {
        return session.reply(request, msgno::SCENE_NOT_GOLD);
    }
    Value kept = session.kept("activities");
    kept.at("taken").set(id, true);
    session.keep("activities", kept);
    session.reply(request, msgno::SUCCESS);
    giveActivityReward(session, reward);
    tellChangedActivities(session);
}

void tellRemainingTimes(Session& session, const Request& request) {
    Value times = Value::table();
    for (const game::ActivityRow& activity : session.tables().TB_activity) {
        const game::Time end = endOfActivity(session, activity.activityType);
        if (end == NoEnd) continue;
        const game::Time left = std::max<game::Time>(end - session.now(), 0);
        times.set(activity.activityType, Value::table({{"0", left}}));
    }
    session.reply(request, msgno::SUCCESS, times);
}

/// He has been here on the two days before, and has taken the gift of the first.
void fitOutActivities(Session& session) {
    constexpr int DaysBefore = 2;
    constexpr int FirstLoginGift = 1;
    session.keep("activities",
                 Value::table({{"first", session.server().calendar().today() - DaysBefore},
                               {"days", DaysBefore},
                               {"taken", Value::table({{FirstLoginGift, true}})}}));
}

}  // namespace

bool hasMonthCard(Session& session) {
    const std::int64_t day = dayOfMonthCard(session);
    return day >= 1 && day <= DaysOfMonthCard;
}

void beginMonthCard(Session& session) {
    session.keep("activities",
                 session.kept("activities").set("card", session.server().calendar().today()));
    offerAgain(session, MonthCard);
    for (const game::RechargeRow& package : session.tables().TB_recharge) {
        if (package.type != game::RechargeRow::TypeIs::monthCard) continue;
        return bookRecharge(session, package.amount);
    }
}

void addActivities(Features& features) {
    features.inGame(protocolno::ACTIVE_GET_REWARD, claimActivityReward);
    features.inGame(protocolno::ACTIVE_GET_REMAIN_TIME, tellRemainingTimes);
    features.atLogin(tellActivities);
    features.atNewDay(beginDayOfActivities);
    features.everySecond(tellChangedActivities);
    features.atOutfit(fitOutActivities);
}

}  // namespace practice

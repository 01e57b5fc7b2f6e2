/*
 * Works out which activity rewards a role has earned, tells its client and hands them out. The
 * state of a reward is not stored: rewardStates derives it each time from the role's progress, the
 * tables and the "taken" marks. Claims and letters both set such a mark, and offerAgain clears the
 * marks of an activity for another round. A check each second compares the result with "told" and
 * pushes the activities that differ.
 */
#include "practice/service/Activities.h"

#include <algorithm>

#include "practice/role/Purse.h"
#include "practice/role/Reward.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"
#include "practice/service/Recharge.h"
#include "practice/social/Mail.h"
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
// These numbers go to the client as they are, in "reward_status".
enum RewardState : int { Unearned, Claimable, Claimed };

constexpr int DaysOfLoginGifts = 14;
constexpr int DaysOfMonthCard = 30;
// Also sent to the client as "end_time"; tellRemainingTimes leaves such activities out.
constexpr game::Time NoEnd = -1;

game::Time startOfActivities(Role& role) {
    return game::RelayDayNo2Sec(role.kept("activities")["first"].whole() - 1);
}

game::Time endOfActivity(Role& role, int activity) {
    if (activity != Logins) return NoEnd;
    // The end no longer belongs to the activity: a day that begins exactly then is not counted.
    return startOfActivities(role) + DaysOfLoginGifts * game::SecondsOfDay;
}

/// From 1; 0 for a role that never had one.
std::int64_t dayOfMonthCard(Role& role) {
    const std::int64_t began = role.kept("activities")["card"].whole();
    // A card begun on day 100 is in its day 1 on day 100, in its day 30 on day 129 and in its day
    // 31 on day 130.
    return began == 0 ? 0 : role.server().calendar().today() - began + 1;
}

/// How far the role has come in what the activity's `rewardConditions` count.
std::int64_t progressIn(Role& role, int activity) {
    switch (activity) {
        case Logins: return role.kept("activities")["days"].whole();
        // Not capped at the card's last day, so what was earned stays claimable until it is
        // fetched or the next card sends it by mail.
        case MonthCard: return dayOfMonthCard(role);
        case FirstRecharge: return role.kept("basic")["recharge_gold"].whole();
        case LevelGifts: return role.level();
        case VipGifts: return role.kept("basic")["vip"].whole();
        // Earned as soon as it is offered, if its condition is no higher than 1; what limits it is
        // the mark, which each new day clears.
        case DailyMeal: return 1;
        default: return 0;
    }
}

Value rewardStates(Role& role, const game::ActivityRow& activity) {
    const std::int64_t progress = progressIn(role, activity.activityType);
    const Value taken = role.kept("activities")["taken"];
    Value states = Value::table();
    for (const int id : activity.activity_list) {
        const auto* reward = role.tables().TB_activityreward.find(id);
        // At least 1 is asked for, or a condition of 0 would be met by a role without any
        // progress, such as one that never had a month card. An id without a row stays unearned,
        // so whoever finds a reward claimable may use its row unchecked.
        const bool isEarned = reward && progress >= std::max(reward->rewardConditions, 1);
        // The mark goes first: a reward once taken stays claimed even if the progress falls back.
        states.set(id, taken[id].flag() ? Claimed : isEarned ? Claimable : Unearned);
    }
    return states;
}

/// Each activity has one instance, which is numbered like it.
Value activitiesOf(Role& role) {
    Value all = Value::table();
    for (const game::ActivityRow& activity : role.tables().TB_activity) {
        const int type = activity.activityType;
        const Value instance = Value::table({{"reward_status", rewardStates(role, activity)},
                                             {"start_time", startOfActivities(role)},
                                             {"end_time", endOfActivity(role, type)},
                                             {"instance_id", type}});
        all.set(type, Value::table({{"activity_main_type", activity.type}, {1, instance}}));
    }
    return all;
}

void tellActivities(Role& role) {
    // Leaves "told" alone, so tellChangedActivities goes on comparing with what it pushed last.
    role.push(protocolno::CONTACT_ACTIVE_REWARD_LIST, activitiesOf(role));
}

/// Looking every second spares levels, recharges and the calendar to know of activities.
void tellChangedActivities(Role& role) {
    Value kept = role.kept("activities");
    const Value all = activitiesOf(role);
    Value changed;
    for (const auto& [type, status] : all.entries()) {
        // Compared and sent activity by activity: one changed reward sends the whole status of its
        // activity, and an activity not told before counts as changed.
        if (status != kept["told"][type]) changed.set(type, status);
    }
    if (changed.isNothing()) return;
    role.keep("activities", kept.set("told", all));
    role.push(protocolno::ACTIVE_REWARD_STATUS_CHANGE, changed);
}

void offerAgain(Role& role, int activity) {
    const game::ActivityRow* row = role.tables().TB_activity.find(activity);
    if (row == nullptr) return;
    Value kept = role.kept("activities");
    Value taken = kept["taken"];
    // Nothing in place of the mark reads as not taken; whether the reward can be claimed again
    // then depends on the progress alone.
    for (const int id : row->activity_list) taken.set(id, {});
    role.keep("activities", kept.set("taken", taken));
}

/// Adds what is in it to the rest.
void unpack(Role& role, const game::ActivityrewardRow& reward, std::vector<game::ItemCount>& items,
            Value& amounts) {
    for (const auto& entry : game::rewardsOf(&reward, role.profession())) {
        if (const auto currency = game::currencyOfRewardKind(entry.kind)) {
            const char* const field = game::fieldOf(*currency);
            // Sums up, so that several rewards fit into one letter: 100 already there and an entry
            // of 50 make 150. Items are merely appended.
            amounts.set(field, amounts[field].whole() + entry.count);
        } else {
            items.push_back({entry.item, entry.count});
        }
    }
}

void giveActivityReward(Role& role, const game::ActivityrewardRow& reward) {
    std::vector<game::ItemCount> items;
    Value amounts = Value::table();
    unpack(role, reward, items, amounts);
    give(role, items, amounts);
}

/// Sends what he has earned in an activity that is over, and not fetched.
void sendRestOf(Role& role, int activity, int letter) {
    const game::ActivityRow* row = role.tables().TB_activity.find(activity);
    if (row == nullptr) return;
    std::vector<game::ItemCount> items;
    Value amounts = Value::table();
    Value kept = role.kept("activities");
    for (const auto& [id, state] : rewardStates(role, *row).entries()) {
        if (state.whole() != Claimable) continue;
        unpack(role, *role.tables().TB_activityreward.find(whole(id)), items, amounts);
        kept.at("taken").set(id, true);
    }
    // Without this a role with nothing left to fetch would get an empty letter.
    if (items.empty() && amounts.size() == 0) return;
    // The marks keep a reward from being sent twice, for the login gifts come through here on
    // every new day after their end.
    role.keep("activities", kept);
    sendMail(role, letter, items, amounts);
}

/// Days count for the login gifts while these last.
void beginDayOfActivities(Role& role) {
    constexpr int RestOfLoginGifts = 10;
    Value kept = role.kept("activities");
    // Set on the role's first day and kept from then on; today is only the fallback.
    kept.set("first", kept["first"].whole(role.server().calendar().today()));
    // Must be stored before the next line, since endOfActivity reads "first" from the role and not
    // from this table.
    role.keep("activities", kept);
    if (role.now() >= endOfActivity(role, Logins)) {
        sendRestOf(role, Logins, RestOfLoginGifts);
    } else {
        // Counts the days on which he came, not those that went by: whoever comes on days 1, 2 and
        // 5 has 3.
        role.keep("activities", kept.set("days", kept["days"].whole() + 1));
    }
    offerAgain(role, DailyMeal);
}

/// None for a reward that no activity lists.
Value stateOfReward(Role& role, int rewardId) {
    for (const game::ActivityRow& activity : role.tables().TB_activity) {
        const Value state = rewardStates(role, activity)[rewardId];
        if (!state.isNothing()) return state;
    }
    return {};
}

/// A request that names an instance is a purchase.
void claimActivityReward(Role& role, const Request& request) {
    const int id = whole(request.payload["activity_id"]);
    // An id that no activity lists counts as unearned and is refused below, so the row that is
    // looked up afterwards exists.
    const std::int64_t state = stateOfReward(role, id).whole(Unearned);
    if (state == Claimed) return request.reply(msgno::ACTIVE_REWARD_TAKEN);
    if (state == Unearned) return request.reply(msgno::ACTIVE_REWARD_UNEARNED);
    const auto& reward = *role.tables().TB_activityreward.find(id);
    const bool isBought = request.payload["instance_id"].whole() != 0;
    // Paid only after the state was checked, so a refused claim costs nothing, and before the mark
    // is set, so a failed payment leaves the reward claimable.
    if (isBought && !pay(role, "gold", reward.gift_value.now)) {
        return request.reply(msgno::SCENE_NOT_GOLD);
    }
    Value kept = role.kept("activities");
    kept.at("taken").set(id, true);
    // Marked before it is given, so that the states worked out from here on show it as claimed.
    role.keep("activities", kept);
    request.reply(msgno::SUCCESS);
    giveActivityReward(role, reward);
    // Tells the new state at once instead of at the next check.
    tellChangedActivities(role);
}

void tellRemainingTimes(Role& role, const Request& request) {
    Value times = Value::table();
    for (const game::ActivityRow& activity : role.tables().TB_activity) {
        const game::Time end = endOfActivity(role, activity.activityType);
        if (end == NoEnd) continue;
        // An activity that ended 600 seconds ago has 0 left, not -600.
        const game::Time left = std::max<game::Time>(end - role.now(), 0);
        times.set(activity.activityType, Value::table({{"0", left}}));
    }
    request.reply(msgno::SUCCESS, times);
}

/// He has been here on the two days before, and has taken the gift of the first.
void fitOutActivities(Role& role) {
    constexpr int DaysBefore = 2;
    constexpr int FirstLoginGift = 1;
    // Replaces the whole entry, so a month card and what was "told" are gone too. With 2 days
    // counted, login gifts with a condition of up to 2 are earned, and the first is already
    // claimed.
    role.keep("activities", Value::table({{"first", role.server().calendar().today() - DaysBefore},
                                          {"days", DaysBefore},
                                          {"taken", Value::table({{FirstLoginGift, true}})}}));
}

}  // namespace

bool hasMonthCard(Role& role) {
    const std::int64_t day = dayOfMonthCard(role);
    // Day 0 means that there was never a card.
    return day >= 1 && day <= DaysOfMonthCard;
}

void beginMonthCard(Role& role) {
    constexpr int RestOfMonthCard = 7;
    // Has to come before the new start is set: the progress is counted from the old one, and
    // afterwards it would be 1 again and the later rewards of the old card would no longer be
    // earned. For a first card the progress is 0 and no letter goes out.
    sendRestOf(role, MonthCard, RestOfMonthCard);
    role.keep("activities", role.kept("activities").set("card", role.server().calendar().today()));
    // Only after the letter, which needs the old marks to leave out what was fetched. Kept marks
    // would make the new card's rewards look claimed.
    offerAgain(role, MonthCard);
    for (const game::RechargeRow& package : role.tables().TB_recharge) {
        if (package.type != game::RechargeRow::TypeIs::monthCard) continue;
        // Leaves with the first package of that type, so that a card is booked once however many
        // such packages the table has.
        return bookRecharge(role, package.amount);
    }
}

void addActivities(Features& features) {
    features.inGame(protocolno::ACTIVE_GET_REWARD, claimActivityReward);
    features.inGame(protocolno::ACTIVE_GET_REMAIN_TIME, tellRemainingTimes);
    features.atLogin(tellActivities);
    features.atNewDay(beginDayOfActivities);
    // This also carries what a new day or a new card has changed, so those functions push nothing
    // themselves.
    features.everySecond(tellChangedActivities);
    features.atOutfit(fitOutActivities);
}

}  // namespace practice

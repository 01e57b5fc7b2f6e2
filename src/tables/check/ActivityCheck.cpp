/*
 * Checks that the tables for signing in, recharging, daily goals and activities make sense
 * together, beyond what a single field can tell. Each rule hands its condition, the row, the field
 * and both halves of a sentence to content.expect(). Several rules compare a row with the one
 * before, so they depend on the order that byId() gives.
 */
#include <map>
#include <utility>

#include "src/tables/check/Subjects.h"

namespace game {
namespace {

/// How many of each thing a box brings, one time with another.
std::map<int, double> contentsOf(const Tables& tables, int boxId) {
    std::map<int, double> contents;
    for (const GiftRow& gift : tables.TB_gift) {
        // Sums the average number for each item: 2 pieces at 50 percent count as 1, and a second
        // gift with the same item adds to that. A box without gifts gives an empty map.
        if (gift.gifts_id == boxId)
            contents[gift.item_id] += gift.num * gift.introduction.percent() / 100;
    }
    return contents;
}

/// Whoever comes more often finds no less in his box.
void checkFaithfulness(Content& content) {
    std::map<int, std::map<int, double>> before;
    for (const SignRow* row : content.tables.TB_sign.byId()) {
        std::map<int, double> now;
        for (const ItemCount& box : row->sign_award) {
            for (const auto& [item, number] : contentsOf(content.tables, box.id))
                now[item] += number * box.count;
        }
        // The first row of a sign_type finds an empty map here and passes.
        for (const auto& [item, number] : before[row->sign_type]) {
            const auto found = now.find(item);
            // An item that is gone altogether isn't counted as less, so a row may bring other
            // things. If the row before averaged 3 of an item, 2 is a mistake, while 3 or none is
            // not.
            if (found == now.end() || found->second >= number) continue;
            content.expect(false, *row, "sign_award",
                           "a box with no less than that of the row before",
                           "it brings less of " + std::to_string(item));
            break;
        }
        // Kept even after a mistake, so the next row is measured against this one and not against
        // the last good one.
        before[row->sign_type] = std::move(now);
    }
}

/// Whoever pays more gets no less for each yuan.
void checkRecharges(Content& content) {
    const RechargeRow* smaller = nullptr;
    for (const RechargeRow* row : content.tables.TB_recharge.byId()) {
        if (row->type != RechargeRow::TypeIs::gold) continue;
        const auto worth = [](const RechargeRow& one, const RechargeRow& other) {
            // Multiplying crosswise compares amount / price without dividing or rounding. 300 for
            // 25 after 60 for 6 passes, as 300 * 6 = 1800 is at least 60 * 25 = 1500.
            return std::int64_t{one.amount} * other.price;
        };
        content.expect(smaller == nullptr || worth(*row, *smaller) >= worth(*smaller, *row), *row,
                       "amount", "as many ingots for a yuan as the row before has, or more",
                       "there are fewer");
        smaller = row;
    }
}

}  // namespace

void checkActivities(Content& content) {
    checkFaithfulness(content);
    checkRecharges(content);
    std::map<int, int> lastDays;
    for (const SignRow* row : content.tables.TB_sign.byId()) {
        // Puts in the new day and hands back the old one, which is 0 for the first row of a
        // sign_type. Days 1, 3, 3 fail at the third row; gaps are allowed.
        const int last = std::exchange(lastDays[row->sign_type], row->day_num);
        content.expect(row->day_num > last, *row, "day_num",
                       "a day after the " + std::to_string(last) + ". of the row before",
                       "it is " + std::to_string(row->day_num));
    }
    int points = 0;
    // The sum has to be complete before the boxes are looked at, for a box that needs more could
    // not be reached in a day.
    for (const TodaytargetRow& goal : content.tables.TB_todaytarget) points += goal.active_point;
    for (const TodaytargetarRow& box : content.tables.TB_todaytargetar) {
        content.expect(box.active_point <= points, box, "active_point",
                       "at most " + std::to_string(points) + ", which all goals of a day bring",
                       "it is " + std::to_string(box.active_point));
    }
    constexpr int LevelGifts = 8;
    const Tables& tables = content.tables;
    for (const ActivityRow& activity : tables.TB_activity) {
        const int panel = activity.uiType;
        const std::string shown = "panel " + std::to_string(panel) + " shows one";
        // Panels 2 and 4 do without this picture, and panel 1 without the one below.
        content.expect(panel == 2 || panel == 4 || !activity.title_icon.empty(), activity,
                       "title_icon", "a picture, since " + shown, "there is none");
        content.expect(panel == 1 || !activity.activity_icon.empty(), activity, "activity_icon",
                       "a picture, since " + shown, "there is none");
        content.expect(!activity.activity_list.empty(), activity, "activity_list", "a reward",
                       "there is none");
        if (activity.activityType != LevelGifts) continue;
        for (const int id : activity.activity_list) {
            const ActivityrewardRow* gift = tables.TB_activityreward.find(id);
            if (gift == nullptr) continue;
            // An old price of 100 with 80 or 100 now passes; 120 or 0 now does not.
            const auto [old, now] = gift->gift_value;
            content.expect(now > 0 && now <= old, *gift, "gift_value",
                           "an old price and one that is no higher",
                           "they are " + std::to_string(old) + " and " + std::to_string(now));
        }
    }
}

}  // namespace game

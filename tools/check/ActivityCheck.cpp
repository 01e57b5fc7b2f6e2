/*
 * Compares rows of the recharge, sign, daily goal and activity tables with each other and notes in
 * the Content what does not fit. The recharges come first; the steps after them share nothing but
 * that Content, so a mistake in one leaves the others to be checked as well.
 */
#include <set>
#include <utility>

#include "tools/check/Subjects.h"

namespace game {
namespace {

/// Whoever pays more gets about as much for each yuan, or more.
void checkRecharges(Content& content) {
    const RechargeRow* smaller = nullptr;
    for (const RechargeRow* row : content.tables.TB_recharge.byId()) {
        if (row->type != RechargeRow::TypeIs::gold) continue;
        const auto worth = [](const RechargeRow& one, const RechargeRow& other) {
            return std::int64_t{one.amount} * other.price;
        };
        // Products across instead of quotients, so nothing is rounded. If 60 ingots cost 6 yuan in
        // the row before, 60 yuan must bring at least 300: 2 * 300 * 6 = 3600 just reaches 60 *
        // 60.
        content.expect(smaller == nullptr || 2 * worth(*row, *smaller) >= worth(*smaller, *row),
                       *row, "amount",
                       "at least half as many ingots for a yuan as the row before has",
                       "there are fewer");
        smaller = row;
    }
}

}  // namespace

void checkActivities(Content& content) {
    checkRecharges(content);
    std::set<std::pair<int, int>> days;
    for (const SignRow& row : content.tables.TB_sign) {
        // A pair that is already in the set is not inserted again, so the later of two equal rows
        // is the one complained of.
        content.expect(days.emplace(row.sign_type, row.day_num).second, row, "day_num",
                       "a day without a box of this sign_type",
                       "there is one for " + std::to_string(row.day_num));
    }
    // Summed over the whole table first, since each box is measured against the total.
    int points = 0;
    for (const TodaytargetRow& goal : content.tables.TB_todaytarget) points += goal.active_point;
    for (const TodaytargetarRow& box : content.tables.TB_todaytargetar) {
        content.expect(box.active_point <= points, box, "active_point",
                       "at most " + std::to_string(points) + ", which all goals of a day bring",
                       "it is " + std::to_string(box.active_point));
    }
    for (const ActivityRow& activity : content.tables.TB_activity) {
        const int panel = activity.uiType;
        const std::string shown = "panel " + std::to_string(panel) + " shows one";
        // Panels 2 and 4 do without this picture and panel 1 without the next, so panel 3, for
        // one, needs both.
        content.expect(panel == 2 || panel == 4 || !activity.title_icon.empty(), activity,
                       "title_icon", "a picture, since " + shown, "there is none");
        content.expect(panel == 1 || !activity.activity_icon.empty(), activity, "activity_icon",
                       "a picture, since " + shown, "there is none");
        content.expect(!activity.activity_list.empty(), activity, "activity_list", "a reward",
                       "there is none");
    }
}

}  // namespace game

/*
 * Keeps a month's sign-in days and the boxes taken, and derives from them which box is earned,
 * which missed day to make up next and what that costs. The counts are worked out anew from the
 * day map at each call, so marking a day takes effect at once.
 */
#include "src/rules/signIn/SignSheet.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "src/base/NumberHelpers.h"
#include "src/tables/Tables.h"

namespace game {

SignSheet SignSheet::of(const engine::Value& record) {
    SignSheet sheet;
    for (int day = 1; day <= LongestMonth; ++day) {
        // The range 0 to 2 makes the cast hit an enumerator; anything else counts as unsigned.
        sheet.mark(day, static_cast<Day>(wholeIn(record["sign"][day], 0, 2).value_or(0)));
    }
    sheet.rewardData = record["reward"];
    return sheet;
}

SignSheet::Day SignSheet::stateOf(int day) const {
    const auto found = signData.find(day);
    return found == signData.end() ? Day::Unsigned : found->second;
}

int SignSheet::daysThatAre(Day state) const {
    // Counts only days entered in the map, whereas stateOf also reports absent days as Unsigned.
    return static_cast<int>(std::ranges::count(signData | std::views::values, state));
}

int SignSheet::getDayNumBySignType(int signType) const {
    if (signType == SignRow::Sign_typeIs::accumulated) {
        return daysThatAre(Day::Signed) + daysThatAre(Day::MadeUp);
    }
    int latest = LongestMonth;
    while (latest > 0 && stateOf(latest) != Day::Signed) --latest;
    // With day 4 made up and days 5 and 6 signed, latest is 6 and the run is 2. With no day
    // signed, latest is 0, which of() never fills, so the run is 0.
    int run = 0;
    while (stateOf(latest - run) == Day::Signed) ++run;
    return run;
}

std::optional<int> SignSheet::getSupplySignDayId(int today, const Tables& tables) const {
    constexpr int Accumulated = SignRow::Sign_typeIs::accumulated;
    // Today's own sign-in costs nothing, so it counts first.
    const int days = getDayNumBySignType(Accumulated) + (stateOf(today) == Day::Unsigned ? 1 : 0);
    const bool isAnyBoxAhead =
        std::ranges::any_of(tables.TB_sign.inOrder(), [days](const SignRow* box) {
            return box->sign_type == Accumulated && box->day_num > days;
        });
    for (int day = 1; isAnyBoxAhead && day < today; ++day) {
        if (stateOf(day) == Day::Unsigned) return day;
    }
    return std::nullopt;
}

int SignSheet::getSupplySignCost() const {
    constexpr std::array Prices = {5, 10, 20, 30, 40, 50};
    // The first made-up day costs 5, the second 10; from the sixth on the index stays at the last
    // price, 50.
    return Prices[std::min<std::size_t>(daysThatAre(Day::MadeUp), Prices.size() - 1)];
}

bool SignSheet::mayTake(const SignRow& box) const {
    return !getIsHasReward(box.id) && getDayNumBySignType(box.sign_type) >= box.day_num;
}

}  // namespace game

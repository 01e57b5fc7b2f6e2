#pragma once

#include <map>
#include <optional>

#include "engine/data/Value.h"

namespace game {

class Tables;
struct SignRow;

/// The days of one month on which a role has signed in, and the gift boxes that it has taken for
/// them. The screen and the server count alike, so no box is offered that would be refused.
class SignSheet {
public:
    enum class Day { Unsigned = 0, Signed = 1, MadeUp = 2 };
    static constexpr int LongestMonth = 31;

    /// From {sign: {day: state}, reward: {box: 1}}; what is missing is empty.
    static SignSheet of(const engine::Value& record);

    Day stateOf(int day) const;
    int daysThatAre(Day state) const;
    void mark(int day, Day state) { signData[day] = state; }

    /// What the boxes of that `sign_type` go by. Continuous: the run that ends at the latest day
    /// signed, which a day made up breaks. Accumulated: all days, signed or made up.
    int getDayNumBySignType(int signType) const;
    /// The first day before `today` that was missed; none once all accumulated boxes are earned,
    /// for which alone it would count, or will be by signing in today.
    std::optional<int> getSupplySignDayId(int today, const Tables& tables) const;
    /// In ingots, for the next day that is made up.
    int getSupplySignCost() const;

    bool getIsHasReward(int boxId) const { return rewardData[boxId].whole() == 1; }
    /// Earned by now, and not taken yet.
    bool mayTake(const SignRow& box) const;
    void takeReward(int boxId) { rewardData.set(boxId, 1); }

private:
    std::map<int, Day> signData;
    engine::Value rewardData;
};

}  // namespace game

/*
 * Reckons the stars of a dungeon that is won, shows the result to the client and pays the role.
 * What is shown and what is paid are summed apart, because the loot belongs on the screen but is
 * in the role's bag already.
 */
#include "practice/fight/Passage.h"

#include <algorithm>

namespace practice {

namespace {

/// Where the result screen draws the line too.
constexpr int BriskSeconds = 180;

}  // namespace

// Two deaths in 181 seconds leave 1 star, while exactly 180 seconds cost none. The least is 1, so
// 0 is free to mean "never passed".
int Passage::stars() const {
    return MostStars - (deaths > 0 ? 1 : 0) - (seconds > BriskSeconds ? 1 : 0);
}

int settle(Role& role, const Passage& passage, const Pay& pay, int starsBefore) {
    Prize first;
    Prize flawless;
    // A first passage with all stars earns both extras.
    if (starsBefore == 0) first.items = pay.firstTime;
    if (starsBefore < MostStars && passage.stars() == MostStars) flawless.items = pay.firstFlawless;
    Prize shown = pay.always;
    shown += passage.loot;
    role.push(protocolno::COMMON_ECTYPE_RESULT,
              Value::table({{"map_id", passage.map},
                            {"time", passage.seconds},
                            {"dieCount", passage.deaths},
                            {"money", shown.money},
                            {"expGain", shown.exp},
                            {"SP", shown.SP},
                            {"rewardsTable", listOf(shown.items)},
                            {"soulTable", listOf(shown.souls)},
                            {"reward_first", listOf(first.items)},
                            {"chapter_reward", listOf(flawless.items)}}));
    // Starts again from `pay.always`, not from `shown`: with 100 money paid and 40 looted the
    // screen says 140 and award() gets 100.
    Prize paid = pay.always;
    paid += first;
    paid += flawless;
    award(role, paid);
    return std::max(starsBefore, passage.stars());
}

}  // namespace practice

/*
 * Counts the tries that a role has used today and works out how many are left. The role keeps the
 * used ones under "tries", not the remaining ones, so a change of VIP level takes effect at once.
 * useTry() and returnTry() both go through countTries(), and a new day empties the record for all
 * kinds.
 */
#include "practice/fight/Tries.h"

#include <algorithm>

#include "practice/quests/Goals.h"
#include "practice/server/Features.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int EliteCopiesADay = 5;
constexpr int TeamCopiesADay = 3;
constexpr int DuelsADay = 10;

int triesADay(Role& role, Tries kind) {
    const auto* vip = role.vip();
    if (kind == Tries::Elite) return EliteCopiesADay + (vip != nullptr ? vip->elite : 0);
    if (kind == Tries::Arena) return DuelsADay + (vip != nullptr ? vip->arena : 0);
    return TeamCopiesADay;
}

Goal goalOf(Tries kind) {
    if (kind == Tries::Elite) return Goal::EliteEntered;
    return kind == Tries::Team ? Goal::TeamEntered : Goal::ArenaFought;
}

void tellTries(Role& role) {
    role.push(protocolno::CHANGE_SCENE_EXTRA_DATA,
              Value::table({{"cream_left_times", triesLeft(role, Tries::Elite)},
                            {"team_left_times", triesLeft(role, Tries::Team)}}));
}

void countTries(Role& role, Tries kind, int more) {
    Value used = role.kept("tries");
    // The enum's number is the key in the kept record, so renumbering Tries would mix up counts
    // already kept.
    const int key = static_cast<int>(kind);
    // Stops at 0: a try used yesterday and returned after renewTries() must not yield one more
    // than the day allows.
    role.keep("tries", used.set(key, std::max(whole(used[key]) + more, 0)));
    tellTries(role);
}

void renewTries(Role& role) {
    role.keep("tries", {});
    tellTries(role);
}

}  // namespace

int triesLeft(Role& role, Tries kind) {
    const int used = whole(role.kept("tries")[static_cast<int>(kind)]);
    // The used count can exceed the allowance, say 7 of 5 after VIP favours have ended; that is 0
    // left, not -2.
    return std::max(triesADay(role, kind) - used, 0);
}

// Does not ask whether a try is left; that is for the caller to find out with triesLeft().
void useTry(Role& role, Tries kind) {
    countTries(role, kind, 1);
    noteGoal(role, goalOf(kind));
}

// The goal noted by useTry() stays noted.
void returnTry(Role& role, Tries kind) {
    countTries(role, kind, -1);
}

void addTries(Features& features) {
    features.atLogin(tellTries);
    features.atNewDay(renewTries);
}

}  // namespace practice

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

int triesADay(Session& session, Tries kind) {
    const auto* vip = session.vip();
    if (kind == Tries::Elite) return EliteCopiesADay + (vip != nullptr ? vip->elite : 0);
    if (kind == Tries::Arena) return DuelsADay + (vip != nullptr ? vip->arena : 0);
    return TeamCopiesADay;
}

Goal goalOf(Tries kind) {
    if (kind == Tries::Elite) return Goal::EliteEntered;
    return kind == Tries::Team ? Goal::TeamEntered : Goal::ArenaFought;
}

void tellTries(Session& session) {
    session.push(protocolno::CHANGE_SCENE_EXTRA_DATA,
                 Value::table({{"cream_left_times", triesLeft(session, Tries::Elite)},
                               {"team_left_times", triesLeft(session, Tries::Team)}}));
}

void renewTries(Session& session) {
    session.keep("tries", {});
    tellTries(session);
}

}  // namespace

int triesLeft(Session& session, Tries kind) {
    const int used = whole(session.kept("tries")[static_cast<int>(kind)]);
    return std::max(triesADay(session, kind) - used, 0);
}

void useTry(Session& session, Tries kind) {
    Value used = session.kept("tries");
    const int key = static_cast<int>(kind);
    session.keep("tries", used.set(key, used[key].whole() + 1));
    tellTries(session);
    noteGoal(session, goalOf(kind));
}

void addTries(Features& features) {
    features.atLogin(tellTries);
    features.atNewDay(renewTries);
}

}  // namespace practice

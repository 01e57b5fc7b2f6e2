#include "practice/teams/TeamFight.h"

#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int TeamSeconds = 900;
/// Of the dungeon's level, what residents are fitted out for: one of them, or each of two. Without
/// players they need about two minutes.
constexpr int ResidentsPercent[] = {80, 55};

}  // namespace

TeamFight::TeamFight(Server& server, const game::TeamdataRow& copy)
    : Fight(server, {.maps = copy.levelID,
                     .level = copy.fubenlv,
                     .energy = copy.energy,
                     .tries = Tries::Team,
                     .seconds = TeamSeconds}),
      mCopy(copy) {}

void TeamFight::begin(const std::vector<Role*>& players,
                      const std::vector<std::int64_t>& residents) {
    for (const std::int64_t id : residents) {
        const int level = mCopy.fubenlv * ResidentsPercent[residents.size() - 1] / 100;
        addMate(id, server().shared<Residents>().recordAt(id, level));
    }
    // Each client is to load the skills of all.
    for (const Role* player : players) expect(player->id);
    for (Role* const player : players) admit(*player);
}

void TeamFight::onWon(Role& role) {
    Value best = role.kept("teamCopies");
    best.set(mCopy.id, settle(role, passageOf(role), payOf(mCopy), whole(best[mCopy.id])));
    role.keep("teamCopies", best);
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::clear, .subject = mCopy.gamecopyID});
}

}  // namespace practice

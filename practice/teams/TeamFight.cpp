#include "practice/teams/TeamFight.h"

#include <cmath>

#include "practice/quests/Quests.h"
#include "practice/residents/Residents.h"
#include "practice/scenes/Footing.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

constexpr int TeamSeconds = 900;
/// What a resident adds to a player's blow, and how much later.
constexpr double ResidentsShare = 0.5;
constexpr double ResidentsDelay = 0.4;

/// Where the first and the second resident keep, seen from a player.
engine::Point escortOffset(std::size_t index) {
    return index == 0 ? engine::Point{-80, 40} : engine::Point{-120, -40};
}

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
    mResidents = residents;
    addCompany(residents);
    // Each client is to load the skills of all.
    for (const Role* player : players) expect(player->id);
    for (Role* const player : players) admit(*player);
}

void TeamFight::onStruck(std::int64_t striker, const Target& monster, double amount) {
    if (Residents::has(striker) || amount <= 0 || !monster.isFoe()) return;
    for (const std::int64_t resident : mResidents) {
        later(ResidentsDelay, [this, resident, id = monster.id, amount] {
            if (Target* const target = field().findAlive(id)) {
                strike(resident, *target, std::ceil(amount * ResidentsShare));
            }
        });
    }
}

void TeamFight::onMoved(Role& role) {
    if (mResidents.empty() || visitors().front() != &role) return;
    Value moves = Value::list({});
    for (std::size_t index = 0; index < mResidents.size(); ++index) {
        const engine::Point to =
            withinMap(tables(), map(), role.where.position + escortOffset(index));
        moves.append(Value::list({mResidents[index], to.x, to.y}));
    }
    tell(protocolno::COMMON_SYNC_DATA, Value::table({{"move_player", moves}}));
}

void TeamFight::onWon(Role& role) {
    Value best = role.kept("teamCopies");
    best.set(mCopy.id, settle(role, passageOf(role), payOf(mCopy), whole(best[mCopy.id])));
    role.keep("teamCopies", best);
    noteDeed(role, {.kind = game::QuestTarget::OrderTypeIs::clear, .subject = mCopy.gamecopyID});
}

}  // namespace practice

/*
 * Plays the turns of the residents in a fight, driven by the timers of the fight itself. Each turn
 * either strikes the foe a mate stands beside or leads him to another one, and gives the seconds
 * until his next turn. Foes are remembered by id, not by pointer, and looked up again each turn,
 * so one that has died in the meantime simply sends him looking for the next.
 */
#include "practice/fight/Company.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "practice/fight/Fight.h"
#include "practice/scenes/Footing.h"
#include "practice/server/Server.h"

namespace practice {

namespace {

using engine::Point;

/// Seen from the entrance. Players come in between.
constexpr Point Sides[] = {{-130, 45}, {-240, -40}, {190, 50}, {300, -45}};
/// How far from a foe they stand.
constexpr Point Reach = {90, 25};
constexpr double WalkSpeed = 400;
/// How long one without a foe waits before he looks around again.
constexpr double IdleSeconds = 0.5;

}  // namespace

void Company::add(std::int64_t id, const Value& record, bool isSeen) {
    // The size is that from before the newcomer, so the fifth mate gets 4 % 4 = 0 and shares the
    // first side again.
    mMates.push_back({id, record, isSeen, Sides[mMates.size() % std::size(Sides)]});
    gather();
}

Value Company::recordOf(std::int64_t id) const {
    const auto found = std::ranges::find(mMates, id, &Mate::id);
    return found != mMates.end() ? found->record : Value();
}

std::vector<std::int64_t> Company::seen() const {
    std::vector<std::int64_t> ids;
    for (const Mate& mate : mMates) {
        if (mate.isSeen) ids.push_back(mate.id);
    }
    return ids;
}

void Company::gather() {
    for (Mate& mate : mMates) {
        mate.place = footingOn(mFight.tables(), mFight.map(), Fight::Entrance + mate.side);
        // Ids in a field start at 1, so 0 finds nobody and the next turn looks for a foe on the
        // new map.
        mate.foe = 0;
    }
}

/// A client puts newcomers on one line, so they are led away from it at once.
void Company::showTo(Role& role) const {
    Value arrivals = Value::list({});
    Value moves = Value::list({});
    for (const Mate& mate : mMates) {
        if (!mate.isSeen) continue;
        arrivals.append(mFight.sceneRecordOf(mate.id, mate.place));
        moves.append(mate.move());
    }
    if (arrivals.size() == 0) return;
    role.push(protocolno::COMMON_SYNC_DATA,
              Value::table({{"add_player", arrivals}, {"move_player", moves}}));
}

void Company::begin() {
    for (Mate& mate : mMates) takeTurns(mate);
}

void Company::takeTurns(Mate& mate) {
    // The timer holds a reference into `mMates`. Adding a mate after `begin` could move the
    // vector's elements and leave that reference dangling.
    mFight.later(takeTurn(mate), [this, &mate] {
        if (!mFight.isAtPeace()) takeTurns(mate);
    });
}

double Company::takeTurn(Mate& mate) {
    Target* const foe = mFight.field().findAlive(mate.foe);
    if (foe != nullptr && foe->isFoe()) {
        const double hurt = mFight.blowOf(mate.id, *foe);
        if (hurt > 0) mFight.strike(mate.id, *foe, hurt);
        // If the draw gives 0.2, the next blow comes after 0.7 * 0.7 = 0.49 seconds.
        return BlowSeconds * (0.5 + mFight.server().chance().real());
    }
    std::vector<Target*> foes = mFight.field().alive();
    std::erase_if(foes, [](const Target* one) { return !one->isFoe(); });
    if (foes.empty()) return IdleSeconds;
    // A boss comes last, for others may mend him.
    const auto order = [&](const Target* one) {
        // Pairs compare the boss flag first, and false is less than true: a common foe 500 away is
        // chosen before a boss 50 away. Distance decides only among equals.
        return std::pair(one->isBoss(), std::abs(placeOf(*one).x - mate.place.x));
    };
    return goTo(mate, **std::ranges::min_element(foes, {}, order));
}

double Company::goTo(Mate& mate, const Target& foe) {
    mate.foe = foe.id;
    // Only the signs of his side count here: {-240, -40} gives {-90, -25}, so he keeps to the same
    // side of each foe.
    const Point beside = {std::copysign(Reach.x, mate.side.x), std::copysign(Reach.y, mate.side.y)};
    const Point from =
        std::exchange(mate.place, footingOn(mFight.tables(), mFight.map(), placeOf(foe) + beside));
    if (mate.isSeen) {
        mFight.tell(protocolno::COMMON_SYNC_DATA,
                    Value::table({{"move_player", Value::list({mate.move()})}}));
    }
    // Only the way along x takes time: 800 takes 2 seconds. The blow falls on the next turn, once
    // he has arrived.
    return std::abs(mate.place.x - from.x) / WalkSpeed;
}

Point Company::placeOf(const Target& foe) const {
    return middleOf(mFight.tables(), mFight.map(), foe.tile);
}

}  // namespace practice

/*
 * Runs a room from its first seat until its team sets out. Joining, leaving and getting ready
 * normally tell the players and call stir, which after a pause lets the residents take one step;
 * that step is often a change itself and so leads to the next. start checks everybody, empties the
 * seats and hands the team to a TeamFight. A room without anybody seated counts as closed, and
 * Hall drops it from its list.
 */
#include "practice/teams/Room.h"

#include <algorithm>

#include "practice/residents/Residents.h"
#include "practice/server/Server.h"
#include "practice/teams/Hall.h"
#include "practice/teams/TeamFight.h"

namespace practice {

namespace {

constexpr double ResidentsPause = 3;

}  // namespace

Room::Room(Server& server, int number, const game::TeamdataRow& copy, int level,
           std::int64_t captain)
    : mServer(server),
      mNumber(number),
      mCopy(copy),
      mLevel(level),
      mIsResidents(Residents::has(captain)),
      mCaptain(captain) {
    // All members are set by now and the seats are empty, so freeSeat gives 1.
    seat(captain);
}

// Id 0 finds the first empty seat, which freeSeat makes use of.
int Room::seatOf(std::int64_t id) const {
    const auto found = std::ranges::find(mSeats, id, &Seat::id);
    return found == mSeats.end() ? 0 : static_cast<int>(found - mSeats.begin()) + 1;
}

int Room::size() const {
    return Seats - static_cast<int>(std::ranges::count(mSeats, 0, &Seat::id));
}

int Room::freeSeat() const {
    if (!isFull() || mIsResidents) return seatOf(0);
    // In a full room opened by a player, the first resident makes way: with player, resident,
    // player the answer is 2. With three players it is 0.
    const auto resident = std::ranges::find_if(mSeats, Residents::has, &Seat::id);
    return resident == mSeats.end() ? 0 : seatOf(resident->id);
}

std::vector<Role*> Room::players() const {
    std::vector<Role*> found;
    for (const Seat& seat : mSeats) {
        Role* const role = seat.id == 0 ? nullptr : mServer.playing(seat.id);
        if (role != nullptr) found.push_back(role);
    }
    return found;
}

// A player with two residents fills three seats but is shown as 2 people, because freeSeat still
// offers one.
Value Room::summary() const {
    // A friend would not try a room that looks full.
    const int people = std::min(size(), freeSeat() == 0 ? Seats : Seats - 1);
    return Value::table(
        {{"room_id", mNumber}, {"fb_id", mCopy.id}, {"lv", mLevel}, {"n_people", people}});
}

Value Room::recordFor(std::int64_t id) const {
    Value members = Value::list({});
    for (const Seat& seat : mSeats) {
        if (seat.id == 0) continue;
        const Value card = cardOf(mServer, seat.id);
        members.append(Value::table({{"key", seatOf(seat.id)},
                                     {"common", seat.id == mCaptain ? 1 : 0},
                                     {"ready", seat.isReady || seat.id == mCaptain ? 1 : 0},
                                     {"name", card["player_name"]},
                                     {"fight", card["fight"]},
                                     {"lv", card["player_lv"]},
                                     {"profession", card["profession"]},
                                     {"energy", recordOf(mServer, seat.id)["basic"]["energy"]}}));
    }
    return Value::table({{"room_id", mNumber},
                         {"fb_id", mCopy.id},
                         {"p_seat", seatOf(id)},
                         {"seat_info", Value::list({1, 1, 1})},
                         {"player_info", members}});
}

void Room::tellChange(std::int64_t except) const {
    for (Role* const player : players()) {
        // The record differs from player to player, as it holds the receiver's own seat, so it is
        // built anew for each.
        if (player->id != except) player->push(protocolno::TEAM_CHANGE, recordFor(player->id));
    }
}

int Room::refusalOf(Role& role) const {
    if (freeSeat() == 0) return msgno::TEAM_ROOM_FULL;
    if (role.level() < mLevel) return msgno::SCENE_NOT_LEV;
    return TeamFight(mServer, mCopy).refusalOf(role);
}

void Room::seat(std::int64_t id) {
    // Needs a free seat, since 0 would give the index -1; callers ask refusalOf or know of an
    // empty one. A resident who makes way is simply overwritten. The newcomer is not told, as his
    // handler replies with the record.
    mSeats[freeSeat() - 1] = {.id = id};
    tellChange(id);
    stir();
}

void Room::unseat(std::int64_t id) {
    // The id must be seated here, for the same reason of the index.
    mSeats[seatOf(id) - 1] = {};
    const std::vector<Role*> left = players();
    // When the last player leaves a room that a player opened, its residents go too and it closes.
    // A room opened by a resident stays.
    if (left.empty() && !mIsResidents) {
        mSeats = {};
        return;
    }
    // The captaincy passes to the player in the lowest seat. This needs a player left, so a
    // resident captain must not be unseated.
    if (id == mCaptain) mCaptain = left.front()->id;
    tellChange();
    stir();
}

void Room::setReady(std::int64_t id, bool isReady) {
    mSeats[seatOf(id) - 1].isReady = isReady;
    const Value news = Value::table({{"key", seatOf(id)}, {"state", isReady ? 1 : 0}});
    for (Role* const player : players()) {
        if (player->id == id) continue;
        player->push(protocolno::TEAM_CHANGE_READY, Value::table({{"ready", Value::list({news})}}));
    }
    stir();
}

void Room::sendAway(std::int64_t id, int seat) {
    // A seat number outside 1 to 3 is treated like an empty seat, so the request does nothing.
    const std::int64_t other = seat >= 1 && seat <= Seats ? mSeats[seat - 1].id : 0;
    if (id != mCaptain || other == 0 || other == id) return;
    if (Role* const role = mServer.playing(other)) role->push(protocolno::TEAM_LEVE_ROOM);
    mSentAway.insert(other);
    unseat(other);
}

int Room::start(std::int64_t id) {
    if (id != mCaptain) return msgno::TEAM_NOT_CAPTAIN;
    std::vector<std::int64_t> residents;
    for (const Seat& seat : mSeats) {
        if (seat.id != 0 && seat.id != mCaptain && !seat.isReady) return msgno::TEAM_NOT_READY;
        if (Residents::has(seat.id)) residents.push_back(seat.id);
    }
    const auto fight = std::make_shared<TeamFight>(mServer, mCopy);
    const std::vector<Role*> team = players();
    // Everybody is asked before anything changes, so a refusal leaves the room as it was.
    for (Role* const player : team) {
        if (const int refusal = fight->refusalOf(*player); refusal != msgno::SUCCESS)
            return refusal;
    }
    // Finds its players by their seats, so it has to run before they are emptied. team keeps the
    // players for begin.
    closeEmptySeats();
    mSeats = {};
    fight->begin(team, residents);
    return msgno::SUCCESS;
}

void Room::closeEmptySeats() const {
    if (isFull()) return;
    Value areOpen = Value::list({});
    for (const Seat& seat : mSeats) areOpen.append(seat.id != 0 ? 1 : 0);
    for (Role* const player : players()) {
        player->push(protocolno::TEAM_CHANGE_OPEN_CLOSE, Value::table({{"seat_info", areOpen}}));
    }
}

void Room::stir() {
    // Later changes cancel earlier plans: if change 5 follows change 4 within the pause, the call
    // that holds 4 finds 5 and does nothing. Hall may erase the room meanwhile, hence whileAlive.
    mServer.later(ResidentsPause, engine::whileAlive(this, [this, changes = ++mChanges] {
                      if (changes == mChanges && !isClosed()) letResidentsAct();
                  }));
}

/// They leave the last seat free, for a friend.
void Room::letResidentsAct() {
    for (const Seat& seat : mSeats) {
        if (Residents::has(seat.id) && seat.id != mCaptain && !seat.isReady) {
            // One resident at a time: setReady stirs the room again, so the next follows after
            // another pause.
            setReady(seat.id, true);
            return;
        }
    }
    if (players().empty()) return;
    if (Residents::has(mCaptain)) {
        // The result can be ignored: if a player is not ready, nothing happens, and his getting
        // ready stirs the room again.
        start(mCaptain);
    } else if (size() == 1) {
        auto mates = mServer.shared<Hall>().idlers(mLevel);
        // Of the highest levels there are few.
        if (mates.empty()) mates = mServer.shared<Residents>().draw(Residents::Count, mLevel);
        if (!mates.empty()) seat(firstUnlike(mServer, mCaptain, mates));
    }
}

}  // namespace practice

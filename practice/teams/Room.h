#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "practice/role/Role.h"
#include "src/tables/Tables.h"

namespace practice {

/// Three seats in which a team gathers for one dungeon. Players in it hear of every change. It
/// brings its residents to life: one joins a player who sits alone and makes way for the last of his
/// friends, they get ready after a moment, and as captain they start when all are ready.
class Room : public engine::Owner {
public:
    static constexpr int Seats = 3;

    /// `captain` takes the first seat.
    Room(Server& server, int number, const game::TeamdataRow& copy, int level,
         std::int64_t captain);

    int number() const { return mNumber; }
    const game::TeamdataRow& copy() const { return mCopy; }
    /// From 1; 0 for somebody who is not here.
    int seatOf(std::int64_t id) const;
    int size() const;
    bool isFull() const { return size() == Seats; }
    /// From 1; 0 when there is none. In a player's room that is full it is a resident's.
    int freeSeat() const;
    /// Whether its captain has sent that one away.
    bool hasSentAway(std::int64_t id) const { return mSentAway.contains(id); }
    std::int64_t captain() const { return mCaptain; }
    /// Whether it has ended: the team has set out, or whoever the room was for has gone.
    bool isClosed() const { return size() == 0; }
    /// Its line in the hall's list.
    Value summary() const;
    /// All about it, for the one on that seat.
    Value recordFor(std::int64_t id) const;

    /// Why the role cannot take a seat; SUCCESS when it can.
    int refusalOf(Role& role) const;
    /// On the free seat. The others hear of it.
    void seat(std::int64_t id);
    void unseat(std::int64_t id);
    void setReady(std::int64_t id, bool isReady);
    /// Nothing unless `id` is the captain and somebody else sits there.
    void sendAway(std::int64_t id, int seat);
    /// Gives SUCCESS, or why `id` could not.
    int start(std::int64_t id);

private:
    struct Seat {
        std::int64_t id = 0;
        bool isReady = false;
    };

    std::vector<Role*> players() const;
    void tellChange(std::int64_t except = 0) const;
    /// Tells a team that sets out with fewer than three that nobody else will come.
    void closeEmptySeats() const;
    /// Residents do what they would do next, unless the room changes before.
    void stir();
    void letResidentsAct();

    Server& mServer;
    const int mNumber;
    const game::TeamdataRow& mCopy;
    const int mLevel;
    const bool mIsResidents;
    std::array<Seat, Seats> mSeats;
    std::set<std::int64_t> mSentAway;
    std::int64_t mCaptain;
    int mChanges = 0;
};

}  // namespace practice

#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Geometry.h"
#include "practice/fight/Field.h"

namespace practice {

class Fight;

/// The residents who fight on the players' side. Clients show each with a mind of his own, but let
/// his blows take nothing. So this does for him what a client does for its player: it says where he
/// is and deals his blows, by the client's rules and at its pace, so that an enemy falls about when
/// it seems to.
class Company {
public:
    /// From one blow to the next, on average.
    static constexpr double BlowSeconds = 0.7;

    explicit Company(Fight& fight) : mFight(fight) {}

    /// As that record has him. Whoever is not seen only deals his blows.
    void add(std::int64_t id, const Value& record, bool isSeen);
    /// Nothing for somebody else.
    Value recordOf(std::int64_t id) const;
    std::vector<std::int64_t> seen() const;

    /// They stand at the entrance of the map, apart from each other.
    void gather();
    void showTo(Role& role) const;
    /// From now on they go for whatever foe there is. Nobody joins them any more.
    void begin();

private:
    struct Mate {
        std::int64_t id;
        Value record;
        bool isSeen;
        /// Where he keeps, at the entrance and beside a foe.
        engine::Point side;
        engine::Point place{};
        /// To whom he has gone.
        std::int64_t foe = 0;

        Value move() const { return Value::list({id, place.x, place.y}); }
    };

    void takeTurns(Mate& mate);
    /// Gives how many seconds it takes.
    double takeTurn(Mate& mate);
    double goTo(Mate& mate, const Target& foe);
    /// Where he appeared. Only clients know where he has gone since.
    engine::Point placeOf(const Target& foe) const;

    Fight& mFight;
    std::vector<Mate> mMates;
};

}  // namespace practice

#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "engine/data/Value.h"

namespace practice {

class Place;
class Role;
class Server;

/// The residents who are about in the towns, with `Settings::strollers`. They come through a door,
/// stand here and there for a while, some of them face to face, and go. Half of them know a player
/// there: they are his friends, want to be, or have met him in the arena. Where nobody sees them
/// nothing happens. There is one: `server.shared<Strollers>()`.
class Strollers {
public:
    explicit Strollers(Server& server);

    /// The role sees its town from now on, and all who are about there.
    void showTo(Role& role);
    /// A second has passed for this role, which sees its town.
    void passSecond(Role& role);

private:
    struct Stroller {
        /// How far to either side he hides what is behind him.
        float reach() const;
        bool facesLeft() const { return to.x < from.x; }
        engine::Point positionAt(double now) const;

        std::int64_t id = 0;
        int town = 0;
        bool isRiding = false;
        engine::Point from{};
        engine::Point to{};
        // By the server's seconds.
        double setsOut = 0;
        double arrives = 0;
        double goesOn = 0;
        double goesHome = 0;
        bool isOnHisWayHome = false;
    };
    /// What nobody is to stand before: where it is, how far it reaches to either side, and from
    /// which depth on one stands behind it.
    struct Sight {
        float x;
        float reach;
        float depth = std::numeric_limits<float>::max();
    };

    /// Some have gone and others have come while nobody saw it, and nobody stands where the role is.
    void catchUp(Role& role);
    /// Somebody who fits the role and is in no town, at a door of its town; none when all are out.
    std::optional<Stroller> somebodyFor(Role& role);
    void comeIn(Role& role);
    void goOn(Place& town, Stroller& stroller);
    void walk(Place& town, Stroller& stroller, engine::Point to);
    void rest(Stroller& stroller);

    /// Where he hides nothing, face to face with somebody or alone; none in a crowd.
    std::optional<engine::Point> findPlace(const Place& town, const Stroller& stroller);
    std::vector<Sight> sightsFor(const Place& town, const Stroller& stroller);
    bool isSeen(int town) const;
    engine::Point someDoor(const Place& town);
    std::vector<Stroller*> peopleOf(const Place& town);
    engine::Value recordOf(const Place& town, const Stroller& stroller) const;

    Server& mServer;
    engine::Random& mChance;
    std::vector<Stroller> mAbout;
};

}  // namespace practice

#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/base/Geometry.h"
#include "src/base/global.h"
#include "src/tables/Tables.h"

namespace game {

class Actor;
class Entity;

/// Works out what a hit does to an actor: which reaction, and by which way it is thrown. It
/// remembers the last one, since a hit on somebody who still flies may keep him in the air and add
/// what was left of his way. That is what juggling is made of.
class KnockBack {
public:
    struct Reaction {
        BoxAttackType attackType = BOX_ATTTYPE_NORMAL;
        std::string_view state;
        std::optional<MoveData> move;
    };

    /// Of the action that plays the way over the ground.
    static constexpr std::int64_t MoveTag = 10086;

    explicit KnockBack(Actor& actor) : mActor(actor) {}

    /// The reaction that the attacker's row, the flight under way and the actor's protection come
    /// to; nothing when the armature cannot play even the plainest.
    std::optional<Reaction> choose(const Entity& attacker, BoxAttackType type);
    /// Gives the chosen reaction its final way and remembers it. False when it has none.
    bool launch(Reaction& reaction, const Entity& attacker);

    /// The way that brings the target to its place before the attacker, whom it turns to face.
    static MoveData GetFollowMoveData(const Entity& attacker, Entity& target,
                                      const FollowPull& pull);

private:
    struct Flight {
        BoxAttackType attackType;
        MoveData move;
        engine::Point originPos;
        double originZHeight;
        double juggledSince;
    };

    /// A player whom one hit after the other keeps helpless is thrown clear, too.
    bool isHeldTooLong() const;
    void addWhatIsLeft(MoveData& move, const Entity& attacker) const;

    Actor& mActor;
    std::optional<Flight> mFlight;
    /// How the hit that is being worked out adds to that flight; nothing when it does not.
    std::optional<Superposition> mSuperposition;
};

}  // namespace game

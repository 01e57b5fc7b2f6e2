#pragma once

#include <optional>

#include "engine/base/Geometry.h"

namespace game {

class Entity;

/// An entity's hit points, its death, and what the server hears of it. The client works out every
/// blow, but the server keeps the hit points of all it has made: damage and heals are summed up and
/// reported, and come back as a new value. The hero's position is reported likewise.
class UpdateInfo {
public:
    explicit UpdateInfo(Entity& entity) : mEntity(entity) {}

    /// Sends the reports that are due. The dead report nothing.
    void update(double seconds);

    /// Damage, or below 0 a heal. One with a local id takes it at once; of the others it is
    /// reported, unless another client speaks for them.
    void addHurt(double amount);
    /// It has so many now, and dies at 0. Nothing changes for the dead.
    void updateHp(double hp);
    /// Faces the killer, pushes `fight::Died` and forces the die state.
    void dealDie();

    /// Whether it goes on losing more than is reported from here. One blow does not count unless it
    /// kills: now and then a passive skill strikes for somebody who only stands there.
    bool isStruckByOthers() const { return mSecondsOfOthers > SecondsAfterABlow; }

private:
    /// How long a blow from elsewhere tells that somebody is at it.
    static constexpr double SecondsAfterABlow = 2;

    void syncHurt();
    void syncPosition();

    Entity& mEntity;
    double mHurt = 0;
    /// Damage that is reported and not answered.
    double mAwaited = 0;
    /// What is left of the last two blows from elsewhere.
    double mSecondsOfOthers = 0;
    double mHurtTime = 0;
    double mPositionTime = 0;
    std::optional<engine::Point> mReportedPosition;
};

}  // namespace game

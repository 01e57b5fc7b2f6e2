#pragma once

#include "src/rules/fight/Attr.h"

namespace game {

class Actor;
struct SkilldataRow;

/// What a profession pays its skills with, and the energy and hit points that come back by
/// themselves in a fight. Every change of energy is told with `fight::EnergyOf` and the entity id.
class EnergyEvent {
public:
    EnergyEvent(Actor& actor, EnergyKeys keys);

    void update(double seconds);

    /// In energy, or in hits of the combo counter.
    bool isEnoughConsume(const SkilldataRow& skill, bool showsTips = false) const;
    /// False, and nothing is taken, when there is not enough.
    bool consumeEnergy(const SkilldataRow& skill);

    double getCurrentEnergy() const;
    /// As it was when the actor was made.
    double maxEnergy() const { return mMaxEnergy; }
    /// Adds `change`, within 0 and the maximum.
    void setEnergyValue(double change);
    /// Adds what the hero had when he left the last scene.
    void reviseSwitchSceneEnergy();

private:
    struct Recovery {
        double interval;
        double counted = 0;

        bool isDueAfter(double seconds);
    };

    void addHpRecoveryOnce();
    double getEnergyRecovery() const;

    Actor& mActor;
    EnergyKeys mKeys;
    double mMaxEnergy;
    Recovery mHp;
    Recovery mEnergy;
};

}  // namespace game

#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "practice/role/Prize.h"

namespace practice {

/// A role in one fight, played by a client or standing in for one: its hit points, the buffs that
/// the server has given it, and what it has come to so far. All who see the map hear of changes.
class Fighter {
public:
    Fighter(Place& place, std::int64_t id);

    std::int64_t id() const { return mId; }
    double hp() const { return mHp; }
    double maxHp() const;
    bool isAlive() const { return mHp > 0; }
    int deaths() const { return mDeaths; }
    bool wasHurt() const { return mWasHurt; }

    /// Heals when negative. True when this is its death; the dead feel nothing.
    bool hurt(double amount);
    /// With so many hit points. The caller shows it anew.
    void revive(double hp) { mHp = hp; }
    /// Takes note of a passive that acts when the role is about to die, if the role has it.
    void relyOn(const std::string& passiveId);

    void addBuff(int buffId);
    /// Clients would carry them on to the next map.
    void dropBuffs();

    /// What has fallen for it and is in its hands already.
    Prize loot;
    /// In coins, as it was told of it: a level gained since does not make it dearer.
    std::int64_t revivalPrice = 0;

private:
    /// Whether the passive has saved the role.
    bool standsFast();
    void expireBuffs();

    Place& mPlace;
    const std::int64_t mId;
    double mHp;
    int mDeaths = 0;
    bool mWasHurt = false;
    const game::PassiveSkillDataRow* mLastStand = nullptr;
    double mLastStandReadyAt = 0;
    /// Buff to when it ends.
    std::map<int, double> mBuffs;
};

}  // namespace practice

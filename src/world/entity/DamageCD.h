#pragma once

namespace game {

enum class DAMAGECDTYPE {
    /// Belongs to one use of a skill.
    ONCE,
    /// Belongs to a projectile's row and lasts until its death.
    ALWAYS,
};

/// The rest that an attacker's boxes take after a frame that has hit somebody.
class DamageCD {
public:
    DamageCD(double cd, DAMAGECDTYPE cdType) : mCd(cd), mCdType(cdType) {}

    DAMAGECDTYPE cdType() const { return mCdType; }
    void setCD() { mRemainTime = mCd; }
    bool isCD() const { return mRemainTime > 0; }
    void update(double seconds) {
        if (isCD()) mRemainTime -= seconds;
    }

private:
    double mCd;
    DAMAGECDTYPE mCdType;
    double mRemainTime = 0;
};

}  // namespace game

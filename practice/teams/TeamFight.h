#pragma once

#include "practice/fight/Fight.h"

namespace practice {

/// A dungeon for up to three, who share its monsters. Residents among them are weaker than it
/// asks for, so that players set the pace.
class TeamFight : public Fight {
public:
    TeamFight(Server& server, const game::TeamdataRow& copy);

    /// All enter together.
    void begin(const std::vector<Role*>& players, const std::vector<std::int64_t>& residents);

private:
    /// His team fights on, and nobody comes back into a fight.
    bool isPaidBack() const override { return true; }
    void onWon(Role& role) override;

    const game::TeamdataRow& mCopy;
};

}  // namespace practice

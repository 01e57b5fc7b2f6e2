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

    /// The role's client has gone. If its team is still fighting it has paid for nothing, since
    /// nobody comes back into a fight, and gets back what it has paid.
    static void payBack(Role& role);

private:
    void onWon(Role& role) override;

    const game::TeamdataRow& mCopy;
};

}  // namespace practice

#pragma once

#include "practice/fight/Fight.h"

namespace practice {

/// A dungeon for up to three, who share its monsters. Residents among them keep behind a player and
/// hit what he hits, so they help him on but never win it for him.
class TeamFight : public Fight {
public:
    TeamFight(Server& server, const game::TeamdataRow& copy);

    /// All enter together.
    void begin(const std::vector<Role*>& players, const std::vector<std::int64_t>& residents);

private:
    void onStruck(std::int64_t striker, const Target& monster, double amount) override;
    void onMoved(Role& role) override;
    void onWon(Role& role) override;

    const game::TeamdataRow& mCopy;
    std::vector<std::int64_t> mResidents;
};

}  // namespace practice

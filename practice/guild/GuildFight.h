#pragma once

#include "practice/fight/Fight.h"
#include "practice/fight/Strikers.h"
#include "practice/guild/Guild.h"
#include "src/tables/ContestTimes.h"

namespace practice {

/// The one row of TB_guildblood.
const game::GuildbloodRow& contestRules(const game::Tables& tables);

/// One guild's side of a stage of the contest. Its members gather on the first map until the
/// preparation ends; then the way opens to the rival's four guardians, one a map and each of the
/// level that the members have. Some of the guild's residents come along. The rival fights
/// elsewhere: only the scores meet.
class GuildFight : public Fight {
public:
    GuildFight(Server& server, const Guild& guild, int stage, const game::ContestTimes& times);

private:
    void onMapBegun() override;
    void onTimeUp() override;
    std::vector<int> kinOf(int monster) const override;
    double blowOf(std::int64_t mate, const Target& monster) override;
    void onStruck(std::int64_t striker, const Target& monster, double amount) override;
    void onCleared() override;
    void onWon(Role& role) override;
    void onLost(Role& role) override;

    void allowUntil(game::Time end);
    void endByScore();
    bool isMember(const Role& role) const;
    void sendPrize(Role& role, bool isWon) const;
    /// By the role's place among the strikers; those behind the last reward get that one.
    Prize prizeOf(Role& role, const std::vector<game::GuildReward>& rewards) const;

    const std::int64_t mGuild;
    const int mStage;
    const game::GuildRound& mRound;
    const game::Time mFightBegins;
    const game::Time mFightEnds;
    bool mIsPreparing = true;
    /// What was taken from the guardians so far, each counting 1.
    double mTaken = 0;
    Strikers mStrikers;
};

}  // namespace practice

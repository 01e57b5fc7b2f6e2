#pragma once

#include <map>
#include <memory>
#include <vector>

#include "practice/guild/Guilds.h"
#include "src/tables/ContestTimes.h"

namespace practice {

class GuildFight;

/// The contest of the guilds: who has signed up, the draw, and who came through each stage. It has
/// no timer: whenever it is asked, it first works out what the calendar has brought since.
///
/// Of two guilds the higher score goes on: the share of the guardians' hit points that was taken,
/// and `AllFelled` for the first that has felled them all.
class Contest {
public:
    static constexpr double AllFelled = 2;

    /// The one of this server, up to date.
    static Contest& of(Server& server);
    explicit Contest(Server& server);

    const game::ContestTimes& times() const { return mTimes; }
    int status() const;

    /// Those that players have signed up, behind as many as seven of the residents' guilds.
    std::vector<const Guild*> entrants() const;
    bool hasSignedUp(const Guild& guild) const;
    /// The result code.
    int signUp(const Guild& guild);

    /// Stage by stage and pair by pair, as clients are told.
    Value bracket() const;
    /// The fight of that guild in the stage that is being prepared; none when it has no part in it.
    std::shared_ptr<GuildFight> fightOf(const Guild& guild);
    /// The best counts, until the stage is over or the rival has felled all.
    void noteScore(int stage, std::int64_t guild, double score);
    /// Whether it would go on if the stage ended now.
    bool isAhead(int stage, std::int64_t guild) const;

    /// The winner's, once.
    bool isTaxDue(const Guild& guild) const;
    void noteTaxPaid() { record().set("isTaxPaid", true); }

private:
    /// {begin, signed: [guild], names: {guild: name}, stages: [[guild]], scores: [{guild: score}]}
    Value& record() const;
    game::ContestTimes timesNow() const;
    void catchUp();
    void draw();
    void decide(int stage);
    /// From 1, so that 1 meets 2; 0 for a guild that is not in that stage.
    int placeOf(int stage, std::int64_t guild) const;
    std::int64_t rivalOf(int stage, std::int64_t guild) const;
    double scoreOf(int stage, std::int64_t guild) const;

    Server& mServer;
    game::ContestTimes mTimes;
    /// By when their stage begins, and by guild. Kept until the next contest, since a fight goes on
    /// when everybody has left it.
    std::map<std::pair<game::Time, std::int64_t>, std::shared_ptr<GuildFight>> mFights;
};

}  // namespace practice

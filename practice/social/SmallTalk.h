#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "engine/base/Random.h"
#include "practice/social/Phrases.h"

namespace practice {

class Role;
class Server;

/// What the residents say and do so that one player alone has company. They always answer; by
/// themselves they act only with `Settings::smallTalk`. There is one: `server.shared<SmallTalk>()`.
class SmallTalk {
public:
    explicit SmallTalk(Server& server);

    /// The resident has heard these private words of the role, and answers in a moment.
    void answer(Role& role, std::int64_t resident, const std::string& words);
    /// The role has said it to its guild, where one of its residents may answer.
    void answerInGuild(Role& role, const std::string& words);
    /// The role has said it to the world. Whoever has just spoken there answers, once.
    void answerInWorld(Role& role, const std::string& words);
    /// A second has passed for this role in play.
    void keepCompany(Role& role);
    /// The resident has a private word about his duel with the role.
    void speakOfDuel(Role& role, std::int64_t resident, bool hasWon);

private:
    struct Calls {
        double next = 0;
        /// Who has asked for friendship. Nobody does twice.
        std::set<std::int64_t> strangers;
    };

    /// Whether `due`, by the server's seconds, has come. If so it is set anew, about so far ahead.
    bool isDue(double& due, int seconds);
    void speakUp(Role& role);
    void callOn(Role& role);

    Server& mServer;
    engine::Random& mChance;
    Phrases mPhrases;
    double mNextRemark = 0;
    double mNextTeam = 0;
    /// Who has spoken last to the world, until he has answered, and in each guild.
    std::int64_t mWorldSpeaker = 0;
    std::map<std::int64_t, std::int64_t> mGuildSpeakers;
    std::map<std::int64_t, Calls> mCalls;
};

}  // namespace practice

#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/Random.h"

namespace practice {

class Server;
class Role;

/// What the residents say and do so that one player alone has company. They always answer; by
/// themselves they act only with `Settings::smallTalk`. There is one: `server.shared<SmallTalk>()`.
class SmallTalk {
public:
    explicit SmallTalk(Server& server);

    /// The resident has heard these private words of `roleId`, and answers in a moment.
    void answer(std::int64_t resident, std::int64_t roleId, const std::string& words);
    /// A second has passed for this role in play.
    void keepCompany(Role& role);

private:
    /// Whether `due`, by the server's seconds, has come. If so it is set anew, about so far ahead.
    bool isDue(double& due, int seconds);
    std::int64_t somebody();
    void callOn(Role& role);

    Server& mServer;
    /// Its own, so that talk changes no fight and no drop.
    engine::Random mChance;
    double mNextRemark = 0;
    std::size_t mRemarks = 0;
    std::size_t mAnswers = 0;
    std::map<std::int64_t, double> mNextCalls;
};

}  // namespace practice

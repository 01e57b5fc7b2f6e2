#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Random.h"

namespace game {
struct RemarkRow;
struct RetortRow;
}  // namespace game

namespace practice {

class Role;
class Server;

/// Finds residents their words, in TB_remark and TB_retort. They fit who speaks with whom and what he
/// has said before, and come again only when everything else of their kind has been heard.
class Phrases {
public:
    Phrases(Server& server, engine::Random& chance) : mServer(server), mChance(chance) {}

    /// What he says by himself on one of these occasions, of `RemarkRow::OccasionIs`. Empty when he
    /// has nothing to say.
    std::string remark(Role& listener, std::int64_t resident, const std::set<int>& occasions);
    /// Whether he can still be asked about that.
    bool hasTopic(std::int64_t resident) const { return topicOf(resident) != nullptr; }

    struct Reply {
        std::string words;
        /// Whether he could as well say nothing.
        bool isVague = false;
    };
    Reply reply(Role& role, std::int64_t resident, const std::string& words);

private:
    struct Topic {
        const game::RemarkRow* remark = nullptr;
        double since = 0;
    };

    const game::RemarkRow* topicOf(std::int64_t resident) const;
    /// The first row that fits. None of a subject that he has worn out: then he remains vague.
    const game::RetortRow* retortTo(const std::string& words, std::int64_t resident, int level,
                                    const std::set<int>& holds) const;
    bool hasJustSaid(std::int64_t resident, const std::string& line) const;
    /// The index of the line that was said longest ago, or never; if possible none that he has just
    /// said himself. It counts as said by him.
    std::size_t leastHeard(std::int64_t resident, const std::vector<std::string>& lines);

    Server& mServer;
    engine::Random& mChance;
    /// For each resident and for `Anybody`, by the server's seconds; 0 for a line never said.
    std::map<std::pair<std::int64_t, std::string>, double> mWornUntil;
    std::map<std::int64_t, Topic> mTopics;
    /// Residents and the roles that they have spoken with.
    std::set<std::pair<std::int64_t, std::int64_t>> mMet;
};

}  // namespace practice

#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "practice/server/Server.h"

namespace journey {

/// Sits on the line from the server and plays tricks on a share of its messages: they come late,
/// twice, refused, spoilt or never, with a list that is not as it was, or followed by an earlier one.
class Mischief {
public:
    Mischief(practice::Server& server, std::uint64_t seed);
    ~Mischief();

    /// On how many of a hundred messages, from now on.
    void setShare(int percent) { mShare = percent; }
    long tricks() const { return mTricks; }
    /// For a person to read.
    std::string lastTricks() const;

private:
    std::vector<practice::Server::Delivery> carry(const engine::Value& message);
    /// With one of its parts missing, of another kind or out of range.
    engine::Value spoilt(engine::Value value);
    /// With one of its lists shorter, longer or in another order.
    engine::Value otherwise(engine::Value value);
    std::size_t below(std::size_t count);
    void note(const std::string& trick, const engine::Value& message);

    practice::Server& mServer;
    engine::Random mChance;
    int mShare = 0;
    long mTricks = 0;
    std::deque<std::string> mLast;
    /// The last one of each number, as it was meant.
    std::map<std::int64_t, engine::Value> mEarlier;
};

}  // namespace journey

#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/base/Random.h"
#include "practice/server/Server.h"

namespace journey {

/// Sits on the line from the server and plays tricks on a share of its messages: they come late,
/// twice, refused, spoilt or never.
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
    void note(const std::string& trick, const engine::Value& message);

    practice::Server& mServer;
    engine::Random mChance;
    int mShare = 0;
    long mTricks = 0;
    std::deque<std::string> mLast;
};

}  // namespace journey

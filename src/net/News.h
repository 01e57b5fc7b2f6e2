#pragma once

#include <cstdint>
#include <map>
#include <optional>

namespace game {

/// What a request has changed is often told by a message of its own, which may come with the answer,
/// before it or seconds after it. Until then the player sees what was so before: he would pay the
/// price of a step that he has taken already, or point at a thing that lies elsewhere by now. This
/// remembers what is still to be told. Whoever enters the game is told what he has in the same way.
///
/// News that has come since the request left counts. After some seconds nothing more is expected,
/// for a server may have had nothing to tell.
class News {
public:
    /// The request with that id was a success.
    void noteSuccess(int request, std::int64_t id, double now);
    /// A message has come, when `lastId` was the latest request.
    void noteMessage(int message, std::int64_t lastId);

    /// Whether `message` has something to tell.
    bool isDue(int message, double now) const;
    /// Since when what this request changes is to be told, whoever has changed it; none if it is not.
    std::optional<double> untoldSince(int request, double now) const;

private:
    struct Due {
        double since = 0;
        double until = 0;
    };

    /// The messages that are expected.
    std::map<int, Due> mDue;
    /// Of each message, the latest request when it last came.
    std::map<int, std::int64_t> mHeard;
};

}  // namespace game

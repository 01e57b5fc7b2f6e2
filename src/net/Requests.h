#pragma once

#include <functional>
#include <map>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Requests whose answers know what they were about: the handler is a lambda that has captured the
/// item, the seat or the member, so it never has to ask what is selected by now.
///
///     mRequests.send(protocolno::ARENA_BUY_SHOP, payload, [this, seat](const Value& answer)
///     {...});
///
/// One request of each message may be unanswered at a time. Answers that are still to come end with
/// this object.
class Requests {
public:
    using Answer = std::function<void(const engine::Value& message)>;

    /// False, and `answer` is dropped, if nothing went out.
    bool send(int number, const engine::Value& payload, Answer answer);
    /// For what the client knows of the player: it follows a success, of which `follow` hears the
    /// payload, before `answered` hears the answer, whatever it says.
    bool sendAndFollow(int number, const engine::Value& payload, Answer follow, Answer answered);
    /// Whether any is unanswered.
    bool isWaiting() const;
    /// Nobody hears the answers that are still to come.
    void clear() { mPending.clear(); }

private:
    struct Pending : engine::Owner {
        Pending() = default;
        Pending(const Pending&) = delete;
        ~Pending() override;
        void onAnswer(const engine::Value& message);
        Answer answer;
    };
    std::map<int, Pending> mPending;
};

}  // namespace game

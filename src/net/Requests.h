#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Requests whose answers know what they were about: the handler is a lambda that has captured the
/// item, the seat or the member, so it never has to ask what is selected by now.
///
///     mRequests.send(protocolno::ARENA_BUY_SHOP, payload,
///                    [this, seat](const Value& answer) { ... });
///
/// The same request is not sent twice while it is unanswered, but one about something else is.
/// Every handler hears an answer, `msgno::NO_ANSWER` when the server has none, so whatever waits
/// for it is set free there. Should one come after all, its handler hears that too, unless the same
/// was asked anew and has brought newer values. Answers still to come end with this object.
class Requests {
public:
    using Answer = std::function<void(const engine::Value& message)>;

    Requests() = default;
    /// Those that are unanswered know it by its address.
    Requests(const Requests&) = delete;
    Requests& operator=(const Requests&) = delete;

    /// False, and `answer` is dropped, if nothing went out.
    bool send(int number, const engine::Value& payload, Answer answer);
    /// Not while any with this number is unanswered, whatever that is about, nor before the player
    /// has been told what it would change.
    bool sendAlone(int number, const engine::Value& payload, Answer answer);
    /// Not while anything is unanswered.
    bool sendOnly(int number, const engine::Value& payload, Answer answer);
    /// For what the client knows of the player: it follows a success, of which `follow` hears the
    /// payload, before `answered` hears the answer, whatever it says.
    bool sendAndFollow(int number, const engine::Value& payload, Answer follow, Answer answered);
    /// For what nothing can be shown without: asks again until there is an answer.
    void fetch(int number, const engine::Value& payload, Answer answer);
    /// Whether any is unanswered.
    bool isWaiting() const;
    /// Whether any with this number is.
    bool isWaiting(int number) const;
    /// Nobody hears the answers that are still to come.
    void clear() { mPending.clear(); }

private:
    struct Pending;
    using IsSame = std::function<bool(const Pending&)>;
    /// What was asked of the same thing earlier could only bring back what it was.
    void silenceBefore(const Pending& answered);
    bool sendUnless(const IsSame& isSame, int number, const engine::Value& payload, Answer answer);
    std::vector<std::shared_ptr<Pending>> mPending;
};

}  // namespace game

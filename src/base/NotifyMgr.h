#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Services.h"
#include "engine/data/Value.h"

namespace game {

struct NotifyEvent {
    std::string name;
    engine::Value data;
};

/// Tells those above what has changed below: a cache that took in an answer pushes an event, and
/// every subscriber of its name is called at once, in the order of subscription. Subscribers may
/// push, subscribe and unsubscribe meanwhile: who is subscribed when the turn comes is called,
/// once. What a subscriber throws ends the push and reaches its caller.
class NotifyMgr {
public:
    using Callback = engine::Callback<const NotifyEvent&>;

    /// The same callback may be subscribed twice and is called twice then.
    void reg(const std::string& name, Callback callback);
    void push(const std::string& name, engine::Value data = {});

    /// Ends all that `owner` subscribed to under this name.
    void unreg(const std::string& name, const engine::Owner* owner);
    void unreg(const std::string& name, const Callback& callback);
    void unregWithObj(const engine::Owner* owner);
    void unregWithCallback(const Callback& callback);
    /// Ends all subscriptions of the name. A push that is under way still reaches everybody.
    void unregWithName(const std::string& name);
    void dealloc() { mLists.clear(); }

    /// Lists the subscriptions in the debug output.
    void log(const std::string& name) const;
    void logAll() const;

private:
    struct List {
        std::vector<Callback> callbacks;
        int pushes = 0;
    };

    template <class Matches>
    void remove(const std::string& name, const Matches& matches);
    template <class Matches>
    void removeEverywhere(const Matches& matches);
    void tidy(const std::string& name);

    std::map<std::string, std::shared_ptr<List>> mLists;
};

}  // namespace game

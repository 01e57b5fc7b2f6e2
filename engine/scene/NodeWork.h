#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/LiveList.h"
#include "engine/scene/Actions.h"

namespace engine {

/// What the Director does for a node in each step. Shared by both, so that neither has to outlive
/// the other; used by nobody else.

/// The running actions of one node, in the order in which they were started.
class NodeActions : public LiveMember {
public:
    explicit NodeActions(Node& node) : mNode(node) {}

    void start(std::shared_ptr<Action> action);
    void stop(std::int64_t tag);
    void stopAll();
    Action* find(std::int64_t tag) const;
    bool isEmpty() const;
    void advance(double seconds, std::int64_t step);

private:
    struct Entry {
        std::shared_ptr<Action> action;  // none once it has ended
        std::int64_t startedIn;          // the step; it first runs in the next one
    };
    void end(Entry& entry);

    Node& mNode;
    std::vector<Entry> mEntries;
};

struct NodeUpdate : LiveMember {
    Node& node;
    std::function<void(float)> call;
    int priority;

    NodeUpdate(Node& owner, std::function<void(float)> update, int order)
        : node(owner), call(std::move(update)), priority(order) {}
};

}  // namespace engine

/*
 * Moves the actions of one node on, step by step, in the order of mEntries. An entry passes from
 * start through advance to end, which empties it but leaves its place in the list. So an action
 * may stop itself or others, or start new ones, while advance walks; the emptied entries go when
 * the walk is over.
 */
#include "engine/scene/NodeWork.h"

#include <algorithm>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/scene/Director.h"

namespace engine {

void NodeActions::start(std::shared_ptr<Action> action) {
    check(!action->mInUse, "runAction: this action runs already");
    action->mInUse = true;
    mEntries.push_back({std::move(action), the<Director>().stepCount()});
}

// The action may be the one that asks for this.
void NodeActions::end(Entry& entry) {
    entry.action->stop();
    entry.action->mInUse = false;
    the<ErrorTrap>().keep(std::exchange(entry.action, nullptr));
}

void NodeActions::stop(std::int64_t tag) {
    if (tag == 0) return;
    for (Entry& entry : mEntries) {
        if (entry.action && entry.action->tag() == tag) end(entry);
    }
}

void NodeActions::stopAll() {
    for (Entry& entry : mEntries) {
        if (entry.action) end(entry);
    }
}

Action* NodeActions::find(std::int64_t tag) const {
    if (tag == 0) return nullptr;
    for (const Entry& entry : mEntries) {
        if (entry.action && entry.action->tag() == tag) return entry.action.get();
    }
    return nullptr;
}

bool NodeActions::isEmpty() const {
    return std::none_of(mEntries.begin(), mEntries.end(),
                        [](const Entry& entry) { return entry.action != nullptr; });
}

void NodeActions::advance(double seconds, std::int64_t step) {
    const ErrorTrap::Hold hold;
    // Asked anew before each entry: an action that pauses the node holds back those behind it.
    for (std::size_t i = 0; i < mEntries.size() && mNode.isRunning() && !mNode.isPaused(); ++i) {
        // A new entry may move mEntries in memory, so the lambda holds the action itself and no
        // reference to its entry.
        Action* const action = mEntries[i].action.get();
        if (action == nullptr || mEntries[i].startedIn == step) continue;
        bool done = true;  // also when an error ends it
        the<ErrorTrap>().run("action", [&] {
            if (action->node() == nullptr) action->start(mNode);
            done = action->advance(seconds) >= 0;
        });
        // The list may have grown, and the action may have ended itself.
        if (done && mEntries[i].action != nullptr) end(mEntries[i]);
    }
    std::erase_if(mEntries, [](const Entry& entry) { return entry.action == nullptr; });
    ended = mEntries.empty();
}

}  // namespace engine

#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "src/world/ai/library/BTNodeCondition.h"

namespace game {

enum class BTree { RES_SUCCESS, RES_FAIL, RES_WAIT };

/// A node of a behaviour tree. Each time the tree thinks, its root is ticked, and each node ticks
/// those below it as it sees fit. One that answers "wait" is taken up again where it was.
///
/// A precondition is asked at every tick. When it no longer holds, the node fails, and what it was
/// doing is stopped, unless that cannot be stopped: then it goes on as if it held.
class BTNodeBase {
public:
    BTNodeBase() = default;
    BTNodeBase(const BTNodeBase&) = delete;
    BTNodeBase& operator=(const BTNodeBase&) = delete;
    virtual ~BTNodeBase() = default;

    /// One tick.
    virtual BTree doAction();
    virtual bool isActionCanBeStop() { return true; }
    virtual void stopAction() { mIsRunning = false; }
    /// Begun, and not yet finished.
    bool isRunning() const { return mIsRunning; }

    BTNodeCondition precondition;
    /// With a name, it tells the debug output what it does.
    std::string logInfo;

protected:
    /// The tick itself, once the precondition has let it pass.
    virtual BTree run() = 0;
    /// In place of `run`, when it has not.
    virtual void onRefused() {}

    /// Runs for as long as its answer is "wait".
    BTree answer(BTree result) {
        mIsRunning = result == BTree::RES_WAIT;
        return result;
    }
    void setRunning(bool isRunning) { mIsRunning = isRunning; }
    void trace(std::string_view what = "") const;

private:
    bool checkPrecondition();

    bool mIsRunning = false;
};

/// A parent owns its children. A node may stand at several places that never run at the same time.
using BTNode = std::shared_ptr<BTNodeBase>;

}  // namespace game

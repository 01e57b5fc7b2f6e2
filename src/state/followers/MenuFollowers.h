#pragma once

#include <optional>
#include <string>

#include "src/state/followers/RoleFollowers.h"

namespace game {

// The town's menu, and those whom it works with.

/// The menu of the running scene, as far as it shows new buttons.
class MenuHud {
public:
    virtual ~MenuHud() = default;
    /// Only towns have one.
    virtual bool hasMenu() const = 0;
    /// Celebrates that button; nothing without a menu.
    virtual void openIcon(const std::string& key) = 0;
    /// True until the button that is celebrated has reached its place.
    virtual bool isUnlocking() const = 0;
    /// A walk has ended: the hand points new players to the tracker again.
    virtual void showGuidePointer() = 0;
};

/// What a tap on the quest tracker asks for.
class QuestErrands {
public:
    virtual ~QuestErrands() = default;
    virtual void sendTaskAccept(int questId) = 0;
    /// The tracker takes no further tap until it is told `setBtnEnabled`.
    virtual void sendTaskFinish(int questId) = 0;
    virtual void goTask(int questId) = 0;
};

/// The guide for new players, as far as it leads through the town.
class MenuGuide {
public:
    virtual ~MenuGuide() = default;
    /// True while a step waits or is shown.
    virtual bool checkIfInNewGuide() const = 0;
    /// The condition of a guide that was broken off and begins anew in town.
    virtual std::optional<int> checkIfReGuide() const = 0;
};

}  // namespace game

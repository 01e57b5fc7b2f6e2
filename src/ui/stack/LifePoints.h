#pragma once

namespace game {

/// The points at which managers and caches begin and end. The screens say when; the order of the
/// steps is laid down in one place above them.
class LifePoints {
public:
    virtual ~LifePoints() = default;
    /// At the first login of the process.
    virtual void initMgrWithLoginOnce() = 0;
    /// At every login. Safe to repeat.
    virtual void initMgrWithLoginEveryTime() = 0;
    /// At every return to the login screen.
    virtual void deallocMgrWithLogin() = 0;
};

}  // namespace game

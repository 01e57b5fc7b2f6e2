#pragma once

#include <string>

namespace game {

/// What the login screen remembers while the program runs; each login screen is a new one.
struct LoginFlags {
    /// Nobody has pressed start yet.
    bool loginFrist = true;
    /// The next start sets up the managers again.
    bool needLoginAgain = true;
    /// The server chosen at the latest start, 0 before it.
    int serverID = 0;
    /// What the player has typed; a login that failed need not be typed again.
    std::string account;
};

}  // namespace game

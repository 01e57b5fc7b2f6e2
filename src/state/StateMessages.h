#pragma once

namespace game {

class ProtocolMgr;

/// Lets every cache of the role bind its pushes at each login, in the order that counts.
void registerStateMessages(ProtocolMgr& protocols);
/// Empties the caches that a logout has to empty. The others stay readable until the next login's
/// pushes replace what they hold.
void cleanStateAtLogout();

}  // namespace game

#pragma once

#include <cstdint>
#include <string>

namespace practice {

class Server;

// What the back office has for the activity centre. Both are answers in JSON.

/// The activities of the tables, a notice that names the exchange codes, and the form for them.
std::string activityList();

/// Gives the role what the code is good for. It has to be in play, and gets each code once. Call it
/// between the server's steps.
std::string exchangeCode(Server& server, std::int64_t playerId, const std::string& code);

}  // namespace practice

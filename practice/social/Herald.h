#pragma once

#include <string>

namespace practice {

class Server;

/// A line of the system for everybody who plays; it passes through their marquees.
void announce(Server& server, const std::string& words);

}  // namespace practice

#pragma once

#include <string>
#include <vector>

namespace game {

/// What becomes of a trapped error: it is written to the console every time, and told to the back
/// office and, while connected, to the game server the first time it happens on its call path.
class ErrorReporter {
public:
    void errorTrap(const std::string& text, const std::string& trace);

private:
    std::vector<std::string> reportedErrors;
};

}  // namespace game

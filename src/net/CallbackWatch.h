#pragma once

#include <string>
#include <vector>

#include "engine/scene/Scheduler.h"

namespace game {

/// Notices whoever ended while the registries still held callbacks of theirs: a sign that somebody
/// forgot `unregWithObj`. Debug runs look once a second, tests when they end.
class CallbackWatch {
public:
    void start();
    /// What was left behind: names of events, and messages.
    static std::vector<std::string> leftBehind();

private:
    engine::Timer mTimer;
};

}  // namespace game

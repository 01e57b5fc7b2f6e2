#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/Scheduler.h"

namespace game {

/// Counts seconds down to 0 and stays there, also those that a sleeping device has missed. As a
/// member it ends with its screen.
///
///     mCountdown.start(seconds, [this](std::int64_t left) {
///         setText(root, "labTime", clockText(left));
///     });
class Countdown {
public:
    /// The device's clock may be a little early. What a certain hour brings is asked for so many
    /// seconds later, when the server's has struck too.
    static constexpr std::int64_t Tolerance = 10;

    /// `show` hears what is left at once and after every second, the last time 0. Takes the place
    /// of a count that is running.
    void start(std::int64_t seconds, std::function<void(std::int64_t left)> show);
    /// Calls `ask` whenever a new day has begun.
    void startDaily(std::function<void()> ask);
    void stop() { mTimer.stop(); }
    bool isRunning() const { return mTimer.isRunning(); }

private:
    engine::Timer mTimer;
    std::int64_t mLeft = 0;
};

}  // namespace game

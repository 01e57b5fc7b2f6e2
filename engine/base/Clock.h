#pragma once

#include <cstdint>

namespace engine {

/// Time outside the game: it knows neither time scale nor pause. Replaced in tests.
class Clock {
public:
    virtual ~Clock() = default;
    /// Real seconds since the program began; never goes back.
    virtual double processClock() = 0;
    /// Whole seconds since 1970 UTC.
    virtual std::int64_t wallClock() = 0;
};

/// The machine's own clocks.
class SystemClock : public Clock {
public:
    SystemClock();
    double processClock() override;
    std::int64_t wallClock() override;

private:
    double mStart;
};

/// Stands still until somebody moves it.
class ManualClock : public Clock {
public:
    explicit ManualClock(std::int64_t wall = 1700000000) : mWall(wall) {}
    double processClock() override { return mSeconds; }
    std::int64_t wallClock() override { return mWall + static_cast<std::int64_t>(mSeconds); }
    void advance(double seconds) { mSeconds += seconds; }
    void setWallClock(std::int64_t wall) { mWall += wall - wallClock(); }

private:
    std::int64_t mWall;
    double mSeconds = 0;
};

}  // namespace engine

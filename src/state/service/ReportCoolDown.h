#pragma once

#include <cstdint>
#include <optional>

namespace game {

/// The wait between two reports to the help desk. It runs by the real clock, whether the screen is
/// open or not, and holds for the role that reported.
class ReportCoolDown {
public:
    static constexpr int Seconds = 300;

    void begin();
    /// Rounded up; 0 when a report may be sent.
    int secondsLeft() const;

private:
    std::optional<double> lastSubmitTime;
    std::int64_t mReporter = 0;
};

}  // namespace game

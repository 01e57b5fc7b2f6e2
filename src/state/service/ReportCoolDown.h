#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "src/net/Requests.h"

namespace game {

/// Sends reports to the help desk and keeps the wait between two. It runs by the real clock, whether
/// the screen is open or not, and holds for the role that reported.
class ReportCoolDown {
public:
    static constexpr int Seconds = 300;

    /// The wait begins with a success, before `answered` hears of it. False if nothing went out.
    bool send(int type, const std::string& text, Requests::Answer answered);
    /// Whether a report is unanswered.
    bool isSending() const { return mRequests.isWaiting(); }
    /// Rounded up; 0 when a report may be sent.
    int secondsLeft() const;

private:
    void begin();

    std::optional<double> lastSubmitTime;
    std::int64_t mReporter = 0;
    Requests mRequests;
};

}  // namespace game

#pragma once

#include "src/tables/Tables.h"
#include "src/world/ai/library/BTNodeBase.h"

namespace game {

/// Waits by the process clock, which no hit-stop or slow motion holds up. A stop from above does
/// not end the wait: when it is ticked again, it still counts from where it began.
class BTDelay : public BTNodeBase {
public:
    explicit BTDelay(double seconds) : mTimeRange{seconds, seconds} {}
    /// Draws its seconds for each run.
    explicit BTDelay(const Range& timeRange) : mTimeRange(timeRange) {}

    void stopAction() override {}

protected:
    BTree run() override;

private:
    Range mTimeRange;
    double mEndTime = 0;
};

}  // namespace game

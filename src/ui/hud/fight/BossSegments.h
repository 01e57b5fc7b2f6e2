#pragma once

#include <algorithm>
#include <cmath>

namespace game {

/// A boss's life, cut into bars that lie one behind the other. Which bar is in front is counted
/// with their size rounded down, how full it is with their size rounded up.
class BossSegments {
public:
    BossSegments() = default;
    /// Whatever the row says, there is a bar, and each holds a point at least.
    BossSegments(double maxHp, int count)
        : mMaxHp(std::max(maxHp, 1.0)), mCount(std::clamp<double>(count, 1, mMaxHp)) {}

    /// From 1; 0 when no life is left.
    int numberAt(double hp) const {
        const double number = hp == mMaxHp ? mCount : std::ceil(hp / std::floor(mMaxHp / mCount));
        return static_cast<int>(std::clamp(number, 0.0, 1e6));
    }
    float percentAt(double hp) const {
        const double size = std::ceil(mMaxHp / mCount);
        const double rest = std::fmod(hp, size);
        return rest == 0 ? 100 : static_cast<float>(rest / size * 100);
    }

private:
    double mMaxHp = 1;
    double mCount = 1;
};

}  // namespace game

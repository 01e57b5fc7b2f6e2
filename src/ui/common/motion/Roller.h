#pragma once

#include <functional>

#include "engine/scene/Scheduler.h"

namespace game {

/// A number that rolls to its new value instead of jumping there: a label's, or a bar's percentage.
/// As a member it ends with its screen.
class Roller {
public:
    /// `show` hears every value on the way, and the target exactly.
    explicit Roller(std::function<void(double value)> show) : mShow(std::move(show)) {}

    /// At once; ends a roll.
    void set(double value);
    /// From where it is now, by so much a second. `arrived` is not called when another roll or
    /// `set` comes first.
    void rollTo(double target, double perSecond, std::function<void()> arrived = {});
    double value() const { return mValue; }

private:
    const std::function<void(double)> mShow;
    engine::Timer mTimer;
    double mValue = 0;
};

}  // namespace game

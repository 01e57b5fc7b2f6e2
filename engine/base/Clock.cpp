/*
 * Measures elapsed time on the steady clock, counted from the moment the SystemClock was made, and
 * takes the date from the system clock, which may jump when somebody sets it.
 */
#include "engine/base/Clock.h"

#include <chrono>

namespace engine {
namespace {

double monotonicSeconds() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration<double>(now).count();
}

}  // namespace

SystemClock::SystemClock() : mStart(monotonicSeconds()) {}

double SystemClock::processClock() {
    return monotonicSeconds() - mStart;
}

std::int64_t SystemClock::wallClock() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::seconds>(now).count();
}

}  // namespace engine

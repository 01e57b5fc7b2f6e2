#include "engine/base/Random.h"

#include <algorithm>

namespace engine {

Random::Random() : mEngine(1) {}

// Drawn by hand and not with the library's distributions, whose results differ between compilers.
std::int64_t Random::whole(std::int64_t one, std::int64_t other) {
    const auto [low, high] = std::minmax(one, other);
    const std::uint64_t range =
        static_cast<std::uint64_t>(high) - static_cast<std::uint64_t>(low) + 1;
    if (range == 0) return static_cast<std::int64_t>(mEngine());
    const std::uint64_t fair = UINT64_MAX - UINT64_MAX % range;
    std::uint64_t drawn = mEngine();
    while (drawn >= fair) drawn = mEngine();
    return static_cast<std::int64_t>(static_cast<std::uint64_t>(low) + drawn % range);
}

double Random::real() {
    return static_cast<double>(mEngine() >> 11) * 0x1.0p-53;
}

}  // namespace engine

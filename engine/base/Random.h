#pragma once

#include <cstdint>
#include <random>

namespace engine {

/// The game's only source of chance. It draws the same numbers in every run unless `main` seeds it
/// anew. Drawing code and particles keep one of their own, so that they change no fight.
class Random {
public:
    Random();
    void seed(std::uint64_t seed) { mEngine.seed(seed); }
    /// A whole number between both bounds, both included, in either order.
    std::int64_t whole(std::int64_t one, std::int64_t other);
    /// A real number from 0 up to but not including 1.
    double real();

private:
    std::mt19937_64 mEngine;
};

}  // namespace engine

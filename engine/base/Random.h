#pragma once

#include <cstdint>
#include <iterator>
#include <random>
#include <vector>

#include "engine/base/Errors.h"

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
    /// One of the list, which holds at least one. A copy, for the list may be a passing one.
    template <class T>
    T oneOf(const std::vector<T>& list) {
        check(!list.empty(), "oneOf: the list is empty");
        return list[whole(0, std::ssize(list) - 1)];
    }

private:
    std::mt19937_64 mEngine;
};

}  // namespace engine

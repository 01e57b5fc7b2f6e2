#pragma once

#include <cstdint>
#include <utility>

namespace game {

/// The whole number that stands in a message, or its key, as an int. One that an int cannot hold is
/// none of ours and reads as `otherwise`, rather than as some other id.
template <class Source>
int whole(const Source& source, int otherwise = 0) {
    const std::int64_t number = source.whole(otherwise);
    return std::in_range<int>(number) ? static_cast<int>(number) : otherwise;
}

}  // namespace game

#pragma once

// How numbers are read from messages. Each reader takes a value or a key and has a range, so that
// whatever a server sends, the arithmetic of a handler cannot overflow:
//
//     whole(p["item_id"])             an id, a level, a kind
//     p["time"].whole()               a moment, a player's id, a signed change: 64 bits
//     wholeIn(p["state"], 0, 2)       one of a few, or none
//     indexIn(p["seat"], seats)       a place in a list, or none
//     amountOf(p["price"]) * countOf(p["num"])

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <optional>

namespace game {

/// Two such numbers add up in an int and multiply in 64 bits. The calendar's seconds are larger.
inline constexpr int LargestWhole = 1'000'000'000;
/// The largest amount times the largest count fits into 64 bits, nine times over.
inline constexpr std::int64_t LargestAmount = 1'000'000'000'000;
inline constexpr int LargestCount = 1'000'000;

/// The whole number if it lies in the range, both ends included; none for any other or no number.
template <class Source>
std::optional<int> wholeIn(const Source& source, int least, int most) {
    const std::int64_t number = source.whole(std::int64_t{least} - 1);
    if (number < least || number > most) return std::nullopt;
    return static_cast<int>(number);
}

/// The whole number as an int. One beyond `LargestWhole`, to either side, is none of ours and reads
/// as `otherwise`, rather than as some other id.
template <class Source>
int whole(const Source& source, int otherwise = 0) {
    return wholeIn(source, -LargestWhole, LargestWhole).value_or(otherwise);
}

/// Messages count from 1: the index, from 0, of that place in `list`; none if it has no such place.
template <class Source, class List>
std::optional<std::size_t> indexIn(const Source& source, const List& list) {
    const std::int64_t place = source.whole();
    if (place < 1 || place > std::ssize(list)) return std::nullopt;
    return static_cast<std::size_t>(place - 1);
}

/// Money, experience, damage: brought into the range from 0 to `most`.
template <class Source>
std::int64_t amountOf(const Source& source, std::int64_t most = LargestAmount) {
    return std::clamp<std::int64_t>(source.whole(), 0, most);
}

/// Pieces or times: brought into the range from 0 to `most`.
template <class Source>
int countOf(const Source& source, int most = LargestCount) {
    return static_cast<int>(amountOf(source, most));
}

}  // namespace game

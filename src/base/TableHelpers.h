#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/Random.h"
#include "engine/base/Services.h"

namespace game {

/// Appends every item of `more` that `list` does not hold yet, in order.
template <class T>
void tableConcatTable(std::vector<T>& list, const std::vector<T>& more) {
    for (const T& item : more) {
        if (std::find(list.begin(), list.end(), item) == list.end()) list.push_back(item);
    }
}

/// Mixes a list with the game's source of chance: each place swaps with any place, itself included.
template <class T>
void messATable(std::vector<T>& list) {
    const auto last = static_cast<std::int64_t>(list.size()) - 1;
    for (T& item : list) std::swap(item, list[engine::the<engine::Random>().whole(0, last)]);
}

}  // namespace game

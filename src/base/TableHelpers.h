#pragma once

#include <algorithm>
#include <initializer_list>
#include <utility>
#include <vector>

#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "engine/data/Value.h"

namespace game {

/// Whether `value` stands among the items 1, 2, 3 ... of `list`, up to its first gap.
bool isExistInTable(const engine::Value& list, const engine::Value& value);
/// One new list of all the items, list after list.
engine::Value getArrayByArrayTables(std::initializer_list<engine::Value> lists);
/// Frames into seconds and the like: a number times `factor`; a list with every number scaled, or
/// with the first number of each of its lists. Nothing for anything else.
engine::Value formatFrameTimeAbout(const engine::Value& frames, double factor = 0.1);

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

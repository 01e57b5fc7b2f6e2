#pragma once

#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Random.h"
#include "engine/base/Services.h"

namespace game {

// The draws that minds make.

/// Each as likely as the other; an empty one for none.
template <class T>
T anyOneOf(const std::vector<T>& things) {
    if (things.size() < 2) return things.empty() ? T{} : things.front();
    return things[engine::the<engine::Random>().whole(0, std::ssize(things) - 1)];
}

/// A point in one of the areas that lie at `anchor`, every point as likely as any other.
engine::Point getRandomPos(const std::vector<engine::Rect>& areas, engine::Point anchor);

}  // namespace game

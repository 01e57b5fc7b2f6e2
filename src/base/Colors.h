#pragma once

#include "engine/base/Geometry.h"

namespace game {

/// The colours of texts: a need that is met is white or green, one that is not is red.
namespace colors {
constexpr engine::Color White{255, 255, 255};
constexpr engine::Color Black{0, 0, 0};
constexpr engine::Color Grey{110, 110, 110};
constexpr engine::Color Yellow{255, 255, 0};
constexpr engine::Color Red{255, 0, 0};
constexpr engine::Color Green{0, 255, 0};
constexpr engine::Color Gold{250, 193, 9};
/// The titles of tabs that are not chosen, and what lies in the dark.
constexpr engine::Color Dim{128, 128, 128};
/// Headings and captions.
constexpr engine::Color OldGold{218, 165, 32};
}  // namespace colors

}  // namespace game

#pragma once

#include <functional>
#include <string>

#include "src/ui/stack/UIScreenLock.h"

namespace game {

/// Celebrates a new button: the scene darkens and takes no touch while the button's picture shows
/// in a burst of light and flies to its place. Each effect is its own lock, so two may overlap.
class UnlockEffect : public UIScreenLock {
public:
    static constexpr int ZOrder = 1001;

    /// Without a `target` the picture stays in the middle. `ended` is called when the effect has
    /// left, and never if its scene ends first.
    UnlockEffect(const std::string& picture, engine::Node* target, std::function<void()> ended);
};

}  // namespace game

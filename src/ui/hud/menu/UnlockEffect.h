#pragma once

#include <functional>
#include <string>

#include "src/ui/stack/UIScreenLock.h"

namespace game {

/// Celebrates a new button: the scene darkens while the button's picture shows in a burst of light
/// and flies to its place. Rewards and power that the same deed has brought come first. The scene
/// takes no touch meanwhile. Each effect is its own lock, so two may overlap.
class UnlockEffect : public UIScreenLock {
public:
    /// Just below the rewards.
    static constexpr int ZOrder = 999;

    /// Without a `target` the picture stays in the middle. One that follows another keeps the scene
    /// dark. `ended` is called when the effect has left, and never if its scene ends first.
    UnlockEffect(std::string picture, engine::Node* target, bool isNext,
                 std::function<void()> ended);

private:
    void awaitTurn(bool isAlone);
    void play(bool isAlone);

    const std::string mPicture;
    const engine::Weak<engine::Node> mTarget;
    const std::function<void()> mEnded;
};

}  // namespace game

#pragma once

#include <functional>
#include <string>

#include "src/ui/stack/UIScreenLock.h"

namespace game {

/// Celebrates a new button: the scene darkens and takes no touch while the button's picture shows
/// in a burst of light and flies to its place. What the same deed has brought besides, rewards and
/// power, has its moment first. Each effect is its own lock, so two may overlap.
class UnlockEffect : public UIScreenLock {
public:
    static constexpr int ZOrder = 1001;

    /// Without a `target` the picture stays in the middle. `ended` is called when the effect has
    /// left, and never if its scene ends first.
    UnlockEffect(std::string picture, engine::Node* target, std::function<void()> ended);

protected:
    void onEnter() override { waitForTurn(0); }

private:
    void waitForTurn(double waited);
    void play();

    const std::string mPicture;
    const engine::Weak<engine::Node> mTarget;
    const std::function<void()> mEnded;
};

}  // namespace game

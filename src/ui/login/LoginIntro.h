#pragma once

#include <functional>
#include <memory>

#include "engine/armature/Armature.h"

namespace game {

/// What the login screen opens with: a flash, and the game's name behind it. The figure's frames
/// say when the name appears and when the screen's own widgets may follow.
class LoginIntro : public engine::Node {
public:
    /// How long a cue of the figure is awaited: it may be a downloaded one that never gives it.
    static constexpr double CueSeconds = 5;

    /// The start button's movements are in the same figure. None when it cannot be loaded.
    static std::shared_ptr<engine::Armature> createFigure();

    /// Calls `reveal` once, also when the figure is missing or keeps silent.
    void play(std::function<void()> reveal);

private:
    void playFigures();
    void skip();
    void showTitle();
    void end();

    std::function<void()> mReveal;
    bool mHasTitle = false;
};

}  // namespace game

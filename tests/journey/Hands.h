#pragma once

#include <functional>
#include <set>
#include <stdexcept>
#include <string>

#include "engine/play/PlayerScript.h"
#include "tests/play/PracticeGame.h"

namespace journey {

/// The player does not know how to go on.
struct Stuck : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// All that the player does to the game goes through here: taps, keys and waiting. A tap takes as
/// long as a person's does, so that the minutes are about those of somebody who knows his way.
/// Each step waits for what loads in the background, so the same deeds bring the same game.
class Hands {
public:
    explicit Hands(PracticeGame& game);

    /// See docs/player-scripts.md. A line that can't be followed has him stuck.
    void follow(const std::string& script);

    void tap(engine::Point place);
    void tap(const engine::Node& widget);
    /// Waits a little for a widget of that name in front; without one he is stuck.
    void tap(const std::string& name);
    bool tapIfThere(const std::string& name);
    /// Says yes to the question that is open, if there is one.
    bool agree();
    /// Leaves the screen on top by its own button.
    void closeScreen();
    /// Shows the next rows of a list.
    void scroll(const std::string& list);

    void press(char key);
    /// Holds the keys that lead that way, and lets go of the others.
    void steer(engine::Point way);
    /// A stride that way; round whatever stands there, when he has been held up for a while.
    void walk(engine::Point way);
    void walkTowards(engine::Point place);

    void wait(double seconds);
    bool waitUntil(const std::function<bool()>& isSo, double seconds = 5);
    /// He is stuck, once, when so many more seconds have passed.
    void allow(double seconds) { mLastSecond = this->seconds() + seconds; }
    /// How long he has played.
    double seconds() const;

    /// Is called after every step.
    std::function<void()> onStep;

private:
    void afterStep();

    PracticeGame& mGame;
    engine::PlayerScript mScript;
    std::set<char> mHeld;
    int mVainStrides = 0;
    int mDetours = 0;
    long mSteps = 0;
    double mLastSecond = HUGE_VAL;
};

}  // namespace journey

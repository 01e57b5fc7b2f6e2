#pragma once

#include <optional>

#include "src/base/Parabola.h"

namespace game {

/// A hop driven by a push, its angle and gravity instead of a height and a distance. It ends with
/// the first landing; `lastHandler` bounces on with less force.
class ParabolaG {
public:
    struct Push {
        int direction = 1;
        double force = 0;
        /// Degrees above the ground.
        double angle = 0;
        double maxMove = 0;
        double minMove = 0;
        double gravity = 0.98;
    };

    /// Both outlive the hop.
    ParabolaG(engine::Node& node, Parabola::Hopper& hopper) : mNode(node), mHopper(hopper) {}

    /// Nothing happens without force or angle.
    void start(const Push& push);
    void lastHandler();
    /// One frame. Tells the state after it.
    Parabola::Statue roleRun();
    void pause() { mPaused = true; }
    void resume() { mPaused = false; }
    bool isRun() const { return mStatue != Parabola::NONE && mStatue != Parabola::LASTEND; }

private:
    void setStatue(Parabola::Statue statue);

    engine::Node& mNode;
    Parabola::Hopper& mHopper;
    Push mPush;
    Parabola::Statue mStatue = Parabola::NONE;
    bool mPaused = false;
    double mFall = 0;
    std::optional<float> mGround;
};

}  // namespace game

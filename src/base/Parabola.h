#pragma once

#include "engine/base/Geometry.h"

namespace engine {
class Node;
}

namespace game {

/// Moves a node along a parabolic hop, one step a frame, and then along a smaller second one unless
/// told otherwise. It slows while rising and speeds up again while falling. Damage numbers fly so.
class Parabola {
public:
    enum Statue { NONE = 0, START = 1, UP = 2, HIGH = 3, DOWN = 4, FIRSTEND = 5, LASTEND = 6 };

    /// What the moved node may add to the hop.
    class Hopper {
    public:
        virtual ~Hopper() = default;
        virtual void playUp() {}
        virtual void playDown() {}
        virtual void playParabolaEnd() {}
        /// Whether the hop may take it there; a role is not carried into walls.
        virtual bool isValidPoint(engine::Point) { return true; }
    };

    struct Hop {
        /// Below 0 the hop goes to the left.
        int direction = 1;
        /// 0 and -1 hop on the spot, along the curve of a 300 or an 80 pixels wide hop.
        double distance = 0;
        double high = 0;
        /// Pixels a frame.
        double speed = 0;
    };

    /// Both outlive the hop.
    Parabola(engine::Node& node, Hopper& hopper);

    void start(Hop hop);
    /// Starts a single hop, unless one is running.
    void lastHandler(const Hop& hop);
    /// One frame. Tells the state after it.
    Statue roleRun();
    void pause() { mPaused = true; }
    void resume() { mPaused = false; }
    bool isRun() const { return mStatue != NONE && mStatue != LASTEND; }
    /// The ground that the hop started from.
    double getOriginY() const;

private:
    void startSecondHop();
    void land();
    void setStatue(Statue statue);

    engine::Node& mNode;
    Hopper& mHopper;
    Hop mHop;
    Statue mStatue = NONE;
    bool mFirst = true;
    bool mLast = false;
    bool mPaused = false;
    double mGround;
    double mX = 0;
    double mLastY = 0;
    // y = mA (x - mCenterX)^2 + mHighY
    double mA = 0;
    double mCenterX = 0;
    double mHighY = 0;
};

}  // namespace game

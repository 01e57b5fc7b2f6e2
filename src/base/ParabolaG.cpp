/*
 * Throws a node by force and angle: each roleRun adds the upward share of the force to mFall,
 * which gravity lowers frame by frame. The ground is taken at the first start only, so bounces
 * come down to the same height. A landing counts only while sinking.
 */
#include "src/base/ParabolaG.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/scene/Node.h"

namespace game {

namespace {

constexpr double BounceForce = 0.6;

}  // namespace

void ParabolaG::start(const Push& push) {
    if (push.force == 0 || push.angle == 0) return;
    mPush = push;
    mPush.direction = push.direction <= 0 ? -1 : 1;
    mFall = 0;
    mPaused = false;
    if (!mGround) mGround = mNode.y();
    setStatue(Parabola::START);
}

void ParabolaG::lastHandler() {
    Push bounce = mPush;
    // The weaker push is stored in turn, so a force of 10 goes on with 6, then 3.6.
    bounce.force *= BounceForce;
    start(bounce);
}

Parabola::Statue ParabolaG::roleRun() {
    if (!isRun() || mPaused) return mStatue;
    const double angle = mPush.angle * std::numbers::pi / 180;
    // Force 10 at 30 degrees rises by 5, then 4.02, and at gravity 0.98 sinks from the seventh
    // frame on.
    const double rise = mPush.force * std::sin(angle) + mFall;
    mFall -= mPush.gravity;
    const double half = mNode.contentSize().width / 2;
    const double x = mNode.x() + mPush.force * std::cos(angle) * mPush.direction;
    const double held = std::max(std::min(x, mPush.maxMove - half), mPush.minMove - half);
    const double y = mNode.y() + rise;
    if (rise < 0 && y <= *mGround) {
        mNode.setPosition({static_cast<float>(held), *mGround});
        setStatue(Parabola::LASTEND);
        mHopper.playParabolaEnd();
    } else {
        mNode.setPosition({static_cast<float>(held), static_cast<float>(y)});
        setStatue(rise > 0 ? Parabola::UP : Parabola::DOWN);
    }
    return mStatue;
}

void ParabolaG::setStatue(Parabola::Statue statue) {
    if (mStatue == statue) return;
    mStatue = statue;
    if (statue == Parabola::UP) mHopper.playUp();
    if (statue == Parabola::DOWN) mHopper.playDown();
}

}  // namespace game

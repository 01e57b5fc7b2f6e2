/*
 * Steps a node along a curve whose height follows from mX, a running x of its own. start lays out
 * the curve, each roleRun moves on by the current speed, and land turns the first landing into a
 * second hop or ends the whole. mLast marks the closing hop, mFirst that the next start takes the
 * ground anew.
 */
#include "src/base/Parabola.h"

#include <cmath>

#include "engine/scene/Node.h"

namespace game {

namespace {

constexpr double SecondDistance = 100;
constexpr double SecondHigh = 50;
constexpr double Drag = 0.98;

}  // namespace

Parabola::Parabola(engine::Node& node, Hopper& hopper)
    : mNode(node), mHopper(hopper), mGround(node.y()) {}

void Parabola::start(Hop hop) {
    if (hop.direction < 0) {
        hop.speed = -std::abs(hop.speed);
        if (hop.distance > 0) hop.distance = -hop.distance;
    }
    double span = hop.distance;
    if (hop.distance == 0) span = 300;
    if (hop.distance == -1) {
        span = 80;
        hop.distance = 0;
    }
    mHop = hop;
    mX = mNode.x();
    mLastY = mNode.y();
    mPaused = false;
    if (mFirst) {
        mGround = mNode.y();
        mFirst = false;
    }
    mCenterX = mX + span / 2;
    mHighY = mNode.y() + hop.high;
    // Makes the curve pass through the start: high 50 over a span of 100 gives -0.02, which at 50
    // from the centre takes away exactly 50.
    mA = -hop.high / (span * span / 4);
    setStatue(START);
}

void Parabola::lastHandler(const Hop& hop) {
    if (isRun()) return;
    mStatue = FIRSTEND;
    mLast = true;
    mFirst = true;
    start(hop);
}

Parabola::Statue Parabola::roleRun() {
    if (!isRun() || mPaused || mStatue == FIRSTEND) return mStatue;
    mX += mHop.speed;
    const double y = mA * (mX - mCenterX) * (mX - mCenterX) + mHighY;
    if (mHop.distance != 0) {
        const engine::Point next{static_cast<float>(mX), mNode.y()};
        // Where the hopper refuses, the node keeps its x while mX and the height go on.
        if (mHopper.isValidPoint(next)) mNode.setPosition(next);
    }
    if (y <= mGround) {
        land();
    } else if (y >= mHighY - 1) {
        setStatue(HIGH);
        mNode.setY(static_cast<float>(mHighY));
    } else {
        mNode.setY(static_cast<float>(y));
        const bool rising = y > mLastY;
        mHop.speed = rising ? mHop.speed * Drag : mHop.speed / Drag;
        setStatue(rising ? UP : DOWN);
        mLastY = y;
    }
    return mStatue;
}

double Parabola::getOriginY() const {
    return mGround > 0 ? mGround : mNode.y();
}

void Parabola::startSecondHop() {
    mStatue = FIRSTEND;
    mLast = true;
    const double distance = mHop.distance == 0 ? -1 : SecondDistance;
    start({mHop.direction, distance, SecondHigh, mHop.speed});
}

void Parabola::land() {
    mNode.setY(static_cast<float>(mGround));
    if (mStatue != DOWN) return;
    if (!mLast) {
        startSecondHop();
        return;
    }
    // All is reset before the hopper hears of the end, so that it may start the next hop from
    // there.
    mFirst = true;
    mLast = false;
    setStatue(LASTEND);
    mHopper.playParabolaEnd();
}

void Parabola::setStatue(Statue statue) {
    if (mStatue == statue) return;
    mStatue = statue;
    if (statue == UP && !mLast) mHopper.playUp();
    // The closing hop calls playDown as it rises and nothing as it falls.
    if (statue == UP && mLast) mHopper.playDown();
    if (statue == DOWN && !mLast) mHopper.playDown();
}

}  // namespace game

/*
 * Throws a label along a random arc, then fades it out and removes it. startParabola sets the arc
 * going and update drives it step by step; the flight ends through playParabolaEnd, called by
 * update once FLYTIME is reached or through the Hopper interface.
 */
#include "src/world/entity/FlyBloodSprite.h"

#include <utility>

#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "engine/scene/Actions.h"

namespace act = engine::act;

namespace game {

namespace {

constexpr double NumberFadeSeconds = 0.2;

}  // namespace

FlyBloodSprite::FlyBloodSprite(std::shared_ptr<engine::Node> label, bool isToTheLeft)
    : mParabola(*this, *this), mSense(isToTheLeft ? -1 : 1) {
    setCascading(true);
    addChild(std::move(label));
}

void FlyBloodSprite::startParabola() {
    const auto draw = [](int least, int most) {
        return static_cast<double>(engine::the<engine::Random>().whole(least, most));
    };
    mParabola.lastHandler({.direction = mSense,
                           .distance = draw(200, 500),
                           .high = draw(80, 200),
                           .speed = draw(6, 10)});
}

void FlyBloodSprite::update(double seconds) {
    mFlown += seconds;
    if (mFlown >= FLYTIME) {
        playParabolaEnd();
    } else {
        mParabola.roleRun();
    }
}

void FlyBloodSprite::playParabolaEnd() {
    // Both ways of ending may come, and update calls again on each step after 0.8 seconds; only
    // the first call may start the fade.
    if (std::exchange(mIsEnding, true)) return;
    mParabola.pause();
    runAction(act::sequence(act::fadeOut(NumberFadeSeconds), act::removeSelf()));
}

}  // namespace game

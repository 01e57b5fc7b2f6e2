/*
 * Plays the slow motion as one tagged sequence of actions on the map's layers: streaks and camera
 * to the blow, four paces of time, camera back, time restored. `mIsRunning` is set when the
 * sequence is started and cleared in `end`, which both the last phase and `stop` go through. The
 * time scale belongs to the whole game, so no way out may bypass `end`.
 */
#include "src/world/scene/SlowMotion.h"

#include <utility>
#include <vector>

#include "engine/scene/Actions.h"
#include "src/state/followers/SceneFollowers.h"
#include "src/world/entity/Entity.h"
#include "src/world/resources/Figures.h"
#include "src/world/resources/SceneResources.h"
#include "src/world/scene/MapScene.h"
#include "src/world/scene/SceneMgr.h"

namespace game {

using namespace engine;

namespace {

/// Each lasts one real second, which is as many seconds of the game as it says.
constexpr double SlowTimeScales[] = {0.1, 0.2, 0.5, 0.8};
constexpr double SecondsToVictim = 0.02;
constexpr double SecondsBackToHero = 0.2;
constexpr double SecondsOfReturn = 0.15;

constexpr const char* StreaksFile = "res/effect/13030085/13030085.export";
/// Above the map and below the HUD.
constexpr int StreaksZ = 1;
constexpr float BlowHeight = 90;
constexpr int SlowMotionTag = 2;
/// In real time, whatever the game's time does.
constexpr double StreaksSpeed = 0.5;

}  // namespace

// A cut-scene is asked about first, before the flag is set; otherwise the flag would stay up with
// no sequence to clear it. The place is copied because the phases run later, when the victim may
// be gone.
void SlowMotion::slowPlay(const Entity& victim) {
    if (isPlotOn()) return;
    if (std::exchange(mIsRunning, true)) return;
    mPlace = victim.position();
    std::vector<ActionPtr> phases{act::call([this] {
        begin();
        mMap.camera().bindViewToPoint(mPlace, SecondsToVictim);
    })};
    // The waits are in game time: at a scale of 0.1 a wait of 0.1 takes one real second, at 0.8 a
    // wait of 0.8 does too. In all, 1.6 seconds of the game fill four real ones.
    for (const double scale : SlowTimeScales) {
        phases.push_back(act::call([this, scale] { setPace(scale); }));
        phases.push_back(act::wait(scale));
    }
    phases.push_back(act::call([this] { turnBack(); }));
    phases.push_back(act::wait(SecondsOfReturn));
    phases.push_back(act::call([this] { end(); }));
    mMap.layers().runAction(act::sequence(std::move(phases)), SlowMotionTag);
}

void SlowMotion::update() {
    if (!mIsRunning) return;
    // The streaks don't lie on the stage, so their place is worked out anew each step as the
    // camera moves.
    if (mStreaks) mStreaks->setPosition(mMap.stage().toWorld(mPlace + Point{0, BlowHeight}));
    if (SceneMgr::isEndOfFightShown()) stop();
}

// The sequence goes first, or its next phase would slow the time again after `end` has restored
// it.
void SlowMotion::stop() {
    if (!mIsRunning) return;
    mMap.layers().stopAction(SlowMotionTag);
    mMap.bindViewToCurrentPlayer();
    end();
}

// Without the armature the slow motion runs all the same, just without streaks; hence the checks
// of `mStreaks` elsewhere.
void SlowMotion::begin() {
    const auto streaks = createArmature(StreaksFile, SceneResources::SlowMotionStreaks);
    if (!streaks) return;
    mStreaks = mMap.add(streaks, StreaksZ);
    streaks->play(0, Armature::Loop::Forever);
}

// Dividing by the scale cancels it: at 0.1 the streaks get speed 5, at 0.8 they get 0.625, and
// both come to 0.5 in real time.
void SlowMotion::setPace(double timeScale) {
    the<Director>().setTimeScale(timeScale);
    if (mStreaks) mStreaks->setSpeed(StreaksSpeed / timeScale);
}

void SlowMotion::turnBack() {
    mMap.bindViewToCurrentPlayer(SecondsBackToHero);
    if (mStreaks) mStreaks->setSpeed(1);
}

void SlowMotion::end() {
    if (mStreaks) mStreaks->removeNextStep();
    the<Director>().setTimeScale(1);
    mIsRunning = false;
}

}  // namespace game

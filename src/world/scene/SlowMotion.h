#pragma once

#include "engine/armature/Armature.h"

namespace game {

class Entity;
class MapScene;

/// The slow motion of a killing blow: the camera jumps to the victim, time drops to a tenth and
/// picks up again over four seconds, with streaks around the blow. It belongs to one map, lies
/// under its HUD, and ends at once for a cut-scene and when the fight's end is shown; whoever
/// replaces the map has to set the time right.
class SlowMotion {
public:
    explicit SlowMotion(MapScene& map) : mMap(map) {}

    /// Does nothing while one is running.
    void slowPlay(const Entity& victim);
    bool isInSlowCamera() const { return mIsRunning; }
    /// Once a step.
    void update();
    /// Ends it before its time, for whoever needs the camera and the pace.
    void stop();

private:
    void begin();
    void setPace(double timeScale);
    void turnBack();
    void end();

    MapScene& mMap;
    bool mIsRunning = false;
    /// Of the blow, on the ground.
    engine::Point mPlace;
    engine::Weak<engine::Armature> mStreaks;
};

}  // namespace game

#pragma once

#include "engine/armature/Armature.h"

namespace game {

class Entity;
class MapScene;

/// The slow motion of a killing blow: the camera jumps to the victim, time drops to a tenth and
/// picks up again over four seconds. It belongs to one map; whoever replaces the map has to set
/// the time right.
class SlowMotion {
public:
    explicit SlowMotion(MapScene& map) : mMap(map) {}

    /// Does nothing while one is running.
    void slowPlay(const Entity& victim);
    bool isInSlowCamera() const { return mIsRunning; }

private:
    void begin();
    void setPace(double timeScale);
    void turnBack();
    void end();

    MapScene& mMap;
    bool mIsRunning = false;
    engine::Weak<engine::Armature> mStreaks;
};

}  // namespace game

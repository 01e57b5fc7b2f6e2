#pragma once

#include <string>

#include "engine/armature/Armature.h"

namespace game {

class MapScene;

/// The arrow that leads to an open door: at the edge of the picture on whose side the door lies,
/// and over the door once it is in sight. What it looks like stands in the scene's row; without one
/// there is none.
class DoorArrow {
public:
    explicit DoorArrow(MapScene& map) : mMap(map) {}

    /// From now on to this one, whose place on the map is fixed.
    void leadTo(engine::Point door);
    /// One step: the picture may have moved.
    void update();

private:
    void load();

    MapScene& mMap;
    engine::Point mDoor;
    bool mIsWanted = false;
    engine::Weak<engine::Armature> mFigure;
};

}  // namespace game

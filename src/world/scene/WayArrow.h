#pragma once

#include <optional>

#include "engine/armature/Armature.h"

namespace game {

class MapScene;

/// The arrow that says where a fight goes on: at an open door, or else at the nearest enemy once
/// none has been in sight for a while. It stands at the edge of the picture on whose side that
/// lies, and over the door once it is in sight. The scene's row says what it looks like; without
/// that, none leads to its doors.
class WayArrow {
public:
    explicit WayArrow(MapScene& map) : mMap(map) {}

    /// From now on to this one, whose place on the map is fixed.
    void leadTo(engine::Point door);
    /// One step: the picture may have moved.
    void update();

private:
    /// The nearest one's place, as long as the player has to look for it.
    std::optional<engine::Point> lostEnemy();
    void load();
    void pointAt(engine::Point goal);

    MapScene& mMap;
    std::optional<engine::Point> mDoor;
    int mStepsAlone = 0;
    bool mIsWanted = false;
    engine::Weak<engine::Armature> mFigure;
};

}  // namespace game

#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/base/Geometry.h"
#include "src/world/ground/Tile.h"
#include "src/world/scene/WayArrow.h"

namespace game {

class Door;
class MapScene;
struct DoorPlace;
struct DoorRow;

/// The doors of a map: which are open, and what happens to a hero who comes into one. He fades, and
/// then is taken to the next map or asked where he wants to go.
class TransferDoors {
public:
    /// `places` is part of a table row.
    TransferDoors(MapScene& map, const std::vector<DoorPlace>& places);

    /// Puts them on the ground, shut.
    void addDoors();
    /// Opens those of them that the map has, and has the arrow lead to the first.
    void activeDoors(const std::vector<int>& doorIds);

    std::optional<int> getTransferDoorId(Tile tile) const;
    /// The middle of a tile that sets this door off.
    std::optional<engine::Point> getPointByDoorId(int doorId) const;

    /// One step. A door acts once for each time that the hero comes into it, at whatever speed, and
    /// after a door to another map no other does. A walk to a quest's goal crosses other chapters'
    /// doors unnoticed.
    void update();
    /// The hero is sent to this door: it acts also if he has not stepped out of it since.
    void actAgain(int doorId);
    /// The server will not let him through: he may step out and try again. If he stays, which is
    /// all that auto-fight can do, the door tries by itself after a while.
    void onChangeRefused();

private:
    enum class State { Armed, WaitsForHeroToStepOut, LeadsAway };

    Door* getDoor(int doorId) const;
    void checkTransferDoorEvent(Tile tile);
    void showCurPlayerTransferEffect(const DoorRow& door);
    static void pass(const DoorRow& door);

    MapScene& mMap;
    const std::vector<DoorPlace>& mPlaces;
    std::map<Tile, int> mDoorOfTile;
    State mState = State::Armed;
    std::optional<engine::Point> mLastPlace;
    WayArrow mArrow{mMap};
};

}  // namespace game

#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/base/Geometry.h"
#include "src/world/ground/Tile.h"

namespace game {

class Door;
class MapScene;
struct DoorPlace;
struct DoorRow;

/// The doors of a map: which are open, and what happens to a hero who stands in one. He fades, and
/// then is taken to the next map or asked where he wants to go.
class TransferDoors {
public:
    /// `places` is part of a table row.
    TransferDoors(MapScene& map, const std::vector<DoorPlace>& places);

    /// Puts them on the ground, shut.
    void addDoors();
    /// Opens those of them that the map has, and shows the arrow that points the way.
    void activeDoors(const std::vector<int>& doorIds);

    std::optional<int> getTransferDoorId(Tile tile) const;
    /// The middle of a tile that sets this door off.
    std::optional<engine::Point> getPointByDoorId(int doorId) const;

    /// The hero stands on this tile. A door acts once for each time that he steps into it, and
    /// after a door to another map no other does. A walk to a quest's goal crosses other chapters'
    /// doors unnoticed.
    void checkTransferDoorEvent(Tile tile);
    /// The hero is sent to this door: it acts also if he has not stepped out of it since.
    void actAgain(int doorId);
    /// The server will not let him through: he may step out and try again.
    void onChangeRefused();

private:
    enum class State { Armed, WaitsForHeroToStepOut, LeadsAway };

    Door* getDoor(int doorId) const;
    void showArrow();
    void showCurPlayerTransferEffect(const DoorRow& door);
    static void pass(const DoorRow& door);

    MapScene& mMap;
    const std::vector<DoorPlace>& mPlaces;
    std::map<Tile, int> mDoorOfTile;
    State mState = State::Armed;
};

}  // namespace game

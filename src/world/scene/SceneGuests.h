#pragma once

#include <optional>
#include <vector>

#include "src/base/Follower.h"
#include "src/tables/Tables.h"

namespace game {

// Those of the later rooms who have a say in a scene. Each is asked with `follower<T>()`, and a
// scene does well without any of them. The guide is asked by heroes too, see `FightGuide`, and
// cut-scenes by the state floor, see `Plots`.

/// Who walks the hero to the goal of a quest, from town to town if need be.
class WayFinder {
public:
    virtual ~WayFinder() = default;
    /// The scene that holds the goal; none while no way is being found.
    virtual std::optional<int> targetSceneId() const = 0;
    /// The hero walks by himself, and not for the sake of this door.
    virtual bool leadsPast(const DoorRow& door) const = 0;
    /// The hero has come to the door of these chapters.
    virtual void doorToTarget(const std::vector<int>& chapters) = 0;
    /// The people of the scene are there: the way may go on.
    virtual void autoCheckFindWay() = 0;
    /// The hero has been stopped on his way, also to another town: he sets out again.
    virtual void setOutAgain() = 0;
    /// The player has steered by himself: the walk and its goal are given up.
    virtual void changeTask() = 0;
};

/// Who runs the fight of two heroes.
class ArenaFight {
public:
    virtual ~ArenaFight() = default;
    /// Every step of an arena scene.
    virtual void updateRival(float seconds) = 0;
    /// At every change of scene and at logout.
    virtual void destroy() = 0;
};

}  // namespace game

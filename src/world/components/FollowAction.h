#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/scene/Scheduler.h"

namespace game {

class Entity;

/// The flight of a projectile that seeks its enemies. It flies straight until one is near, and then
/// chases him in short steps. The flight rests during a hit-stop, but its time runs on, so it
/// always comes to an end.
class FollowAction {
public:
    struct Search {
        /// The straight flight, whose time is that of the whole.
        double duration = 0;
        engine::Point moveBy;
        double radius = 120;
        /// How much faster it chases than it flies.
        double speedAddRatio = 2;
    };
    /// Somebody to chase from the start.
    struct Quarry {
        std::string entityId;
        double speed = 0;
        /// So near it has arrived, and stops.
        std::optional<double> collideRadius{};
        std::function<void()> onCollide{};
    };

    /// `onEnd` is called when its time is over.
    FollowAction(Entity& projectile, Search search, std::function<void()> onEnd);

    void start();
    void start(Quarry quarry);
    /// Leaves that one alone from now on: flies on the way it came and looks for another.
    void startFindNextEntity(const std::string& finishedId);
    /// No more searching, and no end.
    void stop();

private:
    void startLife();
    void flyAndSearch(engine::Point offset);
    void findEntity();
    void moveToEntity();
    void stepBy(engine::Point step);

    Entity& mProjectile;
    const Search mSearch;
    const std::function<void()> mOnEnd;
    Quarry mQuarry;
    std::set<std::string> mFinished;
    /// Of the last step of a chase.
    std::optional<engine::Point> mDirection;
    engine::Timer mLife;
    engine::Timer mFind;
};

}  // namespace game

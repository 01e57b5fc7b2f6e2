#pragma once

#include <memory>

#include "src/world/role/Minds.h"

namespace engine {
class Node;
}

namespace game {

class Stage;

/// As long as it lives, everybody on the stage stands still, nobody thinks, and nothing lies
/// between the fight and the eye.
class WorldFreeze {
public:
    WorldFreeze(Stage& stage, bool includesPlayer);
    ~WorldFreeze();
    WorldFreeze(const WorldFreeze&) = delete;
    WorldFreeze& operator=(const WorldFreeze&) = delete;

private:
    Stage& mStage;
    /// Gone when the stage is being taken apart, and has nothing left to thaw.
    std::weak_ptr<engine::Node> mGround;
    Minds::Hold mMinds;
};

}  // namespace game

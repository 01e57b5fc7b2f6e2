#pragma once

#include "src/world/role/Actor.h"

namespace game {

/// A figure of a cut-scene that can be driven like a role, but takes no part in any fight. It has
/// no state until somebody turns it to one.
class PlotEntity : public Actor {
public:
    using Actor::Actor;

    Moved update(float seconds) override;

protected:
    void onEnter() override;
};

}  // namespace game

#pragma once

#include "engine/scene/Director.h"

namespace game {

/// The first thing a player sees: the maker's logo, once. Then come the newer resources and the
/// game.
class UILogoShow : public engine::Node {
public:
    static void create();

protected:
    void onEnter() override;

private:
    void handOver();

    bool mHasHandedOver = false;
};

}  // namespace game

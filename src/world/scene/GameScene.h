#pragma once

#include "engine/scene/Director.h"

namespace game {

/// A scene of the game: a map, or the empty one behind the login and the loading screens.
class GameScene : public engine::Scene {
public:
    /// The scene type of an empty scene.
    static constexpr int NoType = -1;

    explicit GameScene(int type = NoType) : sceneType(type) {}

    const int sceneType;
    /// The HUD and the layer of floating notices, when the scene has them.
    engine::Weak<engine::Node> uiMain;
    engine::Weak<engine::Node> tipsLayer;
};

}  // namespace game

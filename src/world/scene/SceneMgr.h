#pragma once

#include <memory>

#include "engine/data/Value.h"
#include "src/world/scene/GameScene.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

/// Switches scenes. The game server decides every change; the client follows: an empty scene with
/// the loading screen, then the resources, then word to the server that it is ready.
class SceneMgr : public engine::Owner {
public:
    /// Shows the first empty scene in place of whatever ran during the start.
    void init() { runEmptyScene(); }
    void registerMsg();

    /// The current scene; never absent after `init`.
    GameScene* getScene() const;
    /// A scene without a map, with its notices, replaces the running one.
    void runEmptyScene();

    /// Asks the server for another map.
    void switchTo(int mapId);
    /// The server's answer to any request for another map.
    void switchCallback(const engine::Value& message);
    /// The server sends the player to a map.
    void enter(const engine::Value& message);

    /// The map that is being entered, -1 before the first.
    int aimSceneId = -1;

private:
    void switchToLoadingScene();
    void onProgress(double percent);
};

}  // namespace game

#pragma once

#include <memory>

#include "engine/data/Value.h"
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

/// What the screens do for a scene.
class SceneScreens {
public:
    virtual ~SceneScreens() = default;
    virtual void initTipsLayer(GameScene& scene) = 0;
    /// Shows the loading screen in place of all others.
    virtual void openLoading() = 0;
    virtual void setLoadingPercent(double percent) = 0;
};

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

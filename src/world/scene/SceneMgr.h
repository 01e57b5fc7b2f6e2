#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Value.h"
#include "src/base/global.h"
#include "src/world/entity/EntityIds.h"
#include "src/world/scene/GameScene.h"

namespace game {

class Entity;
class MapScene;
class Npc;
class Player;
struct SceneCast;

/// Switches scenes, and answers for the one that runs. The game server decides every change and
/// the client follows: an empty scene with the loading screen, then the resources, then word to
/// the server that it is ready, and on its answer the map.
///
/// All that belongs to one map is the `MapScene`'s and ends with it. What is asked here is safe to
/// ask at any time: without a map there is nobody, and orders do nothing.
class SceneMgr : public engine::Owner {
public:
    /// Shows the first empty scene in place of whatever ran during the start.
    void init() { runEmptyScene(); }
    /// Its own messages and those of the entities.
    void registerMsg();
    /// Ends all that a fight has set going; at every change of scene and at logout.
    void endFightManagers();

    // Switching
    /// A scene without a map, with its notices, replaces the running one.
    void runEmptyScene();
    /// Asks the server for another map.
    void switchTo(int mapId);
    /// The server's answer to any request for another map.
    void switchCallback(const engine::Value& message);
    /// The server sends the player to a map.
    void enter(const engine::Value& message);
    /// The server has heard that all is loaded, and sends the hero.
    void show(const engine::Value& message);

    // The running scene
    /// Never absent after `init`.
    GameScene* getScene() const;
    /// None while an empty scene runs. It has the camera, the stage and the doors.
    MapScene* getMap() const;
    /// -1 without a map.
    int getSceneId() const;
    std::optional<SceneType> getSceneType() const;
    bool isFightType() const;
    static bool isNewPlayerScene(int mapId);
    bool isNewPlayerScene() const { return isNewPlayerScene(getSceneId()); }
    /// Such a screen can't be closed. It also comes over a town whose hero the server has in a
    /// fight.
    static bool isEndOfFightShown();

    // Who is there
    Player* getCurrentPlayer() const;
    Entity* getEntity(const std::string& entityId) const;
    std::vector<Entity*> getEntitiesByType(ENTITYTYPE type) const;
    Npc* getNpcById(int npcId) const;
    /// The middle of a tile that sets this door off.
    std::optional<engine::Point> getPointByDoorId(int doorId) const;
    /// In towns only.
    void showOrHideOtherPlayers();
    /// The first so many beside the hero, in towns only. They come back when there is room.
    void removeOtherPlayers(int count);

    // What the HUD and the cut-scenes report
    /// The HUD has entered.
    void addUICallback();
    void plotStartPlayCallback();
    /// `kind` is one of those in `Plots`.
    void plotEndPlayCallback(const std::string& kind);

    /// The map that is being entered, -1 before the first.
    int aimSceneId = -1;
    bool isShowOtherPlayer = true;

private:
    void replace(const std::shared_ptr<GameScene>& scene);
    /// Whether the server lets him go on; if not, the door that he stands in can be tried again.
    bool isAllowed(const engine::Value& message) const;
    void switchToLoadingScene(const SceneCast& cast);
    void onProgress(double percent);
    void giveUpScene();
    void beginStory();
    void showHud(bool isShown);

    /// The id of the last request before the present scene.
    std::int64_t mLastIdBefore = 0;
    /// For want of a map, and none has been shown since.
    bool mHasAskedForTown = false;
};

}  // namespace game

#pragma once

#include <memory>
#include <string>

#include "engine/scene/Scheduler.h"
#include "src/base/DrawBoxTool.h"
#include "src/world/scene/GameScene.h"
#include "src/world/scene/MapLayers.h"
#include "src/world/scene/MapStage.h"
#include "src/world/scene/MonsterQueue.h"
#include "src/world/scene/NpcQueue.h"
#include "src/world/scene/PlayerQueue.h"
#include "src/world/scene/SceneCamera.h"
#include "src/world/scene/SlowMotion.h"
#include "src/world/scene/TileAreas.h"
#include "src/world/scene/TransferDoors.h"

namespace game {

/// A town or a dungeon as it runs: its layers, the stage among them, the camera, and the order in
/// which a step moves them. Whatever the server has said of a map is held by the map, so nothing of
/// it can reach the next one.
class MapScene : public GameScene {
public:
    /// With its HUD, and with nobody on it yet. None when the tables or the package lack it.
    static std::shared_ptr<MapScene> create(int sceneId);
    MapScene(const SceneRow& row, const ScenesGridAndDistributeDataRow& groundRow,
             const MapLayout& layout);

    MapStage& stage() { return *mStage; }
    MapLayers& layers() { return *mLayers; }
    SceneCamera& camera() { return mCamera; }
    TransferDoors& doors() { return mDoors; }
    PlayerQueue& players() { return mPlayers; }
    MonsterQueue& monsters() { return mMonsters; }
    NpcQueue& npcs() { return mNpcs; }
    SlowMotion& slowMotion() { return mSlowMotion; }

    /// Those of the map's barriers that cannot be destroyed; the others are the server's.
    void addLocalBarriers();
    /// The server's word on somebody's hit points, with the slow motion of a killing blow. False
    /// when he is not on the ground.
    bool updateEntityHp(ENTITYTYPE type, const HpRecord& record);
    /// Or to his victory, once that is shown. Nothing happens without a hero.
    void bindViewToCurrentPlayer(double seconds = 0);
    /// The hero makes room for this figure, whose file is loaded, and it plays his victory.
    engine::Armature* addVictoryEntity(const std::string& armature);

    const int sceneId;
    /// The copy's result has come: nobody can be steered any more.
    bool ectypeResult = false;
    engine::Weak<engine::Armature> victioryArmature;

protected:
    void onEnterFinished() override;
    void onExitBegins() override;

private:
    void startFightManagers();
    void updateWithHighFrequency(float seconds);
    void updateWithLowFrequency(double seconds);
    void checkLoadEntity();
    void checkGridEvent(double seconds);
    /// Shows his victory beside the result's window.
    void viewVictory(const Player& hero);

    const ScenesGridAndDistributeDataRow& mGroundRow;
    const std::shared_ptr<MapStage> mStage;
    const std::shared_ptr<MapLayers> mLayers;
    SceneCamera mCamera;
    TransferDoors mDoors;
    TileAreas mTileAreas;
    PlayerQueue mPlayers{*this};
    MonsterQueue mMonsters{*this};
    NpcQueue mNpcs{*mStage};
    SlowMotion mSlowMotion{*this};
    DrawBoxTool mBoxes;

    engine::Timer mLowFrequency;
    int mStepsSinceLoad = 0;
    int mNameSteps = 0;
    double mSecondsSinceGridEvent = 0;
};

}  // namespace game

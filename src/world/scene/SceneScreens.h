#pragma once

#include <memory>

#include "engine/scene/Node.h"
#include "src/base/Follower.h"

namespace game {

class GameScene;

/// What the screen stack does for a scene. Plain screens are opened by their type, with these
/// arguments:
///
///     "UITollgate"       {chapters: [ids]}
///     "UIResurgence"     {can_resurgence, cost_money}
///     "UIWorldMap", "UILevelClearing"
class SceneScreens {
public:
    virtual ~SceneScreens() = default;
    /// Clears the windows of the last scene and puts the HUD of its type on this one.
    virtual void initMain(GameScene* scene) = 0;
    virtual void initTipsLayer(GameScene& scene) = 0;
    /// Shows the loading screen in place of all others.
    virtual void openLoading() = 0;
    virtual void setLoadingPercent(double percent) = 0;
    /// Opens the screens that have waited for the next map.
    virtual void openReadyUI() = 0;
};

/// What the heads-up display does for a scene. Asked with `follower<SceneHud>()`; each operation
/// does nothing while the part that it speaks for is not there.
class SceneHud {
public:
    virtual ~SceneHud() = default;
    /// For every scene as it begins to run, an empty one too.
    virtual void addKeyboardLayer(GameScene& scene) = 0;

    /// Applies the auto-fight switch as the player left it; `rebind` when the hero may be a new
    /// figure, which needs a new mind.
    virtual void autoFight(bool rebind) = 0;
    /// Lets go of the stick, if a finger or a key leans on it.
    virtual void releaseStick() = 0;
    /// The hero is the player's to steer from now on: a new figure, or one whose cut-scene is over.
    virtual void handOverHero() = 0;

    /// One more of the server's foes has left the ground.
    virtual void updateMonsterDieCount() = 0;
    /// The barrage begins to count this scene's waves, and hears that a wave is complete.
    virtual void updataBarrageData(int sceneId) = 0;
    virtual void AddCount(int waveTag) = 0;

    /// The notice of new skills, for the scene to show; none when there is no such thing.
    virtual std::shared_ptr<engine::Node> createSkillRemind() = 0;
};

}  // namespace game

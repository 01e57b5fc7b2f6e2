/*
 * Pauses the entities and hides the foreground on construction, and undoes both on destruction
 * while the ground node still lives.
 */
#include "src/world/role/skills/WorldFreeze.h"

#include "src/base/Follower.h"
#include "src/world/entity/Stage.h"

namespace game {

WorldFreeze::WorldFreeze(Stage& stage, bool includesPlayer)
    : mStage(stage), mGround(stage.getGround().weak_from_this()) {
    if (auto* minds = follower<Minds>(); minds && !stage.isPreview()) mMinds = minds->hold();
    stage.pauseAllEntities(true, includesPlayer);
    stage.showForeground(false);
}

WorldFreeze::~WorldFreeze() {
    if (mGround.expired()) return;
    // Releases the player too, even if the constructor had left him moving.
    mStage.pauseAllEntities(false, true);
    mStage.showForeground(true);
}

}  // namespace game

#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scheduler.h"

namespace game {

class StageFloor;

/// Lays out the loot that the server has granted, at the feet of whoever dropped it, and has the
/// hero pick up what he comes near. It is only a show: bag, money and experience follow the
/// server's own messages.
class DropItemMgr : public engine::Owner {
public:
    static constexpr int MostDropsOfAPush = 200;

    void registerMsg();
    /// Loot falls on this stage from now on, and is looked for a few times a second.
    void start(StageFloor& stage);
    /// No more of either.
    void destroy();

    /// COMMON_MONSTER_DROP. Loot of somebody who is not on the stage is not shown.
    void onServerDropItemCall(const engine::Value& message);
    void checkIsPlayerPickUpDropItem();

private:
    engine::Weak<StageFloor> mStage;
    engine::Timer mPickUp;
};

}  // namespace game

#pragma once

#include <variant>

#include "src/world/role/EffectPlot.h"
#include "src/world/role/Monster.h"
#include "src/world/role/Npc.h"
#include "src/world/role/Player.h"
#include "src/world/things/Barrier.h"
#include "src/world/things/Door.h"

namespace game {

/// What the server, a map or a cut-scene may put on the ground. Drops, effects and projectiles are
/// made by whoever lets them loose.
using EntityData = std::variant<Player::Record, Monster::Record, Npc::Record, BarrierRecord,
                                DoorRecord, EffectPlot::Record>;

/// Makes it and puts it there, in place of one with the same id. None when it cannot be made, and
/// then the stage is as it was. An error in it is reported and ends here, so that one wrong row
/// costs nobody who comes after it.
Entity* addEntity(Stage& stage, const EntityData& data);

/// The figure of a profession, which in town is not the one that fights; empty for an unknown one.
std::string getPlayerArmatureId(int profession, SceneType sceneType);

}  // namespace game

#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Hears when the bag holds equipment that is better than what is worn, and lets the player choose.
class CacheWearEquipTips : public engine::Owner {
public:
    void registerMsg();

private:
    void recvPushData(const engine::Value& message);
};

}  // namespace game

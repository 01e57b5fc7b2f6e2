#pragma once

#include "engine/base/Callback.h"
#include "engine/data/Value.h"

namespace game {

/// Shows what a sweep has brought, whichever screen has asked for it and whether that is still open.
/// In a fight the player is only told that it is done.
class SweepResults : public engine::Owner {
public:
    void registerMsg();

private:
    void swapCallBack(const engine::Value& message);
};

}  // namespace game

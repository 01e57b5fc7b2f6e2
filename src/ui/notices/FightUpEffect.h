#pragma once

#include <cstdint>

#include "engine/scene/Node.h"
#include "src/state/followers/RoleFollowers.h"

namespace game {

/// Counts up, in the middle of the screen, by how much the fighting power has risen or fallen. A
/// newer change takes the place of one that still shows.
class FightUpEffect : public PowerNotice {
public:
    void playFightUpEffect(std::int64_t before, std::int64_t now) override;

private:
    engine::Weak<engine::Node> mLayer;
};

}  // namespace game

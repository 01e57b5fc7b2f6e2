#pragma once

#include "src/ui/hud/HudPanel.h"

namespace game {

struct ArenaResult;

/// What a fight in the arena has brought. It slides in from both sides and is stamped. Its button
/// only asks for the way back: the panel goes with the scene.
class ArenaSettlement : public HudPanel {
public:
    explicit ArenaSettlement(const ArenaResult& result);

private:
    void slideIn();
};

}  // namespace game

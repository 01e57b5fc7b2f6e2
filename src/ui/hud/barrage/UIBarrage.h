#pragma once

#include <vector>

#include "src/ui/hud/HudPanel.h"

namespace game {

struct BarrageLine;

/// The strip in which people talk while the fight goes on. It takes no touch and stops nothing.
class UIBarrage : public HudPanel {
public:
    UIBarrage();

    /// One after the other, in place of whatever is still being said.
    void openBarrage(const std::vector<BarrageLine>& talk);
};

}  // namespace game

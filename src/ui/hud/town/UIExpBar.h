#pragma once

#include "src/ui/common/motion/Roller.h"
#include "src/ui/hud/HudPanel.h"

namespace game {

/// How far the hero has come within his level, along the lower edge of the town.
class UIExpBar : public HudPanel {
public:
    UIExpBar();

private:
    /// Rolls to what the role's record says; after a new level from empty. Nothing changes when the
    /// table lacks the level or the one below it.
    void updateExp(bool isInstant = false);

    void onRoleChanged() { updateExp(); }
    void showPercent(double percent);

    Roller mRoller{[this](double percent) { showPercent(percent); }};
};

}  // namespace game

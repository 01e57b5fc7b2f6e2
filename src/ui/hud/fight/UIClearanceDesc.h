#pragma once

#include <optional>

#include "src/ui/hud/HudPanel.h"
#include "src/ui/hud/fight/TimeLimit.h"
#include "src/ui/hud/fight/WorldBossCountdown.h"

namespace game {

/// The plainer sister of `UIFightPremise`, which no HUD has at present: the condition in the
/// server's own words, and the same countdowns.
class UIClearanceDesc : public HudPanel {
public:
    UIClearanceDesc();

protected:
    void onEnter() override;
    void onExit() override;

private:
    void showCondition();

    TimeLimit mLimit;
    std::optional<WorldBossCountdown> mWorldBoss;
};

}  // namespace game

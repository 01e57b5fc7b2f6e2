#pragma once

#include <optional>

#include "src/state/copies/CacheClearanceDesc.h"
#include "src/ui/hud/HudPanel.h"
#include "src/ui/hud/fight/TimeLimit.h"
#include "src/ui/hud/fight/WorldBossCountdown.h"

namespace game {

struct SceneRow;

/// Tells the player what ends this fight: what he has to do, how many he has felled of those he
/// must, and how long he has.
class UIFightPremise : public HudPanel {
public:
    UIFightPremise();

    /// Shows the scene's condition and begins to count these seconds, or those that the server has
    /// named. At a world boss, the countdown to the fight comes first.
    void updateFightPremiseData(std::optional<int> seconds = std::nullopt);
    void updateMonsterDieCount();

    /// A fight between guilds lasts until the next mark of its half hour.
    static int timeLimitOf(const CacheClearanceDesc::Desc& desc);

protected:
    void onEnter() override;
    void onExit() override;

private:
    void onClearanceTold() { updateFightPremiseData(); }
    void showCondition();
    void showGoal();

    const SceneRow* sceneData = nullptr;
    int totalTime = 0;
    /// By the process clock.
    double mToldAt = 0;
    int skillMonsterCount = 0;
    TimeLimit mLimit;
    std::optional<WorldBossCountdown> mWorldBoss;
};

}  // namespace game
